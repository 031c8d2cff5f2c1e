/*
 * Shows the badge of the timed event and remembers which phase of it the player has opened. Each
 * step reads the event's name, state and time span through Running, picks the text for the state
 * and compares name and state with lastGoodEvent. A tap stores the current pair in the
 * preferences, and OnEnabled reads it back.
 */
using static Dravon.QuestEventManager;

namespace Dravon;

/// <summary>Counts down to the start or the end of the timed event, and marks each new phase for who has a part in it.</summary>
public sealed class UIQuestEventInfo() : UIInfoBadge<UIQuestEventInfo>("PF_HUD_IconEvent")
{
    const string PrefKeyNotifyFID = "UIQuestEventInfo_Notify_FID", PrefKeyNotifyState = "UIQuestEventInfo_Notify_State";

    NotificationIcon notifyIcon = null!;
    (string FID, TimerState State) lastGoodEvent;

    protected override string Title => TextManager.Msg($"QUESTEVENT_Quest_Title_{Running(out _).FID}");

    /// <summary>What is over is left only to those who have taken part.</summary>
    static EventInfo? Shown =>
        QuestEventManager.Instance.GetActiveEvent() is { } active
        && (active.GetTimerState() != TimerState.Ended || active.HasTakenPart)
            ? active
            : null;

    public static bool GetIsVisible() =>
        ProfileManager.Instance.GetHQLevel() >= MetaConstsManager.MetaConsts.MinLevelForSquadMode && Shown != null;

    protected override void OnCreated()
    {
        base.OnCreated();
        notifyIcon = new(Host.Need<UIGrid>("UI BottomStrip Notification Icon"));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Without a readable state the pair is the same as the one Running gives when there is no
        // event.
        lastGoodEvent = Enum.TryParse<TimerState>(PlayerPrefsHelper.ReadString(PrefKeyNotifyState, ""), out var state)
            ? (PlayerPrefsHelper.ReadString(PrefKeyNotifyFID, ""), state)
            : ("", TimerState.Unknown);
    }

    protected override void OnStep()
    {
        var running = Running(out var span);
        // Name and state are compared together, so an event that was opened in Preview is marked
        // again once it is Active, if it admits the player.
        notifyIcon.Update(hasPending: running != lastGoodEvent && Shown?.AdmitsPlayer == true);
        var key = running.State switch
        {
            TimerState.Preview => "QUESTEVENT_Badge_Time_Preview",
            TimerState.Active => "QUESTEVENT_Badge_Time_Active",
            TimerState.Ended => "QUESTEVENT_Badge_Time_Ended",
            TimerState.None or TimerState.Unknown => null,
        };
        // With no event to show there is no text either, so the badges are refreshed instead.
        if (key == null)
        {
            ResourceManager.Instance.RefreshBadges();
            return;
        }

        ShowTime(key, span);
        LoadDynamicModels();
    }

    protected override void OnClickAction()
    {
        if (!GetIsVisible())
            return;

        // Stored before the screen changes, so that the mark is gone when the badge next takes a
        // step.
        Sync();
        MenuController.TransitionToMode(MenuModes.QuestEvent);
    }

    static (string FID, TimerState State) Running(out TimeSpan span)
    {
        span = default;
        return Shown is { } active
            ? (active.FriendlyID, active.GetTimerState(out span))
            : ("", TimerState.Unknown);
    }

    void Sync()
    {
        lastGoodEvent = Running(out _);
        PlayerPrefsHelper.WriteString(PrefKeyNotifyFID, lastGoodEvent.FID);
        PlayerPrefsHelper.WriteString(PrefKeyNotifyState, $"{lastGoodEvent.State}");
    }
}
