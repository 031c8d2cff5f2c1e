/*
 * Defines the steps that the screen takes each page through, and implements the quest, pack and
 * rules pages. When an event is laid out, each page gets ResetContent and then Setup, whether it
 * shows or not; PopulateFromServerData follows once the server requests are through. Update
 * reaches just the page that is showing. Pages that build rows or panels keep a list of them, so
 * that ResetContent can clean these up before their elements are destroyed.
 */
using EventInfo = Dravon.QuestEventManager.EventInfo;
using QuestInfo = Dravon.Cards.TimedEvent.QuestInfo;
using TimerState = Dravon.QuestEventManager.TimerState;

namespace Dravon;

// What all pages can do, and those of the quests, the packs and the rules.
public sealed partial class MenuMode_QuestEvent
{
    /// <summary>
    /// Whatever is bound to the children must be cleaned up before this call. The jump to the top
    /// is immediate, so the next event's list does not start at the old scroll position.
    /// </summary>
    static void Empty(UIPanel list, UIScrollViewer view)
    {
        list.DestroyChildElements();
        view.SetTargetPosition(Vector3.Zero, immediate: true);
    }

    abstract class PageBase(SceneObject uiRoot)
    {
        public void SetActive(bool active) => uiRoot.Active = active;

        /// <summary>Before each event, and when the screen ends.</summary>
        public virtual void ResetContent()
        {
        }

        /// <summary>What the event's own data says.</summary>
        public virtual void Setup(EventInfo info)
        {
        }

        /// <summary>
        /// On the progress page this runs again whenever the player's own points have moved on, so
        /// that override must bear being repeated without a reset.
        /// </summary>
        public virtual void PopulateFromServerData(EventInfo info)
        {
        }

        /// <summary>Only while it shows.</summary>
        public virtual void Update()
        {
        }
    }

    /// <param name="showBoosters">What a quest's ribbon leads to.</param>
    sealed class PageProgress(SceneObject root, Action showBoosters) : PageBase(root)
    {
        readonly UIScrollViewer uiScrollViewerQuests = root.Need<UIScrollViewer>("ScrollViewer: Quests");
        readonly UIUniformGrid uiGridQuests = root.Need<UIUniformGrid>("Grid: Quests");
        readonly UIElement panelTiebreaker = root.Need<UIElement>("Grid: Tiebreaker");
        readonly List<QuestItem> questItems = [];

        public override void ResetContent()
        {
            // The fill animations run on elements inside the rows, so they are cancelled before
            // Empty destroys those rows.
            questItems.ForEach(static item => item.CleanUp());
            questItems.Clear();
            panelTiebreaker.SetShown(false);
            Empty(uiGridQuests, uiScrollViewerQuests);
        }

        public override void Setup(EventInfo info)
        {
            uiGridQuests.Rows = info.Quests.Count;
            // It is enough to read this once, because the screen lays the event out anew when its
            // timer state changes.
            var ended = info.GetTimerState() == TimerState.Ended;
            foreach (var quest in info.Quests)
            {
                // A quest whose row can't be made is left out, so the items may be fewer than the
                // event's quests. That is why each item carries its own quest instead of relying
                // on its index.
                if (uiGridQuests.AddCopy(Templates?.PrefabQuestEventQuestPanel).Alive is { } row)
                    questItems.Add(new(row, quest, ended ? null : showBoosters));
            }
        }

        public override void PopulateFromServerData(EventInfo info)
        {
            questItems.ForEach(item => item.FillProgress(info.CalculateProgress(item.Quest)));
            panelTiebreaker.SetShown(info.GetIsWarEvent());
            panelTiebreaker.Host.Need<UITextBlock>("TextBlock: Value").Text =
                MenuMode_Helpers.FormatNumber(info.GetTiebreakerCommodity());
        }
    }

    /// <summary>A quest: the level that is being worked on, what it pays, and how far it is.</summary>
    sealed class QuestItem
    {
        const float FillSeconds = 0.5f;

        readonly UITextBlock uiTextBlockLevel, uiTextBlockReward;
        readonly XUIProgressBar progressBar = new();

