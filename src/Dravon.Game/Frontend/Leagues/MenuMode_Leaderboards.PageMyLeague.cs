/*
 * Chooses between the two views of the player's league and stages a change of league. While a
 * change is unseen, Populate shows the last seen league, and Update starts the full-screen
 * animation once the menu is free for input. Dismissing the animation calls back into the page,
 * which syncs the seen league and refills the view with the current one. What has been seen is
 * kept by NotifyIcon_Leaderboards, which the page and the animation both read.
 */
namespace Dravon;

public sealed partial class MenuMode_Leaderboards
{
    /// <summary>The player's league, or the way into the first. A change of league is played out before it shows.</summary>
    sealed partial class PageMyLeague : PageBase
    {
        const string ActiveLeagueTitle = "LEADERBOARDS_MyLeague_ActiveLeagueTitle";

        readonly ViewLeague viewLeague;
        readonly ViewNoLeague viewNoLeague;
        readonly LevelUpAnimation levelUpAnimation;

        public PageMyLeague(SceneObject root, SceneObject levelUpRoot)
            : base(root)
        {
            viewLeague = new(root.Need("Grid: League"));
            viewNoLeague = new(root.Need("Grid: No League"), Buttons);
            levelUpAnimation = new(levelUpRoot, onDismiss: () =>
            {
                // The change has to count as seen before the overlay is hidden, or Update would
                // find it again and replay the animation.
                NotifyIcon_Leaderboards.Sync();
                // Force is needed because the league view is usually still filled with the old
                // league and would ignore a plain call.
                PopulateForLeague(CurrentLeague, force: true);
            });
        }

        static LeaderboardUIManager Leagues => LeaderboardUIManager.Instance;

        static int CurrentLeague => ProfileManager.Instance.PersonalLeague;

        public override void Populate()
        {
            var changed = NotifyIcon_Leaderboards.GetHasNewLeague();
            PopulateForLeague(changed ? NotifyIcon_Leaderboards.GetLastSeenLeague() : CurrentLeague, force: false);
        }

        public override void Update()
        {
            viewLeague.Update();
            // IsPlaying stays true until the fade-out has hidden the overlay, so nothing restarts
            // during the fade.
            if (!levelUpAnimation.IsPlaying && MenuController.IsFreeForInput && NotifyIcon_Leaderboards.GetHasNewLeague())
                levelUpAnimation.Play();
        }

        public override void CleanUp()
        {
            viewLeague.CleanUp();
            // Hide does not run onDismiss, so an animation cut short by leaving the screen does
            // not mark the change as seen.
            levelUpAnimation.Hide();
        }

        void PopulateForLeague(int leagueIndex, bool force)
        {
            // Index 0 means no league; real leagues start at 1.
            var hasLeague = leagueIndex > 0;
            if (hasLeague)
                viewLeague.Populate(leagueIndex, force);
            else
                viewNoLeague.Populate();

            viewLeague.SetActive(hasLeague);
            viewNoLeague.SetActive(!hasLeague);
        }

        /// <summary>"PROMOTED!" or "DEMOTED!" over the whole screen. The league counts as seen once that is dismissed.</summary>
        sealed class LevelUpAnimation
        {
            const float FadeSeconds = 0.2f;

            readonly SceneObject goRoot;
            readonly UIFader fader;
            readonly TimelineController timelineController;
            readonly XUIButtonSet dismissButtons = new();
            readonly Action onDismiss;

            public LevelUpAnimation(SceneObject root, Action onDismiss)
            {
                (goRoot, this.onDismiss, fader) = (root, onDismiss, root.GetOrAdd<UIFader>());
                dismissButtons.Bind(root, "Button: Dismiss", _ => Dismiss(), XUIButton.StateType.Unknown);
                dismissButtons.Bind(root, "Button: Continue", _ => Dismiss());
                timelineController = root.Need<TimelineController>("TLC_RewardAnimation");
                Hide();
            }

            public bool IsPlaying => goRoot.Active;

            public void Play()
            {
                // Going from last seen league 3 to 4 is a promotion, and from 4 to 3 a demotion.
                // The comparison works only before onDismiss syncs the two values.
                var promoted = NotifyIcon_Leaderboards.GetLastSeenLeague() < CurrentLeague;
                var state = TextManager.Msg(promoted ? "PROMOTED!" : "DEMOTED!");
                MenuMode_Helpers.GetLeagueIconsFromIndex(CurrentLeague, out var major, out var minor);
                goRoot.Need<UIImage>("Image:League").AtlasSprite = major;
                goRoot.Need<UIImage>("Image:LeagueStep").AtlasSprite = minor;
                goRoot.Need<UITextBlock>("Text:League").Text =
                    Leagues.GetLeagueName(CurrentLeague, TextManager.Msg(ActiveLeagueTitle));
                goRoot.Need<UITextBlock>("TextBlock:State").Text = state;
                goRoot.Need<UITextBlock>("TextBlock:StateShadow").Text = state;
                goRoot.Need("Light").Active = promoted;
                goRoot.Need<EffectSound>("Landing").Event = promoted ? "Hud/Promote_Complete" : "Hud/InsufficientFunds";
                // IsPlaying reads this flag, so from here on Update does not start a second run.
                goRoot.Active = true;
                timelineController.PlayRange("In", forceUpdate: true);
                fader.Fade(show: true, FadeSeconds);
                dismissButtons.InstallEventHandlers();
                MenuController.Instance.PushBackButtonDelegate(Dismiss);
            }

            public void Hide()
            {
                goRoot.Active = false;
                // Also runs from the constructor and after Dismiss has already popped, so the
                // delegate may not be on the stack. The cached instance is checked because the
                // menu controller may be gone by then.
                MenuController.CachedInstance.Alive?.PopBackButtonDelegate(Dismiss);
            }

            void Dismiss()
            {
                // Handlers and back delegate go first, so that a second press during the fade
                // cannot dismiss twice. The page is then refilled under the overlay before it
                // fades, and Hide runs only when the fade ends.
                dismissButtons.RemoveEventHandlers();
                MenuController.Instance.PopBackButtonDelegate(Dismiss);
                onDismiss();
                timelineController.PlayRange("Out");
                fader.Fade(show: false, FadeSeconds, Hide, QOR.EasingFunctions.EaseType.CubicEaseIn);
            }
        }
    }
}
