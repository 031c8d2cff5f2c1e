namespace Dravon;

/// <summary>A load that floats down to where it was placed. A shot collects it; otherwise it smashes.</summary>
public sealed class ParachutePickup : Script, IPoolRecycleable
{
    /// <summary>With the ranges "appear", "smash" and "collected".</summary>
    public TimelineController? Tlc;

    /// <summary>What rocks and spins.</summary>
    public Transform? RotateMeObject;

    /// <summary>The underside of the load.</summary>
    public Transform? Floor;

    public float DropRate = 5, DropinHeight = 15;
    public float RockAngle = 30;

    /// <summary>360 is one swing there and back in a second.</summary>
    public float RockRate = 30;

    public float SpinRate = 90;

    float destroyHeight, rockTimer, spinTimer;
    bool dropped;

    /// <summary>It is still falling, and can be collected.</summary>
    public bool DoUpdates { get; private set; } = true;

    protected override void OnStarted()
    {
        // One that is fresh from its pool has been raised already.
        if (!dropped)
            InitialiseParachutePickup();
    }

    protected override void OnStep()
    {
        if (!DoUpdates)
            return;

        UpdateMove();
        UpdateRock();
        if (FloorCheck())
            FloorHitDestroy();
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => InitialiseParachutePickup();

    public void PoolObject_OnDestroy()
    {
    }

    public void InitialiseParachutePickup()
    {
        (rockTimer, spinTimer) = (Rng.Range(0f, 360), Rng.Range(0f, 360));
        Tlc.Alive?.PlayRange("appear");
        (DoUpdates, dropped, destroyHeight) = (true, true, Transform.Position.Y);
        Transform.Position += Vector3.Up * DropinHeight;
    }

    [Callable]
    public void Hit(HitInfo hit) => DoCollection();

    public void DoCollection()
    {
        if (DoUpdates)
            EndWith("collected");
    }

    void UpdateMove() => Transform.Position += Vector3.Down * (DropRate * Clock.Delta);

    void UpdateRock()
    {
        if (RotateMeObject == null)
            return;

        rockTimer += RockRate * Clock.Delta;
        spinTimer += SpinRate * Clock.Delta;
        RotateMeObject.EulerAngles = new(MathF.Sin(rockTimer * Maths.DegToRad) * RockAngle, spinTimer, 0);
    }

    bool FloorCheck() => Floor != null && Floor.Position.Y < destroyHeight;

    void FloorHitDestroy() => EndWith("smash");

    void EndWith(string range)
    {
        Tlc.Alive?.PlayRange(range);
        DoUpdates = false;
    }
}