        /// <param name="onClickRibbon">Null when no help is of use any more.</param>
        public QuestItem(SceneObject row, QuestInfo quest, Action? onClickRibbon)
        {
            // A commodity A from source B gives keys ending in "_A_B", so each such pair needs
            // both a title and a description text.
            var tracked = $"{quest.TrackCommodity}_{quest.TrackSource}";
            Quest = quest;
            row.Need<UITextBlock>("TextBlock: Title").Text = TextManager.Msg($"QUESTEVENT_Quest_TrackingTitle_{tracked}");
            row.Need<UITextBlock>("TextBlock: Desc").Text = TextManager.Msg($"QUESTEVENT_Quest_TrackingDesc_{tracked}");
            uiTextBlockLevel = row.Need<UITextBlock>("TextBlock: Level");
            uiTextBlockReward = row.Need<UITextBlock>("TextBlock: Reward");
            // Level and reward depend on the player's progress, so dashes stand in until
            // FillProgress runs.
            uiTextBlockLevel.Text = uiTextBlockReward.Text = "-";
            progressBar.Bind(row.Need<UIElement>("Progress Bar"), useMinimalNumbers: true);

            var ribbon = row.Need<UIElement>("Grid: Decorator: Ribbon Blue");
            // The last "rb:" entry wins. Its text key is what stands between the first and second
            // colon, so "rb:KEY:x" gives "KEY"; the prefix itself ensures that there is a second
            // part.
            var decorator = Array.FindLast(quest.Decorators, text => text.HasPrefix("rb:"));
            ribbon.SetDrawn(decorator != null && onClickRibbon != null);
            if (decorator == null || onClickRibbon == null)
                return;

            ribbon.Host.Need<UITextBlock>("TextBlock").Text = TextManager.Msg(decorator.Split(':')[1]);
            // The click is taken by the button of the whole row, not by the ribbon alone.
            new XUIButton(row.Get<UIButton>(), _ => onClickRibbon(), XUIButton.StateType.AnimateSizeTween)
                .InstallEventHandlers();
        }

        public QuestInfo Quest { get; }

        SceneObject Bar => progressBar.GetUIElement()!.Host;

        /// <summary>
        /// Levels count from zero, so level 2 is shown as 3. The bar starts at zero for every
        /// level, not at the threshold of the level before, because it is filled with the total
        /// progress.
        /// </summary>
        public void FillProgress(long progress)
        {
            var level = Quest.CalculateLevel(progress);
            uiTextBlockLevel.Text = MenuMode_Helpers.FormatNumber(level + 1);
            uiTextBlockReward.Text = MenuMode_Helpers.FormatNumber(Quest.CalculatePoints(level));
            progressBar.SetRange(0, Quest.CalculateThreshold(level));
            // Draws the empty bar at once, so that the new range is not seen with an old value
            // before the tween's first step.
            Fill(0);
            Tween.Value(Bar, 0, 1, FillSeconds, Fill).Ease(Ease.InOutCubic);

            // Moves the bar and fades its text in together: with a progress of 300, a share of 0.5
            // shows 150 at half opacity. The bar is updated here because the page has no Update of
            // its own to do it.
            void Fill(float share)
            {
                progressBar.SetValue(share * progress);
                progressBar.SetTextColour(progressBar.GetTextColour().WithAlpha(share));
                progressBar.Update();
            }
        }

        /// <summary>
        /// Works even if no progress was ever filled in, since the constructor has already bound
        /// the bar.
        /// </summary>
        public void CleanUp() => Tween.CancelAll(Bar);
    }

    /// <summary>The packs that are sold for the event, until its results are no longer shown.</summary>
    sealed class PageBooster(SceneObject root) : PageBase(root)
    {
        /// <summary>Of no schedule, so that no other sale follows in the panel.</summary>
        const string GroupName = "[unique group name]";

        readonly UIScrollViewer uiScrollViewer = root.Need<UIScrollViewer>("ScrollViewer");
        readonly UIStackPanel uiStackPanel = root.Need<UIStackPanel>("StackPanel");
        readonly List<UIGachaPanelBase> panelList = [];

        public override void ResetContent()
        {
            panelList.ForEach(static panel => panel.CleanUp());
            panelList.Clear();
            Empty(uiStackPanel, uiScrollViewer);
        }

        public override void Setup(EventInfo info)
        {
            // The cast drops a started minute, so 90.5 becomes 90.
            var minutes = (int)(info.Over - info.Preview).TotalMinutes;
            // Packs for which the manager yields no CardEventItem are skipped without notice.
            foreach (var sale in info.GachaPacks.Select(CardEventManager.Instance.GetEventItem).OfType<CardEventItem>())
            {
                var details = new CardEventManager.EventDetails(GroupName, sale, minutes, info.Over);
                // Counting the panels made, not the sales tried, expands the first pack that
                // really appears, even if an earlier one gave no panel.
                if (UIGachaPanel.CreateAndBind(details, uiStackPanel, showAsExpanded: panelList.Count == 0) is { } panel)
                    panelList.Add(panel);
            }
        }

        public override void Update() => panelList.ForEach(panel => panel.UpdateIn(uiScrollViewer));
    }

    /// <param name="beside">Shows them below the header, in a window that has room there.</param>
    sealed class PageRules(SceneObject root, SceneObject beside) : PageBase(root)
    {
        /// <summary>
        /// Both are filled whichever of them shows, because opening or closing the spread changes
        /// only the tabs and the page and does not run Setup again.
        /// </summary>
        readonly UITextBlock[] texts =
            [root.Need<UITextBlock>("TextBlock: Rules"), beside.Need<UITextBlock>("TextBlock: Rules")];

        /// <summary>
        /// Each call overwrites both texts, so this page needs no ResetContent.
        /// </summary>
        public override void Setup(EventInfo info)
        {
            foreach (var text in texts)
                text.Text = TextManager.Msg($"QUESTEVENT_Quest_Rules_{info.EventType}");
        }
    }
}
