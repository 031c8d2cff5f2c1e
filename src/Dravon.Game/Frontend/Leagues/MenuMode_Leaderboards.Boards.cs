/*
 * Shows the pages of best players and best cartels, each with several boards that the player turns
 * through. The base class does the turning, the headings, the caching and the change of season;
 * the two sealed classes only send the request and turn the reply into rows. Populate writes the
 * headings, then shows the rows it holds or asks the server, and PopulatePanels fills the list.
 * AddLeaderboard must have been called before the first Populate, because the active board is read
 * by its index.
 */
using Content = Dravon.LeaderboardEntryItemBase.Content;

namespace Dravon;

// The pages of the best players and the best cartels.
public sealed partial class MenuMode_Leaderboards
{
    /// <summary>Several boards in turn, each fetched only when what is known of it is too old.</summary>
    abstract class PageLeaderboardBase : PageBase
    {
        const int RewardedPlaces = 3;

        /// <summary>
        /// Turned through in the order in which they were added.
        /// </summary>
        readonly List<string> availableLeaderboards = [];

        /// <summary>For each board that was fetched, its rows as they are for this player now.</summary>
        readonly Dictionary<string, Func<IEnumerable<PanelSlotData>>> lbDataLookup = [];

        readonly bool isCartelLB;
        readonly LeaderboardList list;
        readonly SeasonClock season;
        readonly UITextBlock uiTextBlockSortHeader, uiTextBlockHeaderSeason, uiTextBlockFooterDescription;
        readonly UIElement uiElementFooter;
        readonly UIGrid? uiGridRewards;
        /// <summary>
        /// Left alone by CleanUp, so the page comes back with the board that was last chosen.
        /// </summary>
        int activeLeaderboardIndex;
        /// <summary>
        /// True from the start of filling until a turn, a new season or CleanUp. A late reply reads
        /// it to learn whether the page still wants rows.
        /// </summary>
        bool isPopulated;

        protected PageLeaderboardBase(SceneObject root, bool isCartelLB)
            : base(root)
        {
            const XUIButton.StateType Arrow = XUIButton.StateType.AnimateImageBrightness;
            var (sort, header) = (root.Need("Grid: Sort"), root.Need("Border: Header"));
            this.isCartelLB = isCartelLB;
            list = new(root);
            season = new(header.Need<UITextBlock>("TextBlock: Time"), "LEADERBOARDS_EndsIn");
            uiTextBlockSortHeader = sort.Need<UITextBlock>("TextBlock: Header");
            uiTextBlockHeaderSeason = header.Need<UITextBlock>("TextBlock: Season");
            uiGridRewards = header.Below<UIGrid>("Grid: Rewards");
            uiElementFooter = root.Need<UIElement>("Border: Footer");
            uiTextBlockFooterDescription = uiElementFooter.Host.Need<UITextBlock>("TextBlock: Description");
            Buttons.Bind(sort, "Button: Sort Prev", _ => Turn(-1), Arrow);
            Buttons.Bind(sort, "Button: Sort Next", _ => Turn(1), Arrow);
        }

        protected static ProfileManager Profile => ProfileManager.Instance;

        string ActiveLeaderboardName => availableLeaderboards[activeLeaderboardIndex];

        public static Content ContentOf(string lbName) => lbName switch
        {
            "TR" => Content.Trophies,
            "XP" => Content.XP,
            "PG" => Content.PVPGold,
            "PO" => Content.PVPOil,
            "PE" => Content.PVPElixir,
            "PA" => Content.PVPAttack,
            "PR" => Content.PVPRevenge,
            "LP" => Content.Legend,
            _ => Content.None,
        };

        public void AddLeaderboard(string lbName) => availableLeaderboards.Add(lbName);

        public override void Populate()
        {
            var (lbName, now) = (ActiveLeaderboardName, SeasonClock.Now);
            uiTextBlockSortHeader.Text = TextManager.Msg($"LEADERBOARDS_Leaderboard_{lbName}_Name");
            uiTextBlockHeaderSeason.Text = SeasonTitle(now.Year, now.Month);

            // The month may have turned while another page showed.
            if (season.NewSeasonBegan)
            {
                // Rows of the old season must go even if they were fetched a minute ago; with its
                // entry missing, a board is fetched again whatever its age.
                lbDataLookup.Clear();
                isPopulated = false;
            }

            // Stands before the early return, so the season clock is started on each call, also
            // when the rows stay as they are.
            season.Start();
            if (isPopulated)
                return;

            // Set before the request goes out, so that a CleanUp during the wait can clear it and
            // the reply finds it cleared.
            isPopulated = true;
            list.ScrollToStart();
            // Rewards are paid for the cartels' trophy board alone; other boards hide the footer
            // and the grid.
            if (isCartelLB && lbName == "TR")
                PopulateDetailsForRewards();
            else
                HideDetails();

            var fetches = LeaderboardUIManager.Instance;
            // Both conditions are needed. The fetch times are kept in LeaderboardUIManager and not
            // in this page, so a recent time does not prove that this page holds the rows.
            if (lbDataLookup.ContainsKey(lbName) && !fetches.GetDoLeaderboardFetch(lbName, isCartelLB))
            {
                PopulatePanels();
                return;
            }

            MenuMode_Helpers.AskServer(done => Request(lbName, done), () =>
            {
                // A reply without a board stores nothing and records no time, so the next filling
                // asks again.
                if (Fetched(ContentOf(lbName)) is { } rows)
                {
                    // Stored under the name that was asked for, not the one now active. If the
                    // player turned from TR to XP during the wait, the TR rows are kept for later,
                    // and the list below shows what is held for XP.
                    lbDataLookup[lbName] = rows;
                    fetches.RecordLeaderboardFetch(lbName, isCartelLB);
                }

                if (isPopulated)
                    PopulatePanels();
            });
        }

