using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Does whatever a mouse and a keyboard can, at random, while the clock jumps and the server fails.</summary>
/// <remarks>He likes best what he has touched least, and so gets deep into the screens.</remarks>
sealed class Monkey(PlayedGame game, int seed)
{
    /// <summary>The second answer of a question. To close it may only lead to it again.</summary>
    public const string Decline = "Button: Action2";

    const int MostStepsHome = 120, ActionsRemembered = 20, BlowsApart = 6;

    static readonly string[] Words = ["Mabel", "", " ", "Ёж 海賊", "<#FF0000><Tag:0></>", new('w', 200), "0"];

    static readonly string[] Answers = ["Try again", "Restart", "OK"];

    /// <summary>In the order in which a player who wants to get out tries them.</summary>
    static readonly string[] WaysOut =
    [
        "Continue", "Surrender", "Close", "Cancel", "Button: Home", "Back", "OK", "Ok", "Claim", "Collect", "Done", "Resume",
        "Button: Action",
    ];

    readonly QOR.Rand.RandClass chance = new((ulong)seed); // his own, so that the game draws as without him
    readonly Dictionary<string, int> touches = [];
    readonly Queue<string> lastActions = new();
    readonly List<(int From, int To)> sabotaged = [];
    bool serverIsDown, seeksHome;

    public int Actions { get; private set; }

    public HashSet<string> Screens { get; } = [];

    /// <summary>Leaves the server, the clock and the language alone.</summary>
    public bool IsTame { get; init; }

    /// <summary>The log's problems, but for its reports of the harm that he has done on purpose.</summary>
    public IReadOnlyList<string> Faults => [.. game.Problems.Where((problem, index) =>
        problem.Contains("Exception") || problem.HasPrefix(Log.WrongNameMark)
        || !sabotaged.Exists(span => index >= span.From && index < span.To))];

    public string LastAction => lastActions.LastOrDefault() ?? "";

    public string Whereabouts =>
        (PlayedGame.MissionIsOpen ? Raid() : "") +
        $"In {GameFlowController.Instance.GameFlowStage}, " +
        $"{(MenuController.CachedInstance != null ? MenuController.GetMode() : "no menu")}, controls " +
        $"{(UIManager.Instance.ProcessControlEvents ? "on" : "off")}, restart {GameFlowController.ForceRestart}, " +
        $"covered {!TransitionManager.TransitionComplete()}. Touchable: {string.Join(", ", Touchable())}. " +
        $"{game.Transport.RequestsInQueue} commands wait, error {game.Transport.GetErrorType()}. {Window.QuestionText} Last heeded: {string.Join("; ", lastActions)}.";

    static bool IsHome => PlayedGame.FrontEndIsOpen && MenuController.GetMode() == MenuModes.MainMenu
        && !Window.Asking && Driver.Locate?.Invoke("Button: Map") != null;

    Driver Hand => game.Driver;

    /// <summary>A game in which all chances follow from the seed.</summary>
    public static PlayedGame Start(Action<PlayerProfile> prepare, int seed, out Monkey monkey)
    {
        var game = PlayedGame.Start(player =>
        {
            player.Seed((ulong)seed);
            prepare(player);
        }, tutorial: true);
        game.Greetings = true;
        Rng.Seed(seed);
        monkey = new Monkey(game, seed);
        return game;
    }

    public void Play(int actions)
    {
        seeksHome = false;
        for (var action = 0; action < actions; action++)
        {
            Actions++;
            Act(chance.RandomInt(IsTame ? 194 : 202));
            game.Transport.Enabled = IsTame || chance.RandomInt(3) == 0; // else answers come late
            Hand.Wait(chance.RandomInt(4) == 0 ? 0 : chance.RandomFloat());
        }

        game.Transport.Enabled = true;
    }

