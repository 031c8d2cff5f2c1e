namespace Dravon;

// What the pages and their rows share.
public static partial class ChatHelpers
{
    static UIPrefabContainer Templates => MenuController.Instance.UiPrefabs!;

    static XUIButton BindButton(
        SceneObject parent, string name, Action<UIControl> onClick,
        XUIButton.StateType look = XUIButton.StateType.AnimateBorderColours)
    {
        var button = new XUIButton(parent.Need<UIButton>(name), onClick, look);
        button.InstallEventHandlers();
        return button;
    }

    static DateTime TimeOf(MetaChatMessage message) => message.TimeStamp?.Time ?? DateTime.UnixEpoch;

    /// <returns>Where the player stands in the mission; null if it is unknown, or over for them.</returns>
    static MetaStageData? StageOf(string missionUID)
    {
        var mission = MissionManager.Instance.FindMission(missionUID);
        var stat = Profile.GetMissionStatOrBlank(missionUID);
        return mission?.GetStage(stat.Stage) is { } stage && !stage.Hidden(stat) && !mission.IsBossDefeated(stat)
            ? stage
            : null;
    }

    /// <summary>Shows the card that a message names; one that the game does not know stays a mystery.</summary>
    static void ShowCard(XUIMiniSquadCard tile, string friendlyID)
    {
        var card = new FriendlyIDData(friendlyID);
        if (friendlyID.Length == 0 || CardDefinitionManager.Instance.DummyCardFromFriendlyID(card.CardID) == null)
        {
            tile.PopulateAsMystery();
            tile.DisableClick();
            return;
        }

        tile.Populate(card, prestigeLevel: 0, generalStar: 0);
        tile.EnabledPreviewOnClick();
        tile.EnabledPreviewOnPressureTouch();
    }

    /// <summary>Tells when a text that says how long ago something was needs to be made anew.</summary>
    sealed class ShownAge
    {
        long shown = -1;

        public static TimeSpan Of(DateTime moment) =>
            TimeSpan.FromTicks(Math.Max((Profile.GetServerTime() - moment).Ticks, 0));

        public bool Changes(TimeSpan age)
        {
            var seconds = (long)age.TotalSeconds;
            var now = seconds < TimeSpan.SecondsPerMinute ? seconds : seconds - seconds % TimeSpan.SecondsPerMinute;
            (var before, shown) = (shown, now);
            return now != before;
        }
    }
}