        public override void Update()
        {
            season.PopulateSeasonEndTime();
            list.Update();
            // The month can turn while the page is open; Populate then drops the old rows and
            // fetches anew.
            if (season.NewSeasonBegan)
                Populate();
        }

        public override void CleanUp()
        {
            // The fetched rows stay in lbDataLookup, so coming back within the valid time needs no
            // request.
            isPopulated = false;
            list.RemovePanels();
        }

        protected abstract void Request(string lbName, ServerResponseDel done);

        /// <returns>Null if the reply held no board.</returns>
        protected abstract Func<IEnumerable<PanelSlotData>>? Fetched(Content content);

        /// <summary>
        /// The stored function is run at each showing, so the rows are built afresh from the board
        /// it holds. A board with no entry gives an empty list.
        /// </summary>
        void PopulatePanels() => list.Show(lbDataLookup.GetValueOrDefault(ActiveLeaderboardName)?.Invoke() ?? []);

        void Turn(int step)
        {
            // Adding count keeps the index from going negative. With 3 boards, one step back from
            // 0 gives (0 + 3 - 1) % 3 = 2, and one step on from 2 gives 6 % 3 = 0. With fewer than
            // two boards there is nowhere to turn.
            var count = availableLeaderboards.Count;
            if (count < 2)
                return;

            (activeLeaderboardIndex, isPopulated) = ((activeLeaderboardIndex + count + step) % count, false);
            Populate();
        }

        void HideDetails()
        {
            uiTextBlockFooterDescription.Text = "";
            uiElementFooter.SetShown(false);
            uiGridRewards.Alive?.SetDrawn(false);
        }

        void PopulateDetailsForRewards()
        {
            var tunables = MetaConstsManager.MetaConsts;
            var rewards = tunables.LeaderboardsCartelTrophyRewards;
            // The number of cartels is the length of the reward list, so a longer list changes
            // this text, while the grid still shows only RewardedPlaces of them.
            uiTextBlockFooterDescription.Text = TextManager.Msg(
                "LEADERBOARDS_SeasonRewardDesc",
                ("<CARTELCOUNT>", MenuMode_Helpers.FormatNumber(rewards.Length)),
                ("<PLAYERCOUNT>", MenuMode_Helpers.FormatNumber(tunables.LeaderboardsCartelTrophyNumber)));
            uiElementFooter.SetShown(true);
            if (uiGridRewards == null)
                return;

            for (var place = 1; place <= RewardedPlaces; place++)
            {
                // Places count from 1 and the list from 0, so place 1 reads entry 0. If only two
                // rewards are listed, place 3 fails to parse and gets no sprite and the amount 0;
                // an entry that cannot be read ends the same way.
                var isReward = Pairs.TryParse(rewards.ElementAtOrDefault(place - 1) ?? "", out var sprite, out var amount);
                uiGridRewards.Host.Need<UIImage>($"Image: Commodity {place}").AtlasSprite = isReward ? sprite : "";
                uiGridRewards.Host.Need<UITextBlock>($"TextBlock: Value {place}").Text =
                    MenuMode_Helpers.FormatNumber(isReward ? amount : 0);
            }

            uiGridRewards.SetDrawn(true);
        }
    }

    sealed class PageTopPlayers(SceneObject root) : PageLeaderboardBase(root, isCartelLB: false)
    {
        protected override void Request(string lbName, ServerResponseDel done) => Profile.RequestPersonalLB(lbName, done);

        /// <summary>
        /// The function keeps hold of the board found at the time of the reply, so it does not look
        /// at LBPersonal again when another board has been fetched since.
        /// </summary>
        protected override Func<IEnumerable<PanelSlotData>>? Fetched(Content content) => Profile.LBPersonal is { } board
            ? () => PlayerPanelSlotData.BuildLeaderboard(board, content, LeaderboardEntryItemBase.SpacerAroundUs)
            : null;
    }

    sealed class PageTopCartels(SceneObject root) : PageLeaderboardBase(root, isCartelLB: true)
    {
        protected override void Request(string lbName, ServerResponseDel done) => Profile.RequestCartelLB(lbName, done);

        /// <summary>
        /// Holds its board in the same way, but is built without a spacer around the player's own
        /// place.
        /// </summary>
        protected override Func<IEnumerable<PanelSlotData>>? Fetched(Content content) =>
            Profile.LBCartel is { } board ? () => CartelPanelSlotData.InServerOrder(board, content) : null;
    }
}
