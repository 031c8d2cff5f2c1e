namespace Dravon;

// What the player is shown on coming home, before the island takes touches.
public sealed partial class MenuMode_MainMenu
{
    /// <summary>Touches on the island and requests to focus on a building wait while it is set.</summary>
    public bool InProcessingOverlay { get; private set; }

    /// <summary>The last battle log that was looked through for raids that the player has not heard of.</summary>
    List<MetaBattleLog>? knownBattleLog;

    /// <summary>Home or map are telling the player what has happened.</summary>
    public static bool IsGreeting => Home is { InProcessingOverlay: true };

    static bool PlayerIsLeaving => MenuController.IsMenuModeTransitioningOut(MenuController.GetMode());

    /// <summary>Also for the map, which greets the player in the same way.</summary>
    public void CheckForOverlays(Action? onComplete) =>
        MenuController.Instance.StartCoroutine(CheckForOverlays_Async(onComplete));

    /// <summary>The cards of a mission that are worth a reveal: loot, the stage's goods, and doubles.</summary>
    public static List<MetaCard> BuildRewardCards(MissionInstance mission, bool won)
    {
        var tunables = MetaConstsManager.MetaConsts;
        var prizes = Pairs.Numbers(mission.StageData?.Rewards(mission.MissionStat))
            .Where(prize => tunables.FilterRewardCards_includeMissionRewards.Contains(prize.Name))
            .ToList();

        List<MetaCard> shown = [];
        foreach (var card in ProfileManager.Instance.Cards(mission.MissionRewards))
        {
            if (!MenuMode_Helpers.ShouldShowCard(card))
                continue;

            if (tunables.RewardHUDFilterLootTypes.Contains(card.Type))
                shown.Add(card);
            else if (won && !shown.Exists(other => other.IID == card.IID)
                && prizes.Find(prize => prize.Name == card.FID) is (not null, var amount))
                shown.Add(new MetaCard(card) { Value = amount });
        }

        foreach (var (place, drawn) in (mission.DrawnPrizes.FriendlyIDs ?? []).Index())
        {
            if (Commodities.IsCommodity(drawn) && Pairs.TryParse(drawn, out var medal, out var amount))
                shown.Add(ModalCardRewardDialog.CardItem.InsteadOf(
                    mission.DrawnPrizes.DoubleAt(place), new() { FID = medal, Value = amount }));
        }

        return shown;
    }

    /// <summary>Raids also fall while the game lies minimised, and then nobody arrives to hear of them.</summary>
    void TellOfNewRaids()
    {
        if (knownBattleLog == ProfileManager.Instance.BattleLog)
            return;

        knownBattleLog = ProfileManager.Instance.BattleLog;
        Unasked.Show(Unasked.Turn.Raids, () =>
            ModalPVPBattleLogRoundupDialog.GetHasRecentAttacks() ? CheckForOverlays_Async(null) : null);
    }

    Steps CheckForOverlays_Async(Action? onComplete)
    {
        // The player can leave a screen before its greeting is over, and the next greets them too.
        if (InProcessingOverlay)
            yield return Wait.While(() => InProcessingOverlay);

        bool? wantsBattleLog = null;
        InProcessingOverlay = true;
        try
        {
            yield return RevealMissionRewards();
            if (ModalCardRewardDialog.IsExpected || ModalCardRewardDialog.IsActive()) // what was won on the way here
                yield return Wait.While(() => ModalCardRewardDialog.IsExpected || ModalCardRewardDialog.IsActive());
            if (ModalDailyLoginDialog.GetHasRewardToClaim())
            {
                yield return Wait.For(MenuController.Instance.EnsureGroupLoaded("MissionDialogs"));
                if (!PlayerIsLeaving)
                    yield return UntilClosed(UIDailyGiftButton.Present);
            }

            if (AbandonedRaid.IsUntold && !PlayerIsLeaving)
                yield return UntilClosed(AbandonedRaid.Tell);

            if (ModalPVPBattleLogRoundupDialog.GetHasRecentAttacks() && !PlayerIsLeaving)
            {
                yield return Wait.While(() => TransitionInActive);
                ModalPVPBattleLogRoundupDialog.InvokeAsync(wanted => wantsBattleLog = wanted);
                yield return Wait.While(() => wantsBattleLog == null);
            }
        }
        finally
        {
            InProcessingOverlay = false;
        }

        if (wantsBattleLog == true)
        {
            MenuController.TransitionToMode(MenuModes.PvpBattleLog);
            yield break;
        }

        if (MenuController.GetMode() != MenuModes.Archipelago)
            CheckForLessons();
        else if (!MenuMode_Archipelago.ShowsIsland && !ModalLeftStripDialog.IsChatWindowActive())
            CheckForNewTutorial(MenuModes.Archipelago);

        onComplete?.Invoke();
    }

    static Wait? RevealMissionRewards()
    {
        if (MissionManager.PreviousMissionInstance is not { RewardsDisplayed: false } mission)
            return null;

        mission.RewardsDisplayed = true;
        var cards = BuildRewardCards(mission, MissionManager.MissionWin());
        return cards.Count == 0 ? null : UntilClosed(closed =>
        {
            if (mission is { IsPVPMission: true, PvpOpponentName: { } opponent })
                ModalCardRewardDialog.InvokeAsync_PVP($"{opponent}", cards, closed);
            else if (mission is { IsPVPMission: false, MissionData: { } data })
                ModalCardRewardDialog.InvokeAsync_Mission(data, cards, closed);
            else
                ModalCardRewardDialog.InvokeAsync_Generic(cards, closed);
        });
    }

    static Wait UntilClosed(Action<Action> open)
    {
        var closed = false;
        open(() => closed = true);
        return Wait.While(() => !closed);
    }
}
