namespace Dravon;

// The lessons on members, the captain and cartels. The squad's screens place the arrow by the same steps.
public partial class TutorialDialog
{
    const int LastPick = 2;

    /// <summary>The free members that the first islands bring. It has no step: the server counts the picks.</summary>
    public static bool DoPickSquadCard_1()
    {
        if (Profile.FindCard(Commodities.SquadPick) is not { Value: >= 1, ValueUsed: <= LastPick } pick)
            return false;

        ModalTopStripDialog.BlockLevelUps(true);
        return Tell(Lesson.PickSquadCard, $"PickSquadCard_{pick.ValueUsed}", DoPickSquadCardA);
    }

    public static bool DoUpgradeSquad_1()
    {
        if (!Lesson.UpgradeSquad.IsDue)
            return false;

        ModalBottomStripDialog.Enable();
        return TellOnce("UpgradeSquad");
    }

    /// <summary>The first level has used up the medals.</summary>
    public static void DoUpgradeSquad_1End() => ExplainOnce("UpgradeSquad_1End");

    /// <summary>The hand has come to the first level.</summary>
    public static void DoUpgradeSquad2() => ExplainOnce("UpgradeSquad2");

    /// <summary>An evolution cannot be paid yet.</summary>
    public static void DoUpgradeSquad3() => ExplainOnce("UpgradeSquad3");

    /// <summary>A promotion cannot be paid yet.</summary>
    public static void DoUpgradeSquad3B() => ExplainOnce("UpgradeSquad3B");

    public static bool DoUpgradeSquadB_1() => Lesson.UpgradeSquadB.IsDue && TellOnce("UpgradeSquadB_1");

    public static bool DoPromoteSquad()
    {
        // Once somebody is that far, its conditions may never be met again, but the squad's reminders wait for its end.
        if (!(Lesson.PromoteSquad.IsDue || Lesson.PromoteSquad.IsMastered) || CheckPromotionComplete())
            return false;

        var needsMember = StepOf(Lesson.UpgradeSquad.Target)?.LevelUpCost is [var first, ..]
            && first.Commodity.HasPrefix(CardTypes.Squad);
        return TellOnce(needsMember ? "PromoteSquad" : "PromoteSquadB");
    }

    /// <summary>The lesson on promotions is given up for good unless its promotion can be paid for right now.</summary>
    /// <returns>True if it has nothing left to teach.</returns>
    public static bool CheckPromotionComplete()
    {
        if (!Lesson.PromoteSquad.IsMastered && StepOf(Lesson.PromoteSquad.Pupil?.FID) is { } now
            && Array.TrueForAll(now.LevelUpCost, IsMet))
            return false;

        Lesson.PromoteSquad.Learn();
        return true;

        static bool IsMet(CommodityAmount cost) => Commodities.IsCommodity(cost.Commodity)
            ? CanPay(cost)
            : Array.Exists(Profile.SquadCards, member => member.FID == cost.Commodity);
    }

    public static void DoPromoteSquad2() => Tell("PromoteSquad2");

    /// <summary>Somebody on the bench outranks somebody in the first boat, and is stronger. Any swap ends it.</summary>
    public static bool DoEquipSquad()
    {
        if (!Lesson.FillSquad.IsLearnt || !Lesson.EquipSquad.IsDue
            || BarrackCardDefinition.BuildBarrackList() is not [({ AssignedIIDs: { } seats }, var boat), ..]
            || BarrackCardDefinition.Squad(Profile.Rules).Where(card => !card.UnderConstruction())
                .OrderBy(RankOf).ThenBy(StrengthOf).FirstOrDefault() is not { } weakest)
            return false;

        var better = Profile.SquadCards
            .Where(card => !seats.Contains(card.IID)
                && !card.UnderConstruction() // the new rank may be too high for the boat
                && RankOf(card) > RankOf(weakest) && RankOf(card) <= boat.MaximumRank
                && StrengthOf(card) > StrengthOf(weakest))
            .MaxBy(RankOf);
        if (better == null)
            return false;

        (Lessons.EquipSquadOld, Lessons.EquipSquadNew) = (weakest.IID, better.IID);
        Lesson.EquipSquad.Give();
        return Tell("EquipSquad"); // each time, for it is about others

        static int? RankOf(MetaCard card) => StepOf(card.FID)?.Rank;

        static float StrengthOf(MetaCard card) => SquadCardDefinition.GetATK(card) * SquadCardDefinition.GetHP(card);
    }

    public static void DoGeneralBuff() => TellIfDue(Lesson.GeneralBuff, "GeneralBuff", DoGeneralBuffE);

    public static void DoHeroPoints2() => TellIfDue(Lesson.HeroPoints, "HeroPoints2");

    public static bool DoJoinCartel()
    {
        if (!CartelHelpers.CanJoinCartel() || !Lesson.JoinCartel.IsDue)
            return false;
        if (CartelHelpers.GetIsPlayerCartelValid())
            return GiveUp(Lesson.JoinCartel);

        Deselect();
        return Tell(Lesson.JoinCartel, "JoinClan");
    }

    /// <summary>The chat shows cartels to choose from.</summary>
    public static void DoJoinCartel1() => Tell("JoinClan1");

    public static void DoJoinedCartel()
    {
        Lesson.JoinCartel.Learn();
        Tell("JoinClan2", delay: 1);
    }

    static SquadCardDefinition? StepOf(string? friendlyID) =>
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(friendlyID);

    static void DoGeneralBuffE()
    {
        if (MenuController.GetMode() == MenuModes.SquadMember)
            Lesson.GeneralBuff.Give();
    }

    static void DoPickSquadCardA()
    {
        ModalTopStripDialog.BlockLevelUps(true);
        MenuController.TransitionToMode(MenuModes.PickSquadCard);
    }
}
