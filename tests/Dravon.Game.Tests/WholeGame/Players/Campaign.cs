using Dravon.Server;
using Xunit.Sdk;

namespace Dravon.Game.Tests;

/// <summary>A new player's first days, in a few sittings each. She reads the profile to decide, and acts by touch.</summary>
/// <remarks>
/// Whatever the game puts before her comes first: guides, the hand, reveals, level-ups. In between she runs errands,
/// each of which begins and ends on her island.
/// </remarks>
sealed partial class Campaign
{
    const int MostMovesHome = 250, MostTries = 3;

    /// <summary>So long she comes every evening, and later on three days a week.</summary>
    const int DaysOfZeal = 21;

    const float Glance = 0.25f, PatienceSeconds = 60;

    /// <summary>She waits so long for a hand that is about to point.</summary>
    const float HandSeconds = 8;

    static readonly Sitting[] FirstDay = [new(0, 50), new(3, 25), new(7, 30), new(11, 20)];
    static readonly Sitting[] LaterDays = [new(0, 12), new(5, 12), new(11, 12)];

    readonly PlayedGame game;
    readonly Novice novice;
    readonly DateTime begin = Clock.UtcNow;

    /// <summary>The errands that have failed in this sitting, and how often.</summary>
    readonly Dictionary<string, int> failures = [];

    /// <summary>Whether each raid on her island was lost for her, by the time of it.</summary>
    readonly Dictionary<DateTime, bool> visitors = [];

    Campaign(PlayedGame game)
    {
        this.game = game;
        novice = new Novice(game) { Fight = Fight };
    }

    /// <summary>Raised with each line of her diary.</summary>
    public event Action<string>? Noted;

    /// <summary>From the second day on she comes only for so long, in the evening; 0 for several times a day.</summary>
    public int EveningMinutes { get; set; }

    /// <summary>In her raids: fewer are quicker, and as on a slow machine.</summary>
    public int StepsASecond { get; set; } = Clock.Rate;

    /// <summary>What she could not do however she tried, and where she could not get home from.</summary>
    public List<string> DeadEnds { get; } = [];

    /// <summary>How much elixir each kind of errand has taken.</summary>
    public Dictionary<string, int> ElixirSpent { get; } = [];

    public int Quests => Player.FindCard(QuestItem.Logbook)?.Collection?.Length ?? 0;

    public string Standing =>
        $"Town Hut {Player.GetHQLevel()}, captain {Player.GetHeroXPLevel()}, squad {string.Join('/', Crew.Select(LevelOf))}, " +
        $"{RaidsWon} of {Raids} raids won, stops {new IslandCards(assetLOD: 1).HoldPercent()}% of raids, " +
        $"stopped {visitors.Values.Count(lost => !lost)} of {visitors.Count}, " +
        $"at quest {Quest?.UID}, {Player.NumBuilders()} builders, " +
        string.Join(", ", ((string[])[Commodities.Gold, Commodities.Oil, Commodities.Elixir, Commodities.Gem])
            .Select(goods => $"{Player.Commodity(goods)}{OfRoom(goods)} {goods["commodity".Length..]}"));

    static QuestItem? Quest => QuestManager.Instance.FindCurrentQuest();

    static MenuModes Screen => MenuController.CachedInstance != null ? MenuController.GetMode() : MenuModes.NoMode;

    static bool ScreenIsFree => PlayedGame.FrontEndIsOpen && MenuController.IsFreeForInput && !Window.Asking
        && MenuController.Instance.RawLogicMode(Screen) is { TransitionInActive: false };

    RuleContext Player => game.Player;

    Driver Hand => game.Driver;

    bool IsHome => Screen == MenuModes.MainMenu && ScreenIsFree && !UIRoot.IsModalActive()
        && UIGame.Instance.Mode == UIGame.InputMode.Inactive && !UIContextPanel.IsShowing()
        && !UIBuildConfirmation.IsShowing()
        && !ModalLeftStripDialog.IsChatWindowActive() && !TutorialDialog.IsActiveCheap() && !UITutorialArrow.IsActive()
        && Hand.Sees("Button: Map");

