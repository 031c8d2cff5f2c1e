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
        return PupilOf(Lesson.UpgradeSquad) is var (card, pupil, goal) && pupil.Rank <= goal.Rank && pupil.Level < goal.Level
            && IsWorthTraining(card, Lesson.UpgradeSquad)
            ? TellOnce("UpgradeSquad")
            : GiveUp(Lesson.UpgradeSquad);
    }

    public static bool DoUpgradeSquadB_1()
    {
        if (!Lesson.UpgradeSquadB.IsDue)
            return false;
        if (PupilOf(Lesson.UpgradeSquadB) is not var (card, pupil, goal))
            return GiveUp(Lesson.UpgradeSquadB);
        if (pupil.Rank > goal.Rank)
        {
            Lesson.PromoteSquad.Learn();
            return GiveUp(Lesson.UpgradeSquadB);
        }

        return IsWorthTraining(card, Lesson.UpgradeSquadB)
            ? TellOnce("UpgradeSquadB_1")
            : GiveUp(Lesson.UpgradeSquadB);
    }

    /// <summary>Nobody spends medals on a pupil who has lost his seat, or to learn what he has done with another.</summary>
    static bool IsWorthTraining(MetaCard pupil, Lesson lesson) =>
        BarrackCardDefinition.BuildBarrackList() is [({ AssignedIIDs: { } seats }, _), ..] && seats.Contains(pupil.IID)
        && !IsMastered(lesson);

    /// <summary>Some member, no matter who, stands where the lesson is to lead, or is being promoted to there.</summary>
    /// <remarks>What the first lesson has asked for is no answer to a later one.</remarks>
    public static bool IsMastered(Lesson lesson) =>
        StepOf(lesson.Target) is { } goal && Array.Exists(
            Profile.SquadCards,
            card => card.FID != Lesson.UpgradeSquad.Target && StepOf(card.FID) is { } now
                && now.Level + (card.UnderConstruction() ? 1 : 0) >= goal.Level);

    public static bool DoPromoteSquad()
    {
        // Once somebody is that far, its conditions may never be met again, but the squad's reminders wait for its end.
        if (!Lesson.PromoteSquad.IsLearnt && IsMastered(Lesson.PromoteSquad))
            return GiveUp(Lesson.PromoteSquad);

        if (!Lesson.PromoteSquad.IsDue || CheckPromotionComplete())
            return false;

        var needsMember = StepOf(Lesson.UpgradeSquad.Target)?.LevelUpCost is [var first, ..]
            && first.Commodity.HasPrefix(CardTypes.Squad);
        return TellOnce(needsMember ? "PromoteSquad" : "PromoteSquadB");
    }

    /// <summary>The lesson on promotions is given up for good unless its promotion can be paid for right now.</summary>
    /// <returns>True if it has nothing left to teach.</returns>
    public static bool CheckPromotionComplete()
    {
        if (PupilOf(Lesson.PromoteSquad) is var (_, pupil, _) && !IsMastered(Lesson.PromoteSquad)
            && Array.TrueForAll(pupil.LevelUpCost, IsMet))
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

    /// <summary>The player's first member of the kind that the lesson names, where it stands and where it is to get.</summary>
    public static (MetaCard Card, SquadCardDefinition Now, SquadCardDefinition Goal)? PupilOf(Lesson lesson)
    {
        if (StepOf(lesson.Target) is not { } goal)
            return null;

        foreach (var card in Profile.SquadCards)
        {
            if (StepOf(card.FID) is { } now && now.BaseID == goal.BaseID)
                return (card, now, goal);
        }

        return null;
    }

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
