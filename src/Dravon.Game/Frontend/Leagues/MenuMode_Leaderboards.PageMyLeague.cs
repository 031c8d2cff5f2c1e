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
            levelUpAnimation = new(levelUpRoot, onComplete: () => PopulateForLeague(CurrentLeague, force: true));
        }

        static LeaderboardUIManager Leagues => LeaderboardUIManager.Instance;

        static int CurrentLeague => ProfileManager.Instance.PersonalLeague;

        public override void Populate()
        {
            var changed = NotifyIcon_Leaderboards.GetHasNewLeague();
            PopulateForLeague(changed ? NotifyIcon_Leaderboards.GetLastSeenLeague() : CurrentLeague, force: false);
            if (changed)
                levelUpAnimation.Play();
        }

        public override void Update()
        {
            viewLeague.Update();
            if (!levelUpAnimation.IsPlaying && NotifyIcon_Leaderboards.GetHasNewLeague())
                Populate();
        }

        public override void CleanUp()
        {
            viewLeague.CleanUp();
            levelUpAnimation.Hide();
        }

        void PopulateForLeague(int leagueIndex, bool force)
        {
            var hasLeague = leagueIndex > 0;
            if (hasLeague)
                viewLeague.Populate(leagueIndex, force);
            else
                viewNoLeague.Populate();

            viewLeague.SetActive(hasLeague);
            viewNoLeague.SetActive(!hasLeague);
        }

        /// <summary>"PROMOTED!" or "DEMOTED!" over the whole screen. The league counts as seen only at its end.</summary>
        sealed class LevelUpAnimation
        {
            readonly SceneObject goRoot;
            readonly TimelineController timelineController;
            readonly XUIButtonSet dismissButtons = new();
            readonly Action onComplete;

            public LevelUpAnimation(SceneObject root, Action onComplete)
            {
                (goRoot, this.onComplete) = (root, onComplete);
                dismissButtons.Bind(root, "Button: Dismiss", OnDismiss, XUIButton.StateType.Unknown);
                dismissButtons.Bind(root, "Button: Continue", OnDismiss);
                timelineController = root.Need<TimelineController>("TLC_RewardAnimation");
                timelineController.EventCallback = TimelineEventCallback;
                Hide();
            }

            public bool IsPlaying => goRoot.Active;

            public void Play()
            {
                var promoted = NotifyIcon_Leaderboards.GetLastSeenLeague() < CurrentLeague;
                var state = TextManager.Msg(promoted ? "PROMOTED!" : "DEMOTED!");
                MenuMode_Helpers.GetLeagueIconsFromIndex(CurrentLeague, out var badge, out _);
                goRoot.Need<UIImage>("Image:League").AtlasSprite = badge;
                goRoot.Need<UITextBlock>("Text:League").Text =
                    Leagues.GetLeagueName(CurrentLeague, TextManager.Msg(ActiveLeagueTitle));
                goRoot.Need<UITextBlock>("TextBlock:State").Text = state;
                goRoot.Need<UITextBlock>("TextBlock:StateShadow").Text = state;
                goRoot.Need("Light").Active = promoted;
                goRoot.Active = true;
                timelineController.PlayRange("In");
                dismissButtons.InstallEventHandlers();
            }

            public void Hide() => goRoot.Active = false;

            void OnDismiss(UIControl control)
            {
                dismissButtons.RemoveEventHandlers();
                timelineController.PlayRange("Out");
            }

            TimelineEventCallbackData.ReturnType TimelineEventCallback(TimelineEventCallbackData data)
            {
                if (data is { EventType: TimelineEvent.EventTypes.OnEnable, TimelineThread.Name: "Event:End" })
                {
                    Hide();
                    NotifyIcon_Leaderboards.Sync();
                    onComplete();
                }

                return TimelineEventCallbackData.ReturnType.Continue;
            }
        }
    }
}
