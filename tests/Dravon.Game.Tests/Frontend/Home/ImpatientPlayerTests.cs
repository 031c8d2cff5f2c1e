/*
 * Presses random things on the home screen while random events befall it, and checks after each
 * batch that there is a way back to a screen that answers. A seed picks the player and the moves,
 * and even seeds may also lose their server. Whatever_is_pressed plays the rounds: it draws moves
 * and events from two tables, notes their names in story and ends each round with FindTheWayHome.
 * The fields game, story and serverRuns carry the state between these methods, and serverRuns has
 * to change together with the server, which is why only SetServer starts or stops it.
 */
namespace Dravon.Game.Tests;

/// <summary>Someone who never waits for anything, on a home screen to which things keep happening.</summary>
/// <remarks>MONKEY=50 in the environment plays that many more seeds, each for longer.</remarks>
public sealed class ImpatientPlayerTests : IDisposable
{
    const int MovesBetweenChecks = 40;

    /// <summary>How the lines begin in which the transport tells of a server that is gone.</summary>
    static readonly string[] Complaints = ["iTestConnectivity", "Network error", "Error : ", "Retry", "Restart", "(the last line came"];

    /// <summary>
    /// Without a readable number in MONKEY this is 0, and just the seeds 1 and 2 are played.
    /// </summary>
    static readonly int MoreSeeds = int.TryParse(Environment.GetEnvironmentVariable("MONKEY"), out var n) ? n : 0;

    /// <summary>
    /// The names of the moves since the last check, for the message of a failure.
    /// </summary>
    readonly List<string> story = [];
    PlayedGame game = null!;
    bool serverRuns = true;

    /// <summary>
    /// MONKEY=50 gives the seeds 1 to 52, of which the even ones have a server that fails.
    /// </summary>
    public static TheoryData<int, bool> Runs =>
        [.. Enumerable.Range(1, 2 + MoreSeeds).Select(seed => (seed, seed % 2 == 0))];

    Driver Hand => game.Driver;

    /// <summary>
    /// Home means more than the right mode: no question, dialog or fader may be in the way, and the
    /// menu must take input.
    /// </summary>
    static bool IsHome =>
        PlayedGame.FrontEndIsOpen && MenuController.IsFreeForInput && !Window.Asking && !UIRoot.IsModalActive()
        && !MenuController.Instance.UIHelper.FaderActive && MenuController.GetMode() == MenuModes.MainMenu;

    /// <summary>
    /// The game is still null here if opening it failed, whatever its declaration says.
    /// </summary>
    public void Dispose() => game?.Dispose();

    [Theory]
    [MemberData(nameof(Runs))]
    public void Whatever_is_pressed_and_whenever_there_is_a_way_home(int seed, bool serverFails)
    {
        // Seeds 1, 4, 7 and so on play the grown island, the others that of a new player.
        game = HomeScreen.Open(seed % 3 == 1 ? HomeScreen.Grow : null);
        // Seeded once the game is open, so that draws made while opening cannot shift the moves.
        Rng.Seed(seed);
        for (var round = 0; round < (MoreSeeds > 0 ? 10 : 3); round++)
        {
            story.Clear();
            for (var move = 0; move < MovesBetweenChecks; move++)
            {
                // About one in five is an event, the rest are moves of the player.
                var (name, act) = Pick(Rng.Range(0, 5) == 0 ? Happenings(serverFails) : Moves());
                story.Add(name);
                act();
                // Two times in three no extra steps are asked for, so that moves fall into
                // whatever the last one has begun.
                game.Loop.Step(Rng.Range(0, 3) == 0 ? Rng.Range(0, 30) : 0);
            }

            FindTheWayHome();
        }

        // The transport's complaints are forgiven only in runs whose server may fail; anywhere
        // else they count as problems.
        var problems = game.Problems.Where(line => !serverFails || !Complaints.Any(line.StartsWith)).Distinct();
        Assert.True(!problems.Any(), string.Join('\n', problems));
    }

    (string, Action)[] Moves() =>
    [
        ("tap", () => Hand.Tap(Rng.Value, Rng.Value)),
        ("tap the strip", () => Hand.Tap(Rng.Value, 0.04f)),
        ("tap a control", TapAnyControl),
        ("tap a control", TapAnyControl),
        ("drag", () => Hand.Drag(Anywhere(), Anywhere(), Rng.Value * 0.3f)),
        ("wheel", () => Hand.Wheel(Rng.Range(-6, 7), Rng.Value, Rng.Value)),
        ("twist", () => Hand.Twist(Rng.Range(-200, 200), 0.1f)),
        ("finger down", () => Input.SimulateFinger(Rng.Range(0, 2), InPixels(Anywhere()), down: true)),
        ("fingers up", LiftFingers),
        ("back", Hand.Back),
        ("back", Hand.Back),
    ];

