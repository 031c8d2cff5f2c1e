/*
 * Simulates a car's run from its revs and gear: the revs give the acceleration, that changes the
 * revs, and revs and gear together give speed, distance and position. RaceController prepares the
 * car with InitCar, switches it on with StartCar and then calls UpdateCar at each step of the
 * race, for the car has no step of its own. Gears change through ChangeUp, called by the button in
 * DebugRender or by Drive once the revs pass AutoChangeUp.
 */
namespace Dravon;

/// <summary>
/// The engine and gearbox of a drag racer. All that its driver does is to change up at the right moment.
/// </summary>
public sealed class RaceCar : Script
{
    const float EnginePower = 1, DriveTrainGearRatio = 150, Friction = 0.3f;
    const float StartRevs = 3500, MinChangeUpRevs = 6000, MaxChangeUpRevs = 6300;
    const float MaxAccel = 1280, MinAccel = 25, MinTorquePercent = 0.25f, MaxTorquePercent = 0.8f;
    const float RaceDistance = 400;
    const float MphPerSpeed = 2.23f;
    const string RevParameter = "Default";

    /// <summary>
    /// None may be 0, since Drive and ChangeUp divide by them. They fall from gear to gear, which
    /// is why the revs drop at a change.
    /// </summary>
    static readonly float[] GearRatios = [2.97f, 2.07f, 1.43f, 1, 0.8f];

    /// <summary>How fast the revs rise, by the revs.</summary>
    static readonly (float Revs, float Accel)[] AccelCurve =
    [
        (0, MinAccel),
        (MinTorquePercent * MinChangeUpRevs, MinAccel),
        (MaxTorquePercent * MinChangeUpRevs, MaxAccel),
        (MinChangeUpRevs, MaxAccel * 0.5f),
        (MaxChangeUpRevs, MaxAccel * 0.25f),
        (MaxChangeUpRevs + 100, 0),
    ];

    /// <summary>Above 0, the revs at which it changes up by itself.</summary>
    [Runtime] public float AutoChangeUp = -1;

    [Runtime] public string RevSound = "", GearChangeSound = "";
    [Runtime] public Vector3 StartPoint;

    readonly DebugPanel panel = new();
    RaceController? raceController;
    float speed, accel, raceTime;

    public float Distance { get; private set; }

    /// <summary>From 0.</summary>
    public int Gear { get; private set; }

    public float Revs { get; private set; }

    /// <summary>Advice for the next change.</summary>
    public string Hint { get; private set; } = "";

    /// <summary>The grade of the last one.</summary>
    public string Result { get; private set; } = "";

    bool InTopGear => Gear == GearRatios.Length - 1;

    protected override void OnDestroyed() => panel.Release();

    /// <summary>
    /// Finds the first point of the curve above the revs and blends between it and the one before,
    /// so the points must stay in rising order. At 3500 revs that is about 0.61 of the way from 25
    /// to 1280, or about 786. From 6400 up it is 0.
    /// </summary>
    public static float GetAccel(float revs)
    {
        (float Revs, float Accel) last = default;
        foreach (var next in AccelCurve)
        {
            if (next.Revs > revs)
                return Maths.Lerp(last.Accel, next.Accel, Maths.InverseLerp(last.Revs, next.Revs, revs));
            last = next;
        }

        return last.Accel;
    }

    /// <summary>
    /// Also clears AutoChangeUp and StartPoint, so a caller must set its own values after this
    /// call.
    /// </summary>
    public void InitCar(RaceController rc)
    {
        (raceController, AutoChangeUp, StartPoint) = (rc, -1, Vector3.Zero);
        ResetCar();
    }

    public void ResetCar() => (speed, Gear, Distance, raceTime, Revs, Hint, Result) = (0, 0, 0, 0, StartRevs, "", "");

    /// <summary>Puts both cars back to the start.</summary>
    public void Reset() => raceController.Alive?.Reset();

    public void StartCar()
    {
        ResetCar();
        Host.Active = true;
        if (RevSound.Length > 0)
            Audio.Post(RevSound, Host);
        SoundRevs();
    }

    public bool HasCompleted() => Distance >= RaceDistance;

    public void UpdateCar()
    {
        if (!HasCompleted())
            Drive(Clock.Delta);
        SoundRevs();
    }

    public void ChangeUp()
    {
        if (InTopGear)
            return;

        // The first arm that fits wins: 6000 to just below 6150 is perfect, 6150 to 6300 is good.
        var (grade, penalty) = Revs switch
        {
            < MinChangeUpRevs => ("Too early", 500),
            > MaxChangeUpRevs => ("Too late", 1000),
            < (MinChangeUpRevs + MaxChangeUpRevs) / 2 => ("Perfect", 0),
            _ => ("Good", 0),
        };
        (Result, Hint) = ($"{grade}  {Revs:G7}", "");
        Gear++;
        // Scaling by the ratios keeps the speed: 6200 revs in first gear become about 4321 in
        // second, and both mean a speed of about 13.9. Only the penalty costs speed.
        Revs = MathF.Max(0, Revs * GearRatios[Gear] / GearRatios[Gear - 1] - penalty);
        if (GearChangeSound.Length > 0)
            Audio.Post(GearChangeSound, Host);
    }

    /// <summary>Paints its instruments, and a driver's buttons. Call it from the <see cref="OnGUIManager"/>.</summary>
    public void DebugRender(float xpos)
    {
        panel.Label(Line(350), $"Distance {(int)Distance}");
        panel.Label(Line(370), $"Revs {(int)Revs}");
        panel.Label(Line(390), $"Gear {Gear + 1}");
        panel.Label(Line(410), $"mph {(int)(speed * MphPerSpeed)}");
        panel.Label(Line(430), $"accel {(int)accel}");
        panel.Label(Line(450), $"Time {(int)(raceTime * 100) / 100f}");
        panel.Label(Line(470), Hint);
        panel.Label(Line(490), Result);
        if (AutoChangeUp > 0)
            return;

        if (panel.Button(Line(510), "Change Up "))
            ChangeUp();
        if (panel.Button(Line(610), "Reset "))
            Reset();

        Rect Line(float y) => new(xpos, y, Window.Width / 3f, 40);
    }

    void Drive(float seconds)
    {
        // Comes first, so that the acceleration, drag and speed below use the new gear. In top
        // gear ChangeUp does nothing.
        if (AutoChangeUp > 0 && Revs > AutoChangeUp)
            ChangeUp();

        accel = GetAccel(Revs);
        raceTime += seconds;
        // The drag uses the speed of the step before, and weighs more the smaller the gear's ratio
        // is.
        Revs += (accel * EnginePower - speed * speed * Friction / GearRatios[Gear]) * seconds;
        speed = Revs / (GearRatios[Gear] * DriveTrainGearRatio);
        Distance += speed * seconds;
        Hint = InTopGear ? "" : Revs switch
        {
            < 0.9f * MinChangeUpRevs => "",
            < MinChangeUpRevs => "Get Ready",
            > MaxChangeUpRevs => "Change UP!",
            _ => "Change up",
        };
        Transform.Position = StartPoint + Transform.Forward * Distance;
    }

    void SoundRevs()
    {
        if (RevSound.Length > 0)
            Audio.SetParameter(RevSound, RevParameter, Revs, Host);
    }
}