    /// <summary>Tries what a player would to get back to their island.</summary>
    public bool GoesHome()
    {
        seeksHome = true;
        for (var step = 0; step < MostStepsHome; step++)
        {
            if (IsHome)
                return true;

            var touchable = Touchable();
            var wayOut = WaysOut.Select(word => touchable.Find(name => name.Contains(word))).OfType<string>().ToList();
            if (Window.Asking)
                Answer();
            else if (step % 2 == 1 && touchable.Contains(Decline))
                Touch(Decline);
            else if (step % 3 == 0)
                Do(step % 6 == 0 ? "back" : "back\nwait 1\nback"); // the first may only let go of what a tap has selected
            else if (step % 3 == 1 && wayOut.Count > 0)
                TakeWayOut(wayOut[step / 6 % wayOut.Count]); // a question is open at every other of these steps
            else if (step % 6 == 2)
                Do("drag 0.8 0.5 to 0.1 0.5 in 0.15");
            else
                Do("tap 0.5 0.4");
            Hand.Wait(1);
        }

        return IsHome;
    }

    void TakeWayOut(string name)
    {
        Touch(name);
        if (!PlayedGame.MissionIsOpen)
            return;

        // Who gives up is asked first, and a second touch counts only once the question could be read.
        Hand.Wait(0.6f);
        Touch(name);
    }

    static List<string> Touchable() => [.. Driver.Touchable?.Invoke().Where(name => !name.HasPrefix("Button: Quit")) ?? []];

    static string Raid() =>
        $"Raiding {MissionManager.ActiveMissionInstance?.MissionData?.Name}, {DravonGameController.Instance.GetMode()} before " +
        $"{DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true)}, camera {CameraManager.GetMode()}, squad of " +
        $"{SquadController.Instance.GetWholeSquad().Count(member => !member.IsDead())}, {MissionManager.GetLevelTimeAsString()} left" +
        $"{(AIBrain.MechDefeated ? ", mech defeated" : "")}. ";

    void Act(int ticket)
    {
        if (Window.Asking)
        {
            Answer();
            return;
        }

        if (!IsTame && chance.RandomInt(BlowsApart) == 0)
            StrikeBuilding();

        switch (ticket)
        {
            case < 150: TouchSomething(); break;
            case < 162: Do($"tap {Place()}"); break;
            case < 174: Do($"drag {Place()} to {Place()} in {chance.RandomInt(1, 6) / 10f}"); break;
            case < 184: Do("back"); break;
            case < 187: Do($"wheel {chance.RandomInt(-8, 9)}"); break;
            case < 189: Do($"press right {Place()}\nmove to {Place()}\nrelease"); break;
            case < 191: Do($"press {Place()}\nwait 1\nrelease"); break;
            case < 194: Do($"type \"{Words[chance.RandomInt(Words.Length)]}\""); break;
            case < 196: Do($"minimise\nskip {chance.RandomInt(1, 600)}m\nrestore"); break;
            case < 197: Do($"skip {chance.RandomInt(1, 50)}h"); break;
            case < 198: Sabotage("the server is gone", () => Toggle(down: true)); break;
            case < 199: Sabotage("the session is spoilt", SpoilSession); break;
            case < 201: Reopen(TimeSpan.FromMinutes(Math.Pow(chance.RandomInt(1, 38), 3))); break;
            default: Sabotage("the goods are gone", TakeGoods, () => game.Profile.RequestProfile()); break;
        }
    }

    /// <summary>He hardly ever hits, and much comes only after a win.</summary>
    void StrikeBuilding()
    {
        if (!PlayedGame.MissionIsOpen || DravonGameController.Instance.Alive is not { } combat
            || combat.GetMode() != DravonGameController.GameMode.SectionPlay
            || combat.GetActiveBuilding(nullIfDestroyed: true).Alive is not { } building || building.IsBuildingDead())
            return;

        Note("a great blow");
        building.DoApplyDamage(new HitInfo { Damage = building.GetCurrentHealth() }, false, spawnHitFX: false);
    }

