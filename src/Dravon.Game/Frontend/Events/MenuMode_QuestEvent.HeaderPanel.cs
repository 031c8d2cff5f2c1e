using EventInfo = Dravon.QuestEventManager.EventInfo;
using TimerState = Dravon.QuestEventManager.TimerState;

namespace Dravon;

public sealed partial class MenuMode_QuestEvent
{
    /// <summary>The event's picture, name and kind, and the time to its start or its end.</summary>
    sealed class HeaderPanel(SceneObject uiHeader)
    {
        readonly RemoteBanner banner = new(uiHeader);
        readonly UIElement uiElementTimer = uiHeader.Need<UIElement>("Grid: Timer");
        readonly UITextBlock uiTextBlockTimerPrompt = uiHeader.Need<UITextBlock>("TextBlock: Timer Prompt");
        readonly UITextBlock uiTextBlockTimerValue = uiHeader.Need<UITextBlock>("TextBlock: Timer Value");
        readonly ShownTime shownTime = new();
        EventInfo? eventInfo;
        TimerState cachedTimerState;

        public void Setup(EventInfo info)
        {
            (eventInfo, cachedTimerState) = (info, TimerState.Unknown);
            uiHeader.Need<UITextBlock>("TextBlock: Title").Text =
                TextManager.Msg($"QUESTEVENT_Quest_Title_{info.FriendlyID}");
            uiHeader.Need<UITextBlock>("TextBlock: SubTitle").Text =
                TextManager.Msg($"QUESTEVENT_Quest_Type_{info.EventType}");
            shownTime.Forget();
            ShowTimer();
            banner.Load(key => QuestEventManager.CreateContentID(info.FriendlyID, key));
        }

        public void Update()
        {
            ShowTimer();
            banner.Update();
        }

        public void CleanUpBanner() => banner.CleanUp();

        void ShowTimer()
        {
            var span = TimeSpan.Zero;
            var state = eventInfo?.GetTimerState(out span) ?? TimerState.None;
            if (shownTime.Changes(span))
                uiTextBlockTimerValue.Text = MenuMode_Helpers.FormatTimeShort(span);
            if (state == cachedTimerState)
                return;

            cachedTimerState = state;
            uiElementTimer.SetDrawn(state != TimerState.None);
            if (state == TimerState.None)
                return;

            // "Starts in" stands above its time, "left" below it, and "Over" alone.
            var (active, ended) = (state == TimerState.Active, state == TimerState.Ended);
            uiTextBlockTimerPrompt.Text = TextManager.Msg($"QUESTEVENT_Timer_{state}");
            (uiTextBlockTimerPrompt.Row, uiTextBlockTimerPrompt.RowSpan) = (active ? 1 : 0, ended ? 2 : 1);
            uiTextBlockTimerValue.Row = active ? 0 : 1;
            uiTextBlockTimerValue.SetDrawn(!ended);
        }
    }
}
