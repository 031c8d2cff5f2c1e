namespace Dravon;

/// <summary>The bonus game: upward swipes spin a press, and each turn of its roller prints a banknote.</summary>
/// <remarks>The faster it keeps spinning, the more each note is worth.</remarks>
public sealed partial class CashSwipe : MonoSingleton<CashSwipe>
{
    public enum SwipeMode { CountDown, Initial, None, Swipe, Release, TimeUp, WaitComplete, GameOver, AllOver }

    /// <summary>Of the screen's height.</summary>
    const float SwipeNorm = 0.3f;

    const float Ease1 = 2, Ease2 = 1;
    const float SpinRateMax = 1440, SpinRateToStopTime = 1.5f, SpinAmountForReward = 360;

    /// <summary>One swipe brings the press to full speed, so that a slow hand that is steady gets a third of the most.</summary>
    const float SpinRateBoost = 1;

    const float MultAwardRateThreshold = 0.8f, MultMax = 9;
    const float ExitDelay = 2, LongestStep = 0.3f;

    MakeItRainData mirData = new();
    float countDown, exitDelayTimer;
    float cashAwardTotal, multCurrent = 1;
    int specialCount;

    /// <summary>From 0 to 1.</summary>
    float spinRate;

    /// <summary>Degrees since the last note.</summary>
    float spinRotation;

    /// <summary>In pixels.</summary>
    float swipeStartY, swipeScreenDistance;

    public SwipeMode Mode { get; private set; } = SwipeMode.AllOver;

    /// <summary>The server has paid.</summary>
    public bool Finished => Mode == SwipeMode.GameOver;

    public List<MetaCard> Won { get; private set; } = [];

    /// <summary>The result did not reach the server, so the game will never be finished.</summary>
    public bool Failed { get; private set; }

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>The press does not run on while the machine sleeps or stalls.</summary>
    static float Step => MathF.Min(Clock.Delta, LongestStep);

    public static float EaseNormalised(float x, float easeFactor, float finalPow)
    {
        var rise = MathF.Pow(x, easeFactor);
        return MathF.Pow(rise / (rise + MathF.Pow(1 - x, easeFactor)), finalPow);
    }

    public int GetCountDownTime() => (int)MathF.Ceiling(MathF.Max(countDown, 0));

    public int GetCashCollected() => (int)cashAwardTotal;

    public void Initialise(MakeItRainData data)
    {
        (mirData, countDown, exitDelayTimer) = (data, data.Seconds, ExitDelay);
        (cashAwardTotal, multCurrent, specialCount) = (0, 1, 0);
        (Mode, Failed, Won) = (SwipeMode.CountDown, false, []);

        var inches = Tunables.DailyLoginSwipeDistanceInches;
        swipeScreenDistance = MathF.Min(Window.Height * SwipeNorm, inches > 0 ? Window.Dpi * inches : float.MaxValue);
        BeginShow();
    }

    public void TidyUpEnd()
    {
        (Mode, Failed, spinRate, multCurrent) = (SwipeMode.AllOver, false, 0, 1);
        spinRotation = 0; // or the last note would stick out of the press on the next day
        EndShow();
    }

    protected override void OnStep()
    {
        if (PauseManager.Instance.GamePaused || Mode is SwipeMode.WaitComplete or SwipeMode.GameOver)
            return;

        if (Mode == SwipeMode.CountDown && !IsCountingDown)
            Mode = SwipeMode.Initial;
        else if (Mode is SwipeMode.Initial or SwipeMode.None)
            AwaitPress();
        else if (Mode == SwipeMode.Swipe)
            FollowSwipe();
        else if (Mode == SwipeMode.TimeUp)
            AwaitEnd();

        spinRate = MathF.Max(spinRate - Step / SpinRateToStopTime, 0);
        spinRotation += EaseNormalised(spinRate, Ease1, Ease2) * SpinRateMax * Step;
        if (Mode is SwipeMode.Initial or SwipeMode.None or SwipeMode.Swipe)
        {
            PrintIfDue();
            UpdateMultiplier();
        }

        // The time starts with the first press.
        if (Mode is SwipeMode.None or SwipeMode.Swipe && (countDown -= Step) <= 0)
        {
            Mode = SwipeMode.TimeUp;
            Appear(TimelineTimeUp, "TimeUpAppear");
        }

        UpdateShow();
    }

    void AwaitPress()
    {
        if (InputManager.TouchBegan(0) && !InputManager.TouchActive(1))
            (Mode, swipeStartY) = (SwipeMode.Swipe, InputManager.TouchPosition(0).Y);
    }

    /// <summary>A swipe counts once, as soon as it is long enough. A second finger spoils it.</summary>
    void FollowSwipe()
    {
        if (InputManager.TouchActive(1) || !InputManager.TouchActive(0))
            Mode = SwipeMode.None;
        else if (InputManager.TouchPosition(0).Y - swipeStartY > swipeScreenDistance)
            (Mode, spinRate) = (SwipeMode.None, MathF.Min(spinRate + SpinRateBoost, 1));
    }

    void PrintIfDue()
    {
        if (spinRotation <= SpinAmountForReward)
            return;

        spinRotation -= SpinAmountForReward;
        var worth = mirData.CashValue * (int)MathF.Min(multCurrent, mirData.MaxMultiplier);
        cashAwardTotal = MathF.Min(cashAwardTotal + worth, mirData.CashCap);
        if (specialCount >= mirData.SpecialCap || Rand.RandomFloat() >= mirData.SpecialChance)
            return;

        specialCount++;
        ShowGoldenTicket();
    }

    void UpdateMultiplier()
    {
        var rate = spinRate >= MultAwardRateThreshold
            ? Tunables.DailyLoginSwipeIncrement
            : -Tunables.DailyLoginSwipeDecrement;
        var before = (int)multCurrent;
        multCurrent = Math.Clamp(multCurrent + rate * Step, 1, MultMax);
        if ((int)multCurrent != before)
            ShowMultiplier(rose: multCurrent > before);
    }

    void AwaitEnd()
    {
        if ((exitDelayTimer -= Step) > 0 || spinRate > 0)
            return;

        if (cashAwardTotal == 0)
        {
            TidyUpEnd(); // whoever has not found out how it goes may try again
            return;
        }

        Mode = SwipeMode.WaitComplete;
        ProfileManager.Instance.SnapshotCards();
        DailyLoginManager.Instance.RequestEndMakeItRain(mirData.Day, GetCashCollected(), specialCount, error =>
        {
            Failed = error;
            if (error)
                ServerErrorHandler.ProcessServerError();
            else
                (Mode, Won) = (SwipeMode.GameOver, new RewardCardHelper().GatherRewards(null));
        });
    }
}
