using EventInfo = Dravon.QuestEventManager.EventInfo;

namespace Dravon;

public sealed partial class MenuMode_QuestEvent
{
    /// <summary>The player's points, and what there is to win with them in this kind of event.</summary>
    sealed partial class InfoPanel
    {
        readonly UIElement uiPanel;
        readonly UITextBlock uiTextBlockEventPoints;
        readonly CartelProgressPanel panelCartelProgress;
        readonly StandardRewardsPanel panelStandardRewards;
        readonly WarRanksPanel panelWarRanks;
        long shownProgress;

        public InfoPanel(UIElement panel)
        {
            uiPanel = panel;
            uiTextBlockEventPoints = panel.Host.Need<UITextBlock>("TextBlock: Event Points");
            panelCartelProgress = new(panel.Host.Need<UIElement>("Grid: Cartel Progress"));
            panelStandardRewards = new(panel.Host.Need<UIElement>("Grid: Standard Rewards"));
            panelWarRanks = new(panel.Host.Need<UIElement>("Grid: War Ranks"));
            ResetContent();
        }

        public void Show(bool visible) => uiPanel.SetShown(visible);

        public void Setup(EventInfo info)
        {
            ResetContent();
            if (info.GetIsWarEvent())
                panelWarRanks.Show(info);
            else if (info.GetIsStandardEvent())
                panelStandardRewards.Show(info);
        }

        /// <summary>The player has made progress since, be it enough for a point or not.</summary>
        public bool IsBehind(EventInfo info) => info.Quests.Sum(info.CalculateProgress) != shownProgress;

        public void PopulateFromServerData(EventInfo info)
        {
            var points = info.Quests.Sum(info.CalculateEventPointsEarned);
            shownProgress = info.Quests.Sum(info.CalculateProgress);
            uiTextBlockEventPoints.Text = MenuMode_Helpers.FormatNumber(points);
            if (info.GetIsStandardEvent())
                panelStandardRewards.FillProgress(points);
            else if (info.GetIsWarEvent())
                panelWarRanks.FillProgress(
                    (info.GetIsCartelEvent() ? Profile.LBCartel?.OurPosition : Profile.LBPersonal?.OurPosition) + 1 ?? -1);
            else if (info.GetIsVsEvent())
                panelCartelProgress.Show(info, Profile.LBCartel);
        }

        public void Update()
        {
            panelStandardRewards.Update();
            panelWarRanks.Update();
        }

        public void ResetContent()
        {
            uiTextBlockEventPoints.Text = TextManager.Msg("QUESTEVENT_Progress_EventPoints_Unknown");
            panelCartelProgress.ResetContent();
            panelStandardRewards.ResetContent();
            panelWarRanks.ResetContent();
        }

        /// <summary>One prize in a row of them.</summary>
        abstract class TrackItem(SceneObject panel)
        {
            static readonly Colour ColourBodyDefault = Colour.FromBytes(57, 51, 52);
            static readonly Colour ColourBodyHighlight = Colour.FromBytes(82, 73, 74);

            public UIElement UiPanel { get; } = panel.Get<UIElement>()!;

            public void HighlightPanel(bool highlight)
            {
                UiPanel.Host.Need<UIBorder>("Border: Highlight").SetDrawn(highlight);
                UiPanel.Host.Need<UIBorder>("Border: Body").VertexColour =
                    highlight ? ColourBodyHighlight : ColourBodyDefault;
            }

            public abstract void Update();

            public abstract void CleanUp();
        }

        /// <summary>A row of prizes that scrolls to the one that matters now.</summary>
        abstract class Track<TItem>(UIElement uiBase)
            where TItem : TrackItem
        {
            readonly UIScrollViewer uiScrollViewer = uiBase.Host.Need<UIScrollViewer>("ScrollViewer");
            readonly UIStackPanel uiStackPanel = uiBase.Host.Need<UIStackPanel>("StackPanel");

            protected List<TItem> Items { get; } = [];

            /// <summary>-1 for none.</summary>
            protected int ScrollToPanelIndex { get; set; } = -1;

            public virtual void ResetContent()
            {
                ScrollToPanelIndex = -1;
                Items.ForEach(static item => item.CleanUp());
                Items.Clear();
                Empty(uiStackPanel, uiScrollViewer);
                uiBase.SetDrawn(false);
            }

            public void Update()
            {
                // An item has a width only once it has been laid out. The one before it stays in view.
                if (ScrollToPanelIndex >= 0
                    && MathF.Abs(UIUtility.CalculateRenderRect(Items[ScrollToPanelIndex].UiPanel, uiSpace: false).Width)
                        is > 0 and var width)
                {
                    var x = Math.Max(ScrollToPanelIndex - 1, 0) * width;
                    uiScrollViewer.SetTargetPosition(new(x, 0, 0), immediate: false);
                    ScrollToPanelIndex = -1;
                }

                Items.ForEach(static item => item.Update());
            }

            protected void Add(SceneObject? template, Func<SceneObject, TItem> bind)
            {
                if (uiStackPanel.AddCopy(template).Alive is not { } panel)
                    return;

                Items.Add(bind(panel));
                Items[^1].HighlightPanel(false);
                uiBase.SetDrawn(true);
            }
        }

