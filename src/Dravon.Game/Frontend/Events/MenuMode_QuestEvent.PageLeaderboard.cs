using EventInfo = Dravon.QuestEventManager.EventInfo;

namespace Dravon;

public sealed partial class MenuMode_QuestEvent
{
    /// <summary>The standings of a war, under a header for each band of ranks that gets the same prize.</summary>
    sealed class PageLeaderboard(SceneObject root) : PageBase(root)
    {
        const int TopMajor = 8;

        readonly UIScrollViewer uiScrollViewer = root.Need<UIScrollViewer>("ScrollViewer");
        readonly UIStackPanel uiStackPanel = root.Need<UIStackPanel>("StackPanel");
        readonly List<(RankRewards Rewards, UITextBlock? Timer)> rankItems = [];
        readonly ShownTime shownTime = new();

        /// <summary>Each makes one header or one row; a step takes one.</summary>
        readonly Queue<Action> toBuild = [];

        ServerTime? lastUpdated;

        public override void ResetContent()
        {
            toBuild.Clear();
            rankItems.ForEach(static item => item.Rewards.CleanUp());
            rankItems.Clear();
            lastUpdated = null;
            Empty(uiStackPanel, uiScrollViewer);
        }

        public override void PopulateFromServerData(EventInfo info)
        {
            if (!info.GetIsWarEvent())
                return;

            const LeaderboardEntryItemBase.Content Points = LeaderboardEntryItemBase.Content.EventPoints;
            var (slots, updated) = info.GetIsSoloEvent()
                ? (PlayerPanelSlotData.InServerOrder(Profile.LBPersonal, Points), Profile.LBPersonal?.LastUpdated)
                : (CartelPanelSlotData.InServerOrder(Profile.LBCartel, Points), Profile.LBCartel?.LastUpdated);
            lastUpdated = updated;

            var bands = RankBand.Of(info);
            var shown = slots.Where(slot => bands.Exists(band => slot.VisiblePosition <= band.RankMax)).ToList();
            foreach (var section in WithTiebreakers(shown)
                .GroupBy(slot => bands.FindIndex(band => slot.VisiblePosition <= band.RankMax))
                .OrderBy(section => section.Key))
            {
                // The gap before the rows around the player goes above their header, if they begin a band.
                toBuild.Enqueue(() => AddHeader(section.Key, bands[section.Key], section.First().SpaceAbove));
                foreach (var (index, slot) in section.Index())
                    toBuild.Enqueue(() => (index == 0 ? slot with { SpaceAbove = 0 } : slot).Show(null, uiStackPanel));
            }
        }

        public override void Update()
        {
            if (toBuild.TryDequeue(out var build))
                build();

            ShowTimer();
            rankItems.ForEach(static item => item.Rewards.Update());
        }

        /// <summary>Those who have just the player's points show what decides between them.</summary>
        static IEnumerable<PanelSlotData> WithTiebreakers(List<PanelSlotData> slots)
        {
            var ownPoints = slots.FindLast(slot => slot.IsOwn)?.Values.Value;
            return slots.Count(slot => slot.Values.Value == ownPoints) < 2
                ? slots
                : slots.Select(slot => slot.Values.Value != ownPoints ? slot : slot with
                {
                    Subtitle = TextManager.Msg(
                        "QUESTEVENT_Progress_TiebreakerLeaderboard",
                        ("<VALUE>", MenuMode_Helpers.FormatNumber(slot.Values.Value2))),
                });
        }

        void AddHeader(int sectionIndex, RankBand band, int spaceAbove)
        {
            if (uiStackPanel.AddCopy(Templates?.PrefabQuestEventLeaderboardRankPanel).Alive is not { } header)
                return;

            var panel = header.Get<UIElement>()!;
            panel.Margin = panel.Margin.WithMoreOnTop(spaceAbove);
            LeaderboardUIManager.Instance.GetLeagueColours(
                Math.Max(TopMajor - sectionIndex, 1), minor: -1, out var tint, out var vertex);
            header.Need<UIImage>("Image: Background").TintColour = tint;
            header.Need<UIBorder>("Border: Stage").VertexColour = vertex;
            rankItems.Add((new(header, band), header.Below<UITextBlock>("TextBlock: Timer")));
            shownTime.Forget();
        }

        void ShowTimer()
        {
            if (lastUpdated?.SpanFromServer() is not { } age || !shownTime.Changes(age))
                return;

            var text = TextManager.Msg("QUESTEVENT_Leaderboard_LastUpdate", ("<TIME>", MenuMode_Helpers.FormatTimeShort(age)));
            foreach (var (_, timer) in rankItems)
                timer.Alive?.Text = text;
        }
    }
}
