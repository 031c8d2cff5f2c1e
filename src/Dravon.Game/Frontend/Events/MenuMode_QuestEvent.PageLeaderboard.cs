/*
 * Splits a war's standings into prize bands and puts a header above each. PopulateFromServerData
 * turns the cached board into rows, widens the gap above each band's first row and queues a header
 * for that gap. Update, which runs while the page shows, then makes one queued header per call and
 * refreshes the age text and the reward cards. The rows must reach the list before any header is
 * made, because a header's place is read from the list. ResetContent has to come before the next
 * filling, which only appends to the queue.
 */
using EventInfo = Dravon.QuestEventManager.EventInfo;

namespace Dravon;

public sealed partial class MenuMode_QuestEvent
{
    /// <summary>The standings of a war, under a header for each band of ranks that gets the same prize.</summary>
    sealed class PageLeaderboard(SceneObject root) : PageBase(root)
    {
        const int TopMajor = 8;

        /// <summary>That of the header's template, with the gap below it.</summary>
        const int HeaderHeight = 106;

        readonly LeaderboardList list = new(root);
        readonly List<(RankRewards Rewards, UITextBlock? Timer)> rankItems = [];
        readonly ShownTime shownTime = new();

        /// <summary>The headers that are still to make, each with its first row's slot. A step makes one.</summary>
        readonly Queue<(int SectionIndex, RankSectionItem Band, int Slot)> toBuild = [];

        ServerTime? lastUpdated;

        public override void ResetContent()
        {
            // A header left over from the last event would point at a slot in rows that are no
            // longer there.
            toBuild.Clear();
            rankItems.ForEach(static item => item.Rewards.CleanUp());
            rankItems.Clear();
            lastUpdated = null;
            list.RemovePanels();
            list.ScrollToStart();
        }

        public override void PopulateFromServerData(EventInfo info)
        {
            if (!info.GetIsWarEvent())
                return;

            const LeaderboardEntryItemBase.Content Points = LeaderboardEntryItemBase.Content.EventPoints;
            // Without a cached board the time stays null, and ShowTimer then writes nothing.
            var (slots, updated) = info.GetIsSoloEvent()
                ? (PlayerPanelSlotData.InServerOrder(Profile.LBPersonal, Points), Profile.LBPersonal?.LastUpdated)
                : (CartelPanelSlotData.InServerOrder(Profile.LBCartel, Points), Profile.LBCartel?.LastUpdated);
            lastUpdated = updated;

            var bands = RankSectionItem.Of(info);
            // Ranks below the last band win nothing and are dropped, which also keeps FindIndex
            // below from returning -1. With bands ending at 1, 10 and 100, rank 11 falls in band 2
            // and rank 101 goes.
            var shown = slots.Where(slot => bands.Exists(band => slot.VisiblePosition <= band.RankMax)).ToList();
            List<PanelSlotData> rows = [];
            foreach (var section in WithTiebreakers(shown)
                .GroupBy(slot => bands.FindIndex(band => slot.VisiblePosition <= band.RankMax))
                .OrderBy(section => section.Key))
            {
                // Taken before the row is added, the count is that row's own slot: bands of 1 and
                // 9 rows start at slots 0 and 1.
                toBuild.Enqueue((section.Key, bands[section.Key], rows.Count));
                rows.Add(section.First() with { SpaceAbove = section.First().SpaceAbove + HeaderHeight });
                rows.AddRange(section.Skip(1));
            }

            list.Show(rows);
        }

        public override void Update()
        {
            if (toBuild.TryDequeue(out var header))
                AddHeader(header.SectionIndex, header.Band, list.TopOf(header.Slot) - HeaderHeight);

            list.Update();
            ShowTimer();
            rankItems.ForEach(static item => item.Rewards.Update());
        }

        /// <summary>Those who have just the player's points show what decides between them.</summary>
        static IEnumerable<PanelSlotData> WithTiebreakers(List<PanelSlotData> slots)
        {
            // The player's own row is counted too, so two means that at least one other shown row
            // has the same points.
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

        void AddHeader(int sectionIndex, RankSectionItem band, int top)
        {
            if (list.Rows.AddCopy(Templates?.PrefabQuestEventLeaderboardRankPanel).Alive is not { } header)
                return;

            var panel = header.Get<UIElement>()!;
            panel.Margin = panel.Margin.WithMoreOnTop(top);
            // The first band gets major 8, the eighth gets 1, and later ones stay at 1.
            LeaderboardUIManager.Instance.GetLeagueColours(
                Math.Max(TopMajor - sectionIndex, 1), minor: -1, out var tint, out var vertex);
            header.Need<UIImage>("Image: Background").TintColour = tint;
            header.Need<UIBorder>("Border: Stage").VertexColour = vertex;
            rankItems.Add((new(header, band), header.Below<UITextBlock>("TextBlock: Timer")));
            // ShowTimer writes only when the age changes, so without this the new header's timer
            // could stay unfilled until then.
            shownTime.Forget();
        }

        void ShowTimer()
        {
            if (lastUpdated?.SpanFromServer() is not { } age || !shownTime.Changes(age))
                return;

            var text = TextManager.Msg(
                "QUESTEVENT_Leaderboard_LastUpdate", ("<TIME>", MenuMode_Helpers.FormatTimeShort(age)));
            // A header without a timer is still in the list, because its rewards need updating and
            // cleaning up.
            foreach (var (_, timer) in rankItems)
                timer.Alive?.Text = text;
        }
    }
}
