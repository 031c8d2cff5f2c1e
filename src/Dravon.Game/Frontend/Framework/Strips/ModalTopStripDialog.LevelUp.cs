namespace Dravon;

// The hero rises as soon as the experience pays for it and the player is free to see it. What follows a level-up
// (card limits, the screen that its dialog chose, the next lesson) is done one thing a step.
public sealed partial class ModalTopStripDialog
{
    const float RetrySeconds = 10;

    static int leaderboardXP = -1;
    static bool blockLevelUps;

    bool handlingLevelPromotion, handleCardLimits, triggerNewTutorial;
    MenuModes autoChangeMode = MenuModes.NoMode;

    /// <summary>The cards for which nothing is due, or for which the server has just said no.</summary>
    CardsWatch settledCards;

    double retryAt = double.PositiveInfinity;

    static ModalTopStripDialog() => GameLoop.OnReset(() => (leaderboardXP, blockLevelUps) = (-1, false));

    static ProfileManager Profile => ProfileManager.Instance;

    bool IsFreeForLevelUp =>
        !handlingLevelPromotion && !blockLevelUps
        && (MenuMode_MainMenu.PlayerIsFree || MenuMode_Options.PlayerIsFree)
        && !MapEditorManager.Instance.IsRevealingSegment
        && ServerDataManager.ValidInstance && ServerDataManager.Instance.RequestsInQueue == 0;

    bool HasLookedForLevelUp => !settledCards.HaveChanged && Clock.Now < retryAt;

    public static void OnBeginBootFlow() => leaderboardXP = -1;

    public static void BlockLevelUps(bool block) => blockLevelUps = block;

    public static void CheckForCardLimits() => GetDialog().Alive?.handleCardLimits = true;

    /// <summary>As soon as the player is free.</summary>
    public static void CheckForLessons() => GetDialog().Alive?.triggerNewTutorial = true;

    /// <summary>The experience pays for a level, and the hero rises in one of the next steps.</summary>
    public static bool IsLevelUpComing =>
        !blockLevelUps && GetDialog().Alive is { HasLookedForLevelUp: false }
        && GetLevelUpInfo(out _, out _, out _, out var levels) && levels > 0;

    /// <summary>From the request until its dialog has closed.</summary>
    public static bool IsShowingLevelUp() => GetDialog().Alive is { handlingLevelPromotion: true };

    public static bool HandlingLevelPromotion() =>
        GetDialog().Alive is { handlingLevelPromotion: true } or { autoChangeMode: not MenuModes.NoMode };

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
        // Who has chosen a screen of their own is not fetched from there, nor when they come back.
        if (MenuController.GetMode() != MenuModes.MainMenu)
            autoChangeMode = MenuModes.NoMode;

        if (!IsFreeForLevelUp || StartLevelUp())
            return;

        if (handleCardLimits)
        {
            handleCardLimits = false;
            MenuMode_Helpers.CheckCardLimits();
        }
        else if (autoChangeMode != MenuModes.NoMode)
        {
            (var mode, autoChangeMode) = (autoChangeMode, MenuModes.NoMode);
            MenuController.TransitionToMode(mode);
        }
        else if (triggerNewTutorial)
        {
            triggerNewTutorial = false;
            if (MenuController.GetMode() == MenuModes.MainMenu)
                MenuMode_MainMenu.CheckForNewTutorial(MenuModes.MainMenu);
        }
    }

    static void SendLevelUpEvent(int level, int targetLevel, bool menuModeChanging) =>
        EventManager.BroadcastEvent("OnLevelUp", null, new LevelUpEventArgs(level, targetLevel, menuModeChanging));

    bool StartLevelUp()
    {
        if (HasLookedForLevelUp)
            return false;

        settledCards.Note();
        retryAt = double.PositiveInfinity;
        if (leaderboardXP != -1 && leaderboardXP != Profile.CachedXP)
            SocialLeaderboards.PostToXPLeaderboard();
        leaderboardXP = Profile.CachedXP;

        if (!GetLevelUpInfo(out var hero, out var level, out var xpLeft, out var levels) || levels == 0)
            return false;

        handlingLevelPromotion = true;
        MenuController.Instance.StartCoroutine(LevelUp(hero!, level, levels, xpLeft));
        return true;
    }

    Steps LevelUp(MetaCard hero, int level, int levels, int xpLeft)
    {
        UIHelper.ShowServerWaitDialog(0);
        var pointsBefore = Profile.Commodity(Commodities.Hero);
        var rewards = new RewardCardHelper();
        Profile.SnapshotCards();

        var request = new ServerWait();
        Profile.RequestLevelUp(hero.IID, levels, immediate: true, request.Done);
        yield return request;

        UIHelper.DismissServerWaitDialog();
        if (request.Failed || Profile.GetHeroXPLevel() == level)
        {
            handlingLevelPromotion = false;
            settledCards.Note();
            retryAt = Clock.Now + RetrySeconds;
            if (request.Failed)
                ServerErrorHandler.ProcessServerError();
            yield break;
        }

        leaderboardXP = xpLeft; // spending it is nothing to post
        var points = Profile.Commodity(Commodities.Hero) - pointsBefore;
        var cards = rewards.GatherRewards(null);
        if (points <= 0 && cards.Count == 0)
        {
            handlingLevelPromotion = false;
            SendLevelUpEvent(level, level + levels, menuModeChanging: false);
            yield break;
        }

        ModalLevelUpAnimationDialog.InvokeAsync(points, cards, nextMode =>
        {
            (handlingLevelPromotion, handleCardLimits, autoChangeMode) = (false, true, nextMode);
            triggerNewTutorial |= nextMode == MenuModes.NoMode;
            SendLevelUpEvent(level, level + levels, nextMode != MenuModes.NoMode);
        });
    }
}
