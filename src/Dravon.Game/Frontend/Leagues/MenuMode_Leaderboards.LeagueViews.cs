/*
 * Fills the two alternative faces of the player's league page, one for a player in a league and
 * one for a player still below the first. Both draw the same ribbons of major leagues and an
 * advertised win bonus; the league face adds panels for its league and the next, a season
 * countdown and a list of entries from the server. ViewLeague fills itself once and then ignores
 * unforced calls until CleanUp, while its Update refills it when the month turns. The fetched
 * board outlives CleanUp, so reopening the page can show rows without another request.
 */
using static Dravon.MenuMode_Helpers;

namespace Dravon;

// The two faces of the league's page.
public sealed partial class MenuMode_Leaderboards
{
    sealed partial class PageMyLeague
    {
        /// <summary>Both views show where each major league begins, and what a high one pays.</summary>
        abstract class ViewBase(SceneObject goRoot)
        {
            /// <summary>
            /// PopulateBonusSection looks up a ribbon for each number from 1 to Majors, so changing
            /// that count needs matching ribbons in the scene.
            /// </summary>
            const int AdvertisedMajor = 6, Majors = 8;

            readonly SceneObject bonusSection = goRoot.Need("Grid: Bonus");

            public void SetActive(bool active) => goRoot.Active = active;

            /// <returns>The trophies that the major league takes.</returns>
            protected static int EntryOf(int major) => Leagues.GetLeagueInfo(major, minor: 0)?.Min ?? 0;

            /// <summary>What a won raid adds; a good that is not paid is left out.</summary>
            protected static void PopulateWinBonus(SceneObject root, LeagueInfo? league)
            {
                ReadOnlySpan<(string, int?)> bonus =
                    [("Gold", league?.WinGold), ("Elixir", league?.WinElixer), ("Oil", league?.WinOil)];
                foreach (var (good, amount) in bonus)
                {
                    // A missing league or an unset good gives a null amount, and null > 0 is
                    // false, so null and zero alike hide the grid and blank its text.
                    root.Need<UIElement>($"Grid: {good}").SetShown(amount > 0);
                    root.Need<UITextBlock>($"TextBlock: {good}").Text = amount > 0 ? FormatNumber(amount.Value) : "";
                }
            }

            protected void PopulateBonusSection()
            {
                bonusSection.Need<UITextBlock>("TextBlock: Bonus").Text = TextManager.Msg(
                    "LEADERBOARDS_MyLeague_NoLeague_2",
                    ("<VALUE>", TextManager.Msg($"LEADERBOARDS_LeagueName_{AdvertisedMajor}")));
                PopulateWinBonus(bonusSection, Leagues.GetLeagueInfo(AdvertisedMajor, minor: 0));
                for (var major = 1; major <= Majors; major++)
                {
                    // A major without league info counts as zero trophies here, because EntryOf
                    // falls back to 0.
                    bonusSection.Need($"Ribbon: {major}").Need<UITextBlock>("TextBlock: Trophies").Text =
                        $"{FormatNumber(EntryOf(major))}+";
                }
            }
        }

        /// <summary>A league with its bonus, the captains in it, and the next league.</summary>
        sealed class ViewLeague : ViewBase
        {
            readonly UIElement uiElementHeader, uiElementFooter;
            readonly LeaderboardList entries;
            readonly SeasonClock season;
            /// <summary>
            /// The last board received. It is null before the first reply and again once a new
            /// season begins, and CleanUp leaves it in place.
            /// </summary>
            MetaPersonalLB? personalLB;
            /// <summary>
            /// The league index that personalLB was fetched for; it means something only while
            /// personalLB is not null.
            /// </summary>
            int fetchedLeague;
            /// <summary>
            /// True from Populate until CleanUp. Update and a late server reply both check it
            /// before touching the view.
            /// </summary>
            bool isPopulated;

            public ViewLeague(SceneObject root)
                : base(root)
            {
                uiElementHeader = root.Need<UIElement>("Grid: Header");
                uiElementFooter = root.Need<UIElement>("Grid: Footer");
                entries = new(root.Need("Grid: Entries"));
                season = new(uiElementHeader.Host.Need<UITextBlock>("TextBlock: Time"), "LEADERBOARDS_SeasonEndsIn");
            }

            public void Populate(int leagueIndex, bool force)
            {
                // While the view is filled, an unforced call is ignored even if it names another
                // league. A dismissed promotion or demotion and a new season therefore pass force.
                if (isPopulated && !force)
                    return;

                isPopulated = true;
                // Must be asked before season.Start, which stores the current month and so turns
                // the answer to false. Last season's board is dropped here so that PopulateEntries
                // fetches a new one.
                if (season.NewSeasonBegan)
                    personalLB = null;

                season.Start();
                PopulateBonusSection();
                // Above the highest league there is no info for leagueIndex + 1, and PopulatePanel
                // then hides the footer.
                PopulatePanel(uiElementFooter, leagueIndex + 1, "LEADERBOARDS_MyLeague_NextLeagueTitle");
                if (PopulatePanel(uiElementHeader, leagueIndex, ActiveLeagueTitle) is { } league)
                {
                    var rays = uiElementHeader.Host.Need<UIImage>("Image: Rays");
                    Leagues.GetLeagueColours(leagueIndex, out var tint, out var vertex);
                    rays.TintColour = tint;
                    uiElementHeader.Host.Need<UIBorder>("Border: Stage").VertexColour = vertex;
                    // A negative Max marks a league with no upper bound. Min 5000 with Max -1
                    // shows only 5000 and a plus sign, while Min 100 with Max 199 shows both ends.
                    uiElementHeader.Host.Need<UITextBlock>("TextBlock: Range").Text = league.Max < 0
                        ? $"{FormatNumber(league.Min)} +"
                        : $"{FormatNumber(league.Min)} - {FormatNumber(league.Max)}";
                }

                entries.ScrollToStart();
                // While a change of league is still to be announced, the page passes the last seen
                // league, which differs from the current one. The rows then wait for the forced
                // call that follows the dismissal.
                if (leagueIndex == CurrentLeague)
                    PopulateEntries(leagueIndex);
            }

