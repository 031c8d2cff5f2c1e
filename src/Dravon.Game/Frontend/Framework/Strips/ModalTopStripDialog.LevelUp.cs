namespace Dravon;

// The hero rises as soon as the experience pays for it and the player is free to see it.
public sealed partial class ModalTopStripDialog
{
    const float RetrySeconds = 10;

    static int leaderboardXP = -1;
    static bool blockLevelUps;

    /// <summary>The cards for which nothing is due, or for which the server has just said no.</summary>
    CardsWatch settledCards;

    double retryAt = double.PositiveInfinity;

    static ModalTopStripDialog() => GameLoop.OnReset(() => (leaderboardXP, blockLevelUps) = (-1, false));

    static ProfileManager Profile => ProfileManager.Instance;

    public static void OnBeginBootFlow() => leaderboardXP = -1;

    public static void BlockLevelUps(bool block) => blockLevelUps = block;

    /// <param name="workingXP">What is left once the levels are paid.</param>
    /// <returns>False without a hero.</returns>
    public static bool GetLevelUpInfo(
        out MetaCard? heroCard, out int currentLevel, out int workingXP, out int levelsToUpgrade)
    {
        (currentLevel, workingXP, levelsToUpgrade) = (0, 0, 0);
        heroCard = HeroCardDefinition.GetHeroCard();
        if (heroCard == null || HeroCardDefinition.GetHeroCardDefinition() is not { } definition)
            return false;

        MenuMode_Helpers.GetHeroXPProgress(out var earnedLevel, out var xpLeft, out _, out _);
        (currentLevel, workingXP, levelsToUpgrade) = (definition.Level, (int)xpLeft, earnedLevel - definition.Level);
        return true;
    }

    public void Populate()
    {
        if (blockLevelUps || (!settledCards.HaveChanged && Clock.Now < retryAt))
            return;

        settledCards.Note();
        retryAt = double.PositiveInfinity;
        if (leaderboardXP != -1 && leaderboardXP != Profile.CachedXP)
            SocialLeaderboards.PostToXPLeaderboard();
        leaderboardXP = Profile.CachedXP;
        if (GetLevelUpInfo(out _, out _, out _, out var levels) && levels > 0)
            Unasked.Show(Unasked.Turn.LevelUp, LevelUp);
    }

    /// <summary>A raid ends what waited to be shown, and not every raid changes a card.</summary>
    protected override void OnEnabled() => settledCards = default;

    static void SendLevelUpEvent(int level, int targetLevel, bool menuModeChanging) =>
        EventManager.BroadcastEvent("OnLevelUp", null, new LevelUpEventArgs(level, targetLevel, menuModeChanging));

    Steps LevelUp()
    {
        if (blockLevelUps)
            settledCards = default; // handed in again as soon as it is allowed
        if (blockLevelUps
            || !GetLevelUpInfo(out var hero, out var level, out var xpLeft, out var levels) || levels == 0)
            yield break;

        UIHelper.ShowServerWaitDialog(0);
        var pointsBefore = Profile.Commodity(Commodities.Hero);
        var rewards = new RewardCardHelper();
        Profile.SnapshotCards();

        var request = new ServerWait();
        Profile.RequestLevelUp(hero!.IID, levels, immediate: true, request.Done);
        yield return request;

        UIHelper.DismissServerWaitDialog();
        if (request.Failed || Profile.GetHeroXPLevel() == level)
        {
            settledCards.Note();
            retryAt = Clock.Now + RetrySeconds;
            if (request.Failed)
                ServerErrorHandler.ProcessServerError();
            yield break;
        }

        leaderboardXP = xpLeft; // spending it is nothing to post
        var points = Profile.Commodity(Commodities.Hero) - pointsBefore;
        var cards = rewards.GatherRewards(null);
        MenuModes? next = MenuModes.NoMode;
        if (points > 0 || cards.Count > 0)
        {
            next = null;
            ModalLevelUpAnimationDialog.InvokeAsync(points, cards, mode => next = mode);
            yield return Wait.While(() => next == null);
        }

        SendLevelUpEvent(level, level + levels, menuModeChanging: next != MenuModes.NoMode);
        if (MenuController.GetMode() != MenuModes.MainMenu)
            yield break; // whoever has chosen a screen of their own is not fetched from there

        if (next == MenuModes.NoMode)
            MenuMode_MainMenu.CheckForLessons();
        else
            MenuController.TransitionToMode(next!.Value);
    }
}