    /// <summary>A game in which all chances follow from the seed.</summary>
    /// <param name="pictures">Leaves one of each errand that fails.</param>
    /// <param name="prepare">Gives her a start in life.</param>
    /// <param name="options">Those of <see cref="PlayedGame"/>.</param>
    public static PlayedGame Start(
        int seed, out Campaign campaign, bool pictures = false, Action<PlayerProfile>? prepare = null,
        LoopOptions? options = null)
    {
        var game = PlayedGame.Start(
            player =>
            {
                player.Seed((ulong)seed);
                prepare?.Invoke(player);
            },
            pictures, tutorial: true, options);
        game.Greetings = true;
        Rng.Seed(seed);
        campaign = new Campaign(game);
        return game;
    }

    /// <summary>Whether she, who comes in the evening, does so that day.</summary>
    public static bool ComesOn(int day) => day <= DaysOfZeal || day % 7 is 1 or 3 or 5;

    /// <param name="day">From 1.</param>
    /// <param name="beforehand">Runs while the game is closed, before the day's first sitting.</param>
    public void PlayDay(int day, Action? beforehand = null)
    {
        foreach (var (hour, minutes) in SittingsOn(day))
        {
            var away = begin.AddDays(day - 1).AddHours(hour) - Clock.UtcNow;
            if (away > TimeSpan.Zero)
                game.Restart(away, wait: false, meanwhile: beforehand);
            beforehand = null;
            Sit(TimeSpan.FromMinutes(minutes));
        }
    }

    /// <summary>Opens the game on the evening of that day, and goes to her island.</summary>
    /// <param name="beforehand">Runs while the game is closed.</param>
    public void ComeBack(int day, Action beforehand)
    {
        game.Restart(begin.AddDays(day - 1).AddHours(9) - Clock.UtcNow, wait: false, meanwhile: beforehand);
        ComeHome();
    }

    public void Sit(TimeSpan time)
    {
        var end = Clock.UtcNow + time;
        failures.Clear();
        ComeHome();
        foreach (var raid in BattleLogs.Entries(attacks: false))
            visitors[raid.TimeStamp!.Time] = raid.Defeated;
        DoRounds();
        do
        {
            LookAfterThings(leaving: false);
            Note(Standing);
        }
        while (Clock.UtcNow < end && Raid());

        LookAfterThings(leaving: true);
        Note($"leaves: {Standing}");
    }

    /// <summary>Sees what there is to be had on all screens, and raids once.</summary>
    public void LookIn()
    {
        failures.Clear();
        ComeHome();
        DoRounds();
        CollectQuest();
        Raid();

        // Some raids end on the map and some at home. A last look leaves the same screens in memory after each.
        Errand("looks at the map", () => Open("Button: Map", MenuModes.Archipelago));
    }

    Sitting[] SittingsOn(int day)
    {
        if (day == 1)
            return FirstDay;
        if (EveningMinutes == 0)
            return LaterDays;
        return ComesOn(day) ? [new(9, EveningMinutes)] : [];
    }

    string OfRoom(string goods) => Player.StorageCapacity(goods) is { } room ? $"/{room}" : "";

    void LookAfterThings(bool leaving)
    {
        while (CollectQuest() || FinishForFree() || TendBarges() || JoinCartel() || HireBuilder() || Build()
            || Upgrade(leaving) || Clear() || ManBoat() || TrainSquad() || Research())
        {
        }
    }

    /// <summary>Tries something, and goes home. What is cut short by the game's own doing is tried again.</summary>
    /// <param name="done">How she tells, at home, that it has worked.</param>
    /// <returns>False if she has given it up for this sitting.</returns>
    bool Errand(string what, Action steps, Func<bool>? done = null)
    {
        if (failures.GetValueOrDefault(what) >= MostTries)
            return false;

        Note(what);
        var elixir = Player.Commodity(Commodities.Elixir);
        string? trouble = null;
        try
        {
            steps();
        }
        catch (Exception e) when (e is DriverException or XunitException)
        {
            trouble = e.Message;
            Hand.Screenshot($"campaign {Time.Replace(':', '-')}.png");
        }

        ComeHome();
        if (elixir - Player.Commodity(Commodities.Elixir) is > 0 and var spent)
            ElixirSpent[FriendlyIDs.Base(what)] = ElixirSpent.GetValueOrDefault(FriendlyIDs.Base(what)) + spent;
        if (done?.Invoke() ?? trouble == null)
        {
            failures.Remove(what);
            return true;
        }

        trouble ??= "Nothing came of it.";
        Note($"  failed: {trouble}");
        if ((failures[what] = failures.GetValueOrDefault(what) + 1) == MostTries)
            DeadEnd($"{what}: {trouble}");
        return true;
    }

