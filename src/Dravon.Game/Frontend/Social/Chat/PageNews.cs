/*
 * Fills the news page with one row for each lost resource base and one for each island that may
 * have a mission near its end. Update waits until the islands are known, rebuilds the rows when
 * the poller has finished another check, and then updates them. Mission rows exist even while they
 * have nothing to tell and only toggle their visibility, so both the empty notice and the order
 * depend on what the rows report. CleanUp forgets the check, which makes the next opening build
 * afresh.
 */
namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>The resource bases that the player has lost, then the missions whose time is running out.</summary>
    public sealed class PageNews(ChatWindow parentObject, SceneObject goParent) : PageBase(parentObject, goParent)
    {
        const MetaMessage.InBoxGroup Group = MetaMessage.InBoxGroup.News;

        readonly UITextBlock uiTextBlockEmpty = goParent.Need<UITextBlock>("TextBlock: Empty");

        /// <summary>In the order of their rows.</summary>
        List<MessagePanelNewsBase> messagePanels = [];

        /// <summary>The poller's check whose letters the rows tell of; null without rows.</summary>
        int? shownCheck;

        static ChatInboxManager Poller => ChatInboxManager.Instance;

        public override void Populate()
        {
            // Builds no rows itself. After CleanUp shownCheck is null and differs from any count,
            // so the first Update with known islands fills the page from the letters at hand.
            Poller.RequestUpdate();
            CartelDataManager.Instance.CachePlayerCartelMembers(null); // they tell whom the boss concerns
        }

        public override void Update()
        {
            // ProcessMissions leaves out locked islands, so building before they are known would
            // lose rows until the next check.
            if (!IslandsAreKnown())
                return;

            // The window may open on this page, whose letters are still on their way then.
            var changed = shownCheck != Poller.UpdateCounter;
            if (changed)
                ProcessMissions();

            var anyVisible = false;
            foreach (var panel in messagePanels)
            {
                // The |= runs Update on each panel even when changed is already true; a
                // short-circuiting || would leave the later rows stale.
                changed |= panel.Update();
                anyVisible |= panel.IsVisible;
            }

            // Counts visible rows rather than listed ones, because a hidden mission row stays in
            // the list.
            uiTextBlockEmpty.SetShown(!anyVisible);
            if (changed)
                SortPanels();
        }

        public override void CleanUp()
        {
            RemovePanels();
            uiTextBlockEmpty.SetShown(false);
            ScrollToTop();
            shownCheck = null;
            base.CleanUp();
        }

        void RemovePanels()
        {
            // A row's CleanUp releases only its card. The elements go with DestroyChildElements,
            // after the cards that are bound to them.
            messagePanels.ForEach(panel => panel.CleanUp());
            messagePanels.Clear();
            UiStackPanel.DestroyChildElements();
        }

        void ProcessMissions()
        {
            RemovePanels();
            string[] tests =
                [Tunables.MissionUID_pvpBaseTest, Tunables.MissionUID_remoteBaseTest, Tunables.MissionUID_pvpEnemy];
            // Groups the missions by island, so an island gets at most one row. Missions without a
            // stage or on a locked island drop out.
            var islands =
                from mission in MetaMissionsGlobalManager.Missions
                where !tests.Contains(mission.Hash)
                let stage = StageOf(mission.Hash)
                where stage != null && ParentObject.GetIsIslandUnlocked(stage.IslandIndex)
                group mission by stage.IslandIndex;

            // An island whose missions all stay for good can never have news.
            foreach (var missions in islands.Where(missions => missions.Any(mission => mission.HasResetPeriod)))
                messagePanels.Add(new MessagePanelNewsMission(UiStackPanel, [.. missions]));

            // The newest come first and DistinctBy keeps the first of each base, so a base lost at
            // 10:00 and again at 12:00 gives only the 12:00 row. The base and the name are
            // required; the cartel in string 2 may be missing.
            var losses = NewestFirst(Group)
                .Where(message => message is { MsgType: MetaMessageType.MsgTypeLostRBase, Strs.Length: >= 2 }
                    && ChatInboxManager.IsShown(message))
                .DistinctBy(message => message.TextOrEmpty(0));
            foreach (var loss in losses)
            {
                if (MessagePanelNewsResourceBase.CreateAndPopulate(UiStackPanel, loss) is { } panel)
                    messagePanels.Add(panel);
            }

            Poller.MarkAsSeen(Group);
            shownCheck = Poller.UpdateCounter;
        }

        void SortPanels()
        {
            // Losses report zero and so precede the visible missions: 3 hours, 1 hour and a loss
            // become loss, 1 hour, 3 hours. OrderBy is stable, which keeps the losses newest
            // first.
            messagePanels = [.. messagePanels.OrderBy(panel => panel.GetSortTime())];
            // Passes the present child index of each row in the wanted order, so the list has to
            // be sorted first and the children moved only afterwards.
            UiStackPanel.ReOrderChildren(
                [.. messagePanels.Select(panel => UiStackPanel.Children.IndexOf(panel.UiPanel))]);
        }

        /// <summary>
        /// Its constructor puts the row into the stack panel at once, so a derived class must
        /// decide beforehand whether it wants a row at all.
        /// </summary>
        abstract class MessagePanelNewsBase
        {
            protected MessagePanelNewsBase(UIStackPanel uiParent)
            {
                var row = Templates.PrefabNewsMissionPanel!.Copy();
                UiPanel = row.Get<UIElement>()!;
                uiParent.AddChild(UiPanel);
                UiTextBlockTitle = row.Need<UITextBlock>("TextBlock: Title");
                UiSystemTextInfo = row.Need<UISystemText>("SystemText: Info");
                UiTextBlockTimeLeft = row.Need<UITextBlock>("TextBlock: Time Left");
                Card.Bind(row.Need("UI Small Squad Card"));
                Card.EnabledPreviewOnClick();
                Card.EnabledPreviewOnPressureTouch();
                BindButton(row, "Button: Action", OnClickAction, XUIButton.StateType.AnimateBorderColoursNotSize);
            }

            public UIElement UiPanel { get; }

            public bool IsVisible => UiPanel.Visibility == UIElement.VisibilityType.Visible;

            public virtual TimeSpan GetSortTime() => TimeSpan.Zero;

            protected UITextBlock UiTextBlockTitle { get; }

            protected UISystemText UiSystemTextInfo { get; }

            protected UITextBlock UiTextBlockTimeLeft { get; }

            protected XUIMiniSquadCard Card { get; } = new();

            protected ShownTime ShownTime { get; } = new();

            /// <summary>Where a tap leads.</summary>
            protected abstract string? Place { get; }

            /// <returns>Whether the list must be sorted anew.</returns>
            public abstract bool Update();

            public void CleanUp() => Card.CleanUp();

            /// <summary>
            /// Swaps the two grid rows: a mission shows its label over the time, a loss shows the
            /// time over its label.
            /// </summary>
            protected void LabelTime(string key, bool above)
            {
                var label = UiPanel.Host.Need<UITextBlock>("TextBlock: Time");
                label.Text = TextManager.Msg(key);
                (label.Row, UiTextBlockTimeLeft.Row) = above ? (1, 2) : (2, 1);
            }

            void OnClickAction(UIControl control)
            {
                // A mission row without an active mission has no place, and a tap then does
                // nothing.
                if (Place is { Length: > 0 } place)
                    ChatWindow.ShowOnMap(place);
            }
        }

        /// <summary>Stands for one island, and shows only while one of its missions is near its end.</summary>
        sealed class MessagePanelNewsMission : MessagePanelNewsBase
        {
            readonly MetaMissionData[] missions;
            MetaMissionData? activeMissionData;
            /// <summary>
            /// Starts at zero, so the first Update looks at the missions without waiting.
            /// </summary>
            double nextLook;

            public MessagePanelNewsMission(UIStackPanel uiParent, MetaMissionData[] missions)
                : base(uiParent)
            {
                this.missions = missions;
                UiPanel.SetShown(false);
                LabelTime("NEWS_MissionPanel_TimeLeft", above: true);
            }

            /// <summary>
            /// A row without a mission sorts as zero, but it is hidden then, so its position does
            /// not show.
            /// </summary>
            public override TimeSpan GetSortTime() => activeMissionData?.GetPlayPeriodLeft() ?? TimeSpan.Zero;

            protected override string? Place => activeMissionData?.Hash;

            public override bool Update()
            {
                // The card is updated on each call; only the look at the missions below is held to
                // every half second. A look at 10.0 makes the next one due at 10.5.
                Card.Update();
                if (Clock.Real < nextLook)
                    return false;

                nextLook = Clock.Real + 0.5; // the shortest unit that shows is a second
                // A mission that is still ending keeps the row, even if another one on the island
                // qualifies too. Comparing with it afterwards tells the page to sort only when the
                // mission has changed.
                var before = activeMissionData;
                if (before == null || !IsEnding(before))
                    Populate();

                if (activeMissionData != null && ShownTime.Changes(GetSortTime()))
                {
                    UiTextBlockTimeLeft.Text = TextManager.Msg(
                        "NEWS_MissionPanel_TimeLeftToPlayV2",
                        ("<VALUE>", MenuMode_Helpers.FormatTimeShort(GetSortTime())));
                }

                return activeMissionData != before;
            }

            static bool IsOpen(MetaMissionData mission) => MissionManager.Instance.IsMissionVisible(mission.Hash);

            /// <summary>
            /// The time left must be at least one second and below the tunable number of hours.
            /// With a limit of 24, for instance, 23:59 passes, while 24:00 and half a second do
            /// not.
            /// </summary>
            static bool IsEnding(MetaMissionData mission) =>
                mission.HasResetPeriod && IsOpen(mission) && MayAttack(mission)
                && mission.GetPlayPeriodLeft() is { TotalSeconds: >= 1 } left
                && left.TotalHours < Tunables.NewsTimeLimitedMissionDuration;

            /// <summary>A boss who is beaten, or whom a new member must leave to the others, is no news.</summary>
            static bool MayAttack(MetaMissionData mission)
            {
                // A mission without raid boss health passes at once. For a boss the player's
                // current stage must exist and allow the attack.
                var stat = Profile.GetMissionStatOrBlank(mission.Hash);
                return !mission.IsRaidMissionBossHealth
                    || (mission.GetStage(stat.Stage) is { } stage && mission.MayAttackBoss(stage, stat));
            }

            /// <summary>
            /// Prefers the longer text: for a description key X it tries "XLong", then X, and gives
            /// an empty text if neither has a message.
            /// </summary>
            static string DescriptionOf(MetaMissionData mission) =>
                new[] { $"{mission.MissionDescription}Long", mission.MissionDescription }
                    .FirstOrDefault(TextManager.GetHasMessage) is { } key
                    ? TextManager.Msg(key)
                    : "";

            void Populate()
            {
                // One open mission without a reset period silences the whole island, whatever else
                // is about to end there. Otherwise the first ending mission in the list is taken,
                // not the one with the least time.
                var staysForGood = Array.Exists(missions, mission => !mission.HasResetPeriod && IsOpen(mission));
                activeMissionData = staysForGood ? null : Array.Find(missions, IsEnding);
                UiPanel.SetShown(activeMissionData != null);
                if (activeMissionData is not { } shown)
                    return;

                UiTextBlockTitle.Text = TextManager.Msg(shown.Name);
                UiSystemTextInfo.Text = DescriptionOf(shown);
                var prize = shown.GetDisplayReward(Profile.GetMissionStatOrBlank(shown.Hash).Stage);
                // The row is reused for the next mission, so the card must be hidden when there is
                // no prize and shown again when there is.
                Card.GetUIElement()!.SetShown(prize != null);
                if (prize != null)
                    Card.Populate(prize, prestigeLevel: 0, generalStar: 0);
            }
        }

        sealed class MessagePanelNewsResourceBase(UIStackPanel uiParent, MetaMessage message)
            : MessagePanelNewsBase(uiParent)
        {
            /// <summary>The base, because all of one kind have the same mission.</summary>
            protected override string? Place => message.TextOrEmpty(0);

            /// <returns>Null if the base is unknown.</returns>
            public static MessagePanelNewsResourceBase? CreateAndPopulate(UIStackPanel uiParent, MetaMessage message)
            {
                // Checked before the row is made, because the constructor already adds it to the
                // panel. A base whose list of resources is empty counts as unknown too.
                if (CardDefinitionManager.Instance.Catalog.CardDefinition(message.TextOrEmpty(0))
                    is not RBaseCardDefinition { DisplayResources: [var goods, ..] })
                    return null;

                var panel = new MessagePanelNewsResourceBase(uiParent, message);
                panel.Populate(goods);
                return panel;
            }

            public override bool Update()
            {
                Card.Update();
                // A letter without a time stamp counts from 1970 and so shows a very long age.
                var age = ShownAge.Of(message.TimeStamp?.Time ?? DateTime.UnixEpoch);
                if (ShownTime.Changes(age))
                    UiTextBlockTimeLeft.Text = MenuMode_Helpers.FormatTimeShort(age);
                // The sort time of a loss stays zero, so its growing age never calls for sorting.
                return false;
            }

            void Populate(string goods)
            {
                // String 2 is the cartel and string 1 the name. Without a cartel another text is
                // chosen, rather than one with a gap in it.
                var cartel = message.TextOrEmpty(2);
                UiTextBlockTitle.Text = TextManager.Msg("NEWS_RBasePanel_Heading", ("<VALUE>", TextManager.Msg(goods)));
                UiSystemTextInfo.Text = TextManager.Msg(
                    cartel.Length > 0 ? "NEWS_RBasePanel_BodyWithCartel" : "NEWS_RBasePanel_Body",
                    ("<CARTEL>", cartel), ("<NAME>", message.TextOrEmpty(1)));
                LabelTime("NEWS_RBasePanel_Ago", above: false);
                // The first resource serves twice: as the text key in the heading and, with ":0"
                // added, as the card to draw.
                Card.Populate($"{goods}:0", prestigeLevel: 0, generalStar: 0);
                Card.ShowOverlay(XUIMiniSquadCard.OverlayType.Black, TextManager.Msg("NEWS_RBasePanel_Lost"));
            }
        }
    }
}
