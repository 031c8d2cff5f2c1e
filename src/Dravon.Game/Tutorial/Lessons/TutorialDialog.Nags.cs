namespace Dravon;

// The reminders of what is left undone, each in words once for every start of the program. They answer whether they
// have been given.
public partial class TutorialDialog
{
    public static bool DoGachaNag() =>
        NotifyIcon_Gacha.GetHasFreeGachaAvailable() && Profile.GetHQLevel() >= Tunables.MinLevelForGachaMode
        && !Lessons.CheckAndSetDone("GachaNag") && Tell(Lesson.FreeGacha, "GachaNag");

    public static bool DoSquadLevelNag() =>
        Lesson.PromoteSquad.IsLearnt
        && Profile.SquadCards.Where(card => PayableLevels(card) > 0).MaxBy(PayableLevels) is { } member
        && AskOnce("SquadLevelNag", () => GoToSquadCard(member));

    public static bool DoSquadPromoteNag() =>
        Lesson.PromoteSquad.IsLearnt && Profile.GetUpgradeCard(ProfileManager.SquadCardType) == null
        && Array.Find(Profile.SquadCards, CanWellAffordPromotion) is { } member
        && AskOnce("SquadPromoteNag", () => GoToSquadCard(member));

    public static bool DoHeroPointsNag() =>
        Profile.HeroPoints >= 1 && Lesson.HeroPoints.IsLearnt
        && AskOnce("HeroPointsNag", GoToHeroPoints);

    public static bool DoGoldNag() =>
        Profile.BuildersAvailable() >= 1
        && !Array.Exists(Profile.BuildingCards, card => !card.UnderConstruction()
            && BuildingCardDefinition.Definition(card) is { } building && MenuMode_MainMenu.IsBuildingAffordable(building))
        && AskOnce("GoldNag", GoToArchipelago);

    public static bool DoEmptyPathNag()
    {
        if (!IsAtHome || !Lesson.PierPvPUnlock.IsLearnt || LevelBuilder.Instance.Alive is not { Route: { } route } island)
            return false;

        var islandCards = MapEditorManager.Instance.EditorIslandCards(refresh: true);
        foreach (var pier in island.GetUnlockedSegments(islandCards))
        {
            route.SelectPierRoute(pier, islandCards);
            if (route.GetBuildingsToFight().Count > 1)
                continue;
            if (Lessons.CheckAndSetDone("EmptyPierPath"))
                return false;

            for (var other = 0; other < IslandCards.PierCount; other++)
                UIGame.Instance.SetShowingPierPath(other, other == pier);
            UIGame.Instance.ShowPier(pier);
            return Tell("EmptyPierPath");
        }

        return false;
    }

    /// <summary>At home it counts as given even if there is nothing to tell.</summary>
    public static bool DoInboxNag() =>
        IsAtHome
        && (ChatInboxManager.Instance.GetUnseenCount(MetaMessage.InBoxGroup.Rewards) == 0
            || Lessons.CheckAndSetDone("Inbox") || Tell(Lesson.InboxRewards, "Inbox"));

    /// <summary>Whoever has said "Later" is not asked again before the next start of the program.</summary>
    static bool AskOnce(string topic, Action onYes) => !Lessons.CheckAndSetDone(topic) && Ask(topic, onYes);

    /// <summary>How many levels in a row can be paid for, within the rank and in one kind of medal.</summary>
    static int PayableLevels(MetaCard card)
    {
        var (step, count, sum) = (card.UnderConstruction() ? null : StepOf(card.FID), 0, 0);
        for (string? currency = null; step?.Next is { LevelUpID.Length: > 0 } next && next.Rank == step.Rank; step = next)
        {
            sum += BuffManager.Instance.GetMedalLevelUpCost(step, out var medal);
            if (string.IsNullOrEmpty(medal) || medal != (currency ??= medal) || !CanPay(new(medal, sum)))
                break;

            count++;
        }

        return count;
    }

    /// <summary>The player must have something left over.</summary>
    static bool CanWellAffordPromotion(MetaCard card) =>
        SquadCardDefinition.GetOpenPromotion(card) is { } medals && Profile.Commodity(medals.Commodity) > medals.Amount;

    static void GoToSquadCard(MetaCard mc)
    {
        (MenuMode_SquadMember.SquadCardList, MenuMode_SquadMember.CurrSquadIdx) = ([mc.IID], 0);
        GoTo(MenuModes.SquadMember);
    }

    static void GoToHeroPoints() => GoTo(MenuModes.Attributes);

    static void GoToArchipelago()
    {
        Leave();
        MenuMode_Archipelago.Open(new Destination.Goods(Commodities.Gold));
    }

    static void GoTo(MenuModes mode)
    {
        Leave();
        if (MenuController.GetMode() != mode)
            MenuController.TransitionToMode(mode);
    }

    static void Leave()
    {
        ModalTopStripDialog.BlockLevelUps(true);
        CloseTutorialDialog(null);
    }
}