            public void Update()
            {
                if (!isPopulated)
                    return;

                season.PopulateSeasonEndTime();
                entries.Update();
                // Populate restarts the clock with the new month, so this refill happens once per
                // turn of the month and not on each later Update.
                if (season.NewSeasonBegan)
                    Populate(CurrentLeague, force: true);
            }

            public void CleanUp()
            {
                // Cleared so that a reply arriving after the page has closed stores its board but
                // adds no rows.
                isPopulated = false;
                entries.RemovePanels();
            }

            /// <returns>Null, and the panel is gone, if there is no such league.</returns>
            static LeagueInfo? PopulatePanel(UIElement panel, int leagueIndex, string titleKey)
            {
                var league = Leagues.GetLeagueInfo(leagueIndex);
                panel.SetShown(league != null);
                if (league == null)
                    return null;

                GetLeagueIconsFromIndex(leagueIndex, out var major, out var minor);
                panel.Host.Need<UIImage>("Image: Badge Major").AtlasSprite = major;
                panel.Host.Need<UIImage>("Image: Badge Minor").AtlasSprite = minor;
                panel.Host.Need<UITextBlock>("TextBlock: Title").Text =
                    Leagues.GetLeagueName(leagueIndex, TextManager.Msg(titleKey));
                PopulateWinBonus(panel.Host, league);
                return league;
            }

            /// <summary>Nothing waits for this fetch: the page is of use without its rows.</summary>
            void PopulateEntries(int leagueIndex)
            {
                const string Board = "League";
                // The held board is reused only if it belongs to this league and Leagues does not
                // call for a new fetch; otherwise a request goes out.
                if (personalLB != null && fetchedLeague == leagueIndex
                    && !Leagues.GetDoLeaderboardFetch(Board, isCartelLB: false))
                {
                    ShowEntries();
                    return;
                }

                ProfileManager.Instance.RequestPersonalLeague(OrShowError(() =>
                {
                    (personalLB, fetchedLeague) = (ProfileManager.Instance.LBPersonal, leagueIndex);
                    // Noted when the reply is handled and not when the request is sent, so a
                    // request still under way does not count as a fetch.
                    Leagues.RecordLeaderboardFetch(Board, isCartelLB: false);
                    if (isPopulated)
                        ShowEntries();
                }));
            }

            void ShowEntries() => entries.Show(PlayerPanelSlotData.BuildLeaderboard(
                personalLB, LeaderboardEntryItemBase.Content.Trophies, LeaderboardEntryItemBase.SpacerAroundUs));
        }

        /// <summary>How far the first league is, and the button that leads to a raid.</summary>
        sealed class ViewNoLeague : ViewBase
        {
            readonly UITextBlock uiTextBlockTrophiesToGo;

            public ViewNoLeague(SceneObject root, XUIButtonSet buttons)
                : base(root)
            {
                uiTextBlockTrophiesToGo = root.Need<UITextBlock>("TextBlock: TrophiesToGo");
                // These go into the page's own button set, whose handlers the screen installs in
                // Begin and removes in End.
                buttons.Bind(root, "Button: Raid", OnClickRaid);
                buttons.Bind(root, "Button: Trophy Info", OnClickTrophyInfo);
            }

            public void Populate()
            {
                var trophies = ProfileManager.Instance.Trophies;
                // If the first league starts at 400 trophies, a player with 150 has 250 to go.
                // Zero or less is possible because the page can show this view for a last seen
                // league of 0 after the player has already earned a league.
                var toGo = EntryOf(major: 1) - trophies;
                PopulateBonusSection();
                uiTextBlockTrophiesToGo.Text = toGo <= 0
                    ? FormatNumber(trophies) // behind the news of the first league
                    : TextManager.Msg(
                        "LEADERBOARDS_MyLeague_NoLeague_TrophiesValue",
                        ("<VALUE>", FormatNumber(trophies)), ("<TOGO>", FormatNumber(toGo)));
            }

            static void OnClickRaid(UIControl control) =>
                MenuMode_Archipelago.Open(new Destination.Rivals()); // where the price stands

            static void OnClickTrophyInfo(UIControl control) => ModalToolTipDialog.ShowTip(
                control,
                TextManager.Msg(
                    "LEADERBOARDS_MyLeague_NoLeague_TrophiesInfo", ("<VALUE>", FormatNumber(EntryOf(major: 1)))));
        }
    }
}