    /// <summary>Where she finds no way, she starts the game again. If that does not help, the campaign is over.</summary>
    void ComeHome()
    {
        if (FindWayHome())
            return;

        DeadEnd(
            $"no way home from {Screen}, lesson {Lesson.Current?.ID}, hand at " +
            $"{UITutorialArrow.TrackElementName()}, after {string.Join(" | ", novice.Diary.TakeLast(6))}. " +
            $"Touchable: {Touchable()}");
        game.Restart(wait: false);
        Assert.True(FindWayHome(), $"Not even a restart helps. {DeadEnds[^1]}");
    }

    bool FindWayHome()
    {
        var (moves, idle, calm) = (0, 0f, 0f);
        while (moves < MostMovesHome && idle < PatienceSeconds)
        {
            if (Respond())
            {
                (moves, idle, calm) = (moves + 1, 0, 0);
                continue;
            }

            calm = IsHome ? calm + Glance : 0;
            if (calm > 1)
                return true;

            if (calm == 0 && idle % 2 == 1 && (!UITutorialArrow.IsActive() || idle > HandSeconds))
                StepBack();
            Hand.Wait(Glance);
            idle += Glance;
        }

        return false;
    }

    /// <summary>Does what the game asks of her just now, if it asks anything.</summary>
    bool Respond()
    {
        if (TakeDailyGift() || Avenge() || SpendPoints() || SeatRecommendedMember())
            return true;

        var question = Hand.Sees("Button:No") ? SceneObject.First<TutorialDialog>().Alive?.PageText : "";
        if (!novice.TryToMove())
            return false;

        Note($"  {novice.Diary[^1]} {question}".TrimEnd());
        return true;
    }

    /// <summary>Closes what is open, unless a guide is about to speak.</summary>
    void StepBack()
    {
        if (!MenuController.IsOnAScreen || !TransitionManager.TransitionComplete() || TutorialDialog.IsActiveCheap()
            || ModalCardRewardDialog.IsActive())
            return;

        if (Hand.Sees(Monkey.Decline))
        {
            Tap(Monkey.Decline);
        }
        else if (CartelSteps.Message == TextManager.Msg("LAYOUT_CancelChanges_Title"))
        {
            Tap("Button: Action"); // back would only close the question, and ask it again
        }
        else if (UIRoot.IsModalActive() || UIRoot.IsAnyFloating())
        {
            Note($"  closes {Touchable("UIRoot")} {CartelSteps.Message}");
            Hand.Back();
        }
        else if (Hand.Sees(Celebration))
        {
            Tap(Celebration);
        }
        else if (Screen == MenuModes.Archipelago && Hand.Sees("Button: Home"))
        {
            Hand.Tap("Button: Home");
        }
        else if (Screen != MenuModes.MainMenu || UIContextPanel.IsShowing() || UIBuildDialog.IsShowing()
            || UIBuildConfirmation.IsShowing() || ModalLeftStripDialog.IsChatWindowActive())
        {
            Hand.Back();
        }
        else if (UIGame.Instance.Mode == UIGame.InputMode.Idle)
        {
            Hand.Tap(0.5f, 0.5f);
        }
    }

    static string Touchable(string prefix = "") =>
        string.Join(", ", Driver.Touchable?.Invoke().Where(name => name.HasPrefix(prefix)).Distinct() ?? []);

    void DeadEnd(string what)
    {
        DeadEnds.Add($"{Time}: {what}");
        Note($"STUCK: {what}");
    }

    string Time => $"day {(Clock.UtcNow - begin).Days + 1} {Clock.UtcNow - begin:hh\\:mm\\:ss}";

    void Note(string line) => Noted?.Invoke($"{Time} {line}");

    /// <param name="Hour">Counted from the hour at which she began on the first day.</param>
    sealed record Sitting(int Hour, int Minutes);
}