        sealed class StandardRewardsPanel(UIElement uiBase) : Track<RewardItem>(uiBase)
        {
            public void Show(EventInfo info)
            {
                foreach (var tier in info.Rewards)
                {
                    if (tier.GetDisplayRewards() is { Count: > 0 } rewards)
                        Add(Templates?.PrefabQuestEventRewardPanel, panel => new(panel, rewards, tier.RewardThreshold));
                }
            }

            public void FillProgress(long eventPoints)
            {
                var next = Items.FindIndex(item => eventPoints < item.EventPointsRequired);
                foreach (var (index, item) in Items.Index())
                    item.FillProgress(eventPoints, highlight: index == next);

                ScrollToPanelIndex = next < 0 ? Items.Count - 1 : next;
            }
        }

        /// <summary>A prize for so many points, and how many of them are still to go.</summary>
        sealed class RewardItem : TrackItem
        {
            static readonly Colour ColourTitleImageClaimed = Colour.FromBytes(130, 130, 140);
            static readonly Colour ColourProgressTextClaimed = Colour.FromBytes(195, 195, 204);

            readonly RewardCard card;
            readonly UITextBlock uiTextBlockName;
            bool rewardClaimed;

            public RewardItem(SceneObject panel, List<FriendlyIDData> rewards, long pointsRequired)
                : base(panel)
            {
                EventPointsRequired = pointsRequired;
                panel.Need<UITextBlock>("TextBlock: Title").Text = MenuMode_Helpers.FormatNumber(pointsRequired);
                card = new(panel.Need("UI Small Squad Card"));
                card.Populate(rewards, first: 0);
                uiTextBlockName = panel.Need<UITextBlock>("TextBlock: Name");
                FollowCard();
            }

            public long EventPointsRequired { get; }

            public void FillProgress(long eventPoints, bool highlight)
            {
                var (panel, toGo) = (UiPanel.Host, EventPointsRequired - eventPoints);
                rewardClaimed = toGo <= 0;
                if (rewardClaimed)
                    card.ShowNoExamples();
                FollowCard();
                HighlightPanel(highlight);
                panel.Need<UIImage>("Image: Title").VertexColour = rewardClaimed ? ColourTitleImageClaimed : Colour.White;
                panel.Need<UIImage>("Image: Progress").SetShown(!rewardClaimed);
                panel.Need<UIImage>("Image: Earned").SetShown(rewardClaimed);
                var progress = panel.Need<UITextBlock>("TextBlock: Progress");
                progress.FontColour = rewardClaimed ? ColourProgressTextClaimed : Colour.White;
                progress.Text = rewardClaimed
                    ? TextManager.Msg("QUESTEVENT_Progress_Claimed")
                    : TextManager.Msg(
                        "QUESTEVENT_Progress_PointsToGo", ("<VALUE>", MenuMode_Helpers.FormatNumberToMinimal(toGo)));
            }

            public override void Update()
            {
                if (card.Update())
                    FollowCard();
            }

            public override void CleanUp() => card.CleanUp();

            void FollowCard()
            {
                card.ShowEarned(rewardClaimed);
                uiTextBlockName.Text = GetCardName(card.Shown);
            }
        }

        sealed class WarRanksPanel(UIElement uiBase) : Track<RankItem>(uiBase)
        {
            readonly UITextBlock uiTextBlockValue = uiBase.Host.Need<UITextBlock>("TextBlock: Value");

            public void Show(EventInfo info)
            {
                foreach (var band in RankSectionItem.Of(info))
                    Add(Templates?.PrefabQuestEventRankRewardPanel, panel => new(panel, band));
            }

            public override void ResetContent()
            {
                base.ResetContent();
                FillProgress(rank: -1);
            }

            /// <param name="rank">Below 1 for none.</param>
            public void FillProgress(int rank)
            {
                uiTextBlockValue.Text = rank < 1
                    ? TextManager.Msg("QUESTEVENT_Progress_CurrentRank_Unknown")
                    : MenuMode_Helpers.FormatNumber(rank);
                ScrollToPanelIndex = Items.FindLastIndex(item => item.Holds(rank));
                Items.ForEach(item => item.HighlightPanel(item.Holds(rank)));
            }
        }

        sealed class RankItem(SceneObject panel, RankSectionItem band) : TrackItem(panel)
        {
            readonly RankRewards rewards = new(panel, band);

            public bool Holds(int rank) => rank >= band.RankMin && rank <= band.RankMax;

            public override void Update() => rewards.Update();

            public override void CleanUp() => rewards.CleanUp();
        }
    }
}
