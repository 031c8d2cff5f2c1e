namespace Dravon;

/// <summary>Sums up the touches of each step of a mission, and measures how fast the player taps.</summary>
public sealed class DravonInputController : MonoSingletonAuto<DravonInputController>
{
    const int MaxTaps = 8;
    const float TapIncrement = 0.15f, TapDecrementRate = 0.4f;

    /// <summary>Where the touches of this step began.</summary>
    readonly List<Vector3> tapPosition = new(MaxTaps);

    /// <summary>A summary has been taken.</summary>
    public bool InputValid { get; private set; }

    public bool Tapped => tapPosition.Count > 0;

    /// <summary>A touch has begun or goes on.</summary>
    public bool Held { get; private set; }

    /// <summary>From 0 to 1: taps raise it, time lowers it.</summary>
    public float TapRateMod { get; private set; }

    /// <summary>The rate just before the last tap.</summary>
    public float TapRateModPrev { get; private set; }

    /// <summary>The largest float until there has been one.</summary>
    public float TimeSinceLastTap { get; private set; } = float.MaxValue;

    protected override void OnStep()
    {
        if (!LevelController.LevelAwake)
            return;

        GetInputs();
        UpdateTaps();
    }

    public void Initialise()
    {
        tapPosition.Clear();
        (InputValid, Held, TapRateMod, TapRateModPrev, TimeSinceLastTap) = (false, false, 0, 0, float.MaxValue);
    }

    public bool TapRateMaintained() => TapRateMod > 0.01f && TapRateMod > TapRateModPrev;

    /// <summary>A finger that is held hides those that came after it.</summary>
    void GetInputs()
    {
        tapPosition.Clear();
        (InputValid, Held) = (true, false);
        for (var touch = 0; touch < InputManager.TouchCount; touch++)
        {
            if (InputManager.TouchBegan(touch))
            {
                Held = true;
                if (tapPosition.Count < MaxTaps)
                    tapPosition.Add(Playfield.Hold(InputManager.TouchPosition(touch)));
            }
            else if (InputManager.TouchActive(touch))
            {
                Held = true;
                return;
            }
        }
    }

    void UpdateTaps()
    {
        var rate = TapRateMod - TapDecrementRate * Clock.Delta;
        if (Tapped)
            (TimeSinceLastTap, TapRateModPrev, rate) = (0, rate, rate + TapIncrement);

        TapRateMod = Maths.Clamp01(rate);
        TimeSinceLastTap += Clock.Delta;
    }
}