    (string, Action)[] Happenings(bool serverFails) =>
    [
        ("focus lost", Input.SimulateFocusLoss),
        ("minimised", Minimise),
        ("left alone", () => game.Pass(TimeSpan.FromSeconds(Rng.Range(0, 40)))),
        ("home again", () => OnAScreen(() => MenuController.TransitionToMode(MenuModes.MainMenu))),
        ("message", () => OnAScreen(() => ModalGenericDialog.FetchDialog()!.InvokeDialog($"{story.Count}", "", "OK"))),
        ("experience", () => OnAScreen(GainExperience)),
        ("new island", () => OnAScreen(RebuildIsland)),
        ("watchful", () => MetaConstsManager.MetaConsts.ProcessConnectivity = true),
        ("restart", () => OnAScreen(Rng.Range(0, 3) == 0 ? ServerErrorHandler.ForceRestart : Hand.Back)),
        ("server", () => SetServer(!serverFails || !serverRuns)),
        ("server", () => SetServer(!serverFails || !serverRuns)),
    ];

    static void OnAScreen(Action act)
    {
        if (MenuController.IsOnAScreen)
            act();
    }

    static void RebuildIsland()
    {
        if (MenuController.IsFreeForInput)
            MenuController.Instance.RawLogicMode<MenuMode_MainMenu>()!.BeginCreateIsland();
    }

    static Vector2 InPixels(Vector2 shares) => shares * new Vector2(Window.Width, Window.Height);

    /// <summary>
    /// A finger put down by one move stays down through the next ones until this is drawn or the
    /// way home is sought.
    /// </summary>
    static void LiftFingers()
    {
        Input.SimulateFinger(0, Input.Mouse, down: false);
        Input.SimulateFinger(1, Input.Mouse, down: false);
    }

    static T Pick<T>(T[] choices) => choices[Rng.Range(0, choices.Length)];

    static Vector2 Anywhere() => new(Rng.Value, Rng.Value);

    /// <summary>Unlike the driver's own tap, it does not wait for the control to stand still.</summary>
    void TapAnyControl()
    {
        string[] names =
            Window.Asking ? ["Try again", "Restart", "Reload"] : [.. Driver.Touchable?.Invoke() ?? []];
        // Ends when there is nothing to touch, and also when the draw falls on the quit button,
        // which would end the game under test.
        if (names.Length == 0 || Pick(names) is not (var name and not "Button: Quit"))
            return;

        story.Add(name);
        // The control may be gone by now; then nothing is tapped, though its name is already in
        // the story.
        if ((Window.Asking ? Window.LocateAnswer(name) : Driver.Locate!(name)) is { Center: var pixel })
            Hand.TapAt(pixel);
    }

    void Minimise()
    {
        game.Loop.Pause(true);
        game.Loop.Pause(false);
    }

    void GainExperience()
    {
        // A stopped server cannot be edited, but the profile is requested all the same, which
        // makes a command that fails.
        if (serverRuns)
            game.Server.Edit(game.Profile.GetUID(), player => player.Holds("commodityXP", Rng.Range(0, 2000)));
        game.Profile.RequestProfile(_ => { });
    }

    void SetServer(bool runs)
    {
        // Starts only a server that is stopped, so a request to run is harmless when it already
        // does. In runs without failures Happenings asks for nothing else.
        if (runs && !serverRuns)
            game.StartServer();
        else if (!runs)
            game.StopServer();
        serverRuns = runs;
    }

    void FindTheWayHome()
    {
        LiftFingers();
        SetServer(true);
        game.Pass(TimeSpan.FromMinutes(1)); // a command that was lost is given up only after its time-out
        // Home must be seen three times in a row, as a single look could fall between two dialogs;
        // any other state sets calm back to 0. Sixty looks of 0.7 seconds allow about 42 seconds.
        for (var (tries, calm) = (0, 0); calm < 3; tries++)
        {
            Hand.Wait(0.7f);
            calm = IsHome ? calm + 1 : 0;
            Assert.True(tries < 60, $"No way home from {MenuController.GetMode()} after: {string.Join(", ", story)}");
            // Back is pressed only if something stands in the way, because on the free home screen
            // it would open the quit dialog.
            if (Window.Asking || UIRoot.IsModalActive() || UIContextPanel.IsShowing() || ModalLeftStripDialog.IsChatWindowActive()
                || (MenuController.IsFreeForInput && MenuController.GetMode() != MenuModes.MainMenu))
                Hand.Back();
        }

        // It must not only look like home: the island moves, the counters and the back key answer.
        game.Run("""
            tap "Button: Home"
            wait 2
            """); // from where no sign lies under the fingers
        var yaw = HomeScreen.Eye.EulerAngles.Y;
        // The first back closes the tip, the second opens the quit dialog, and "Button: No" leaves
        // it again.
        game.Run("""
            twist 30
            tap "Grid:XP"
            wait for "UIRoot:ToolTip"
            back
            wait 0.3
            back
            tap "Button: No"
            wait 0.7
            """);
        // The island must have turned by more than 5 degrees, so a slight drift does not pass for
        // an answer to the twist.
        Assert.NotEqual(yaw, HomeScreen.Eye.EulerAngles.Y, 5f);
        Assert.True(IsHome);
    }
}