    string Place() => $"{chance.RandomInt(2, 99) / 100f} {chance.RandomInt(2, 99) / 100f}";

    void TouchSomething()
    {
        var touchable = Touchable();
        Screens.UnionWith(touchable.Where(name => name.HasPrefix("UIRoot")));
        touchable.RemoveAll(name => name.HasPrefix("UIRoot") || (IsTame && name.Contains("Language")));
        if (touchable.MinBy(name => (touches.GetValueOrDefault(name) + 0.5) * chance.RandomFloat()) is not { } chosen)
        {
            Do($"tap {Place()}");
            return;
        }

        touches[chosen] = touches.GetValueOrDefault(chosen) + 1;
        Touch(chosen, twice: chance.RandomInt(8) == 0);
    }

    /// <summary>Without waiting for it to stand still, as no impatient player would.</summary>
    void Touch(string name, bool twice = false)
    {
        if (Driver.Locate?.Invoke(name) is not { Center: var at })
            return;

        Note(twice ? $"{name} twice" : name);
        for (var tap = 0; tap < (twice ? 2 : 1); tap++)
            Hand.TapAt(at);
    }

    void Answer()
    {
        var offered = Array.FindAll(Answers, caption => Window.LocateAnswer(caption) != null);
        if (offered.Length == 0)
        {
            Do("back");
            return;
        }

        var answer = offered[chance.RandomInt(offered.Length)];
        Note(answer);
        Hand.TapAt(Window.LocateAnswer(answer)!.Value.Center); // somebody else may answer first
    }

    /// <summary>Lets some touches meet the harm, then mends it and waits until the game has got over it.</summary>
    void Sabotage(string what, Action harm, Action? mend = null)
    {
        if (GameFlowController.Instance.GameFlowStage is "" or "Boot")
            return; // only the boot itself speaks to the server

        game.Transport.Enabled = true;
        var from = game.Problems.Count;
        Note(what);
        harm();
        for (var touch = 0; touch < 8 && !Window.Asking; touch++)
        {
            TouchSomething();
            Hand.Wait(0.5f);
        }

        Toggle(down: false);
        mend?.Invoke();
        game.Profile.RequestPvPHeartBeat();
        for (var second = 0; second < 90 && (game.Transport.RequestsInQueue > 0 || Window.Asking || second < 5); second++)
        {
            if (Window.Asking)
                Answer();
            Hand.Wait(1);
        }

        sabotaged.Add((from, game.Problems.Count));
    }

    /// <summary>Quits wherever he is, and comes back after some minutes or weeks.</summary>
    void Reopen(TimeSpan away)
    {
        Note($"the game is closed for {away}");
        game.Restart(away, wait: false);
    }

    void Toggle(bool down)
    {
        if (down == serverIsDown)
            return;

        serverIsDown = down;
        if (down)
            game.StopServer();
        else
            game.StartServer();
    }

    /// <summary>Between two commands: the reply to one under way would not fit the session.</summary>
    void SpoilSession()
    {
        game.Loop.StepUntil(() => game.Transport.RequestsInQueue == 0 || Window.Asking);
        game.Transport.SetMsgNonce(-1);
    }

    /// <summary>Behind the client's back, so that it asks for what the server must refuse.</summary>
    void TakeGoods() => game.Server.Edit(game.Profile.GetUID(), player =>
    {
        foreach (var goods in (string[])[Commodities.Gold, Commodities.Oil, Commodities.Gem])
            player.Lose(goods, player.Context.Commodity(goods) * 9 / 10);
    });

    void Do(string script)
    {
        Note(script.Replace('\n', ' '));
        game.Run(script);
    }

    void Note(string action)
    {
        if (seeksHome || (!Window.Asking && Touchable().TrueForAll(name => name.HasPrefix("UIRoot"))))
            return;

        lastActions.Enqueue(action);
        if (lastActions.Count > ActionsRemembered)
            lastActions.Dequeue();
    }
}
