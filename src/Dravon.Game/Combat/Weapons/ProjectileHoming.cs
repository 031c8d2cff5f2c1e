using static Dravon.TargetMarker;

namespace Dravon;

/// <summary>Steers the projectile beside it, by a text like "target,P|time,0.3,1.6|turn,0,35,80".</summary>
public sealed class ProjectileHoming : Script, IPoolRecycleable
{
    /// <summary>
    /// The first four head for where a marker's aim point was at the launch, the next four follow it, and the last
    /// four head for where its object stood. <see cref="World"/> leaves the destination to whoever fired.
    /// </summary>
    public enum HomingTarget
    {
        Enemies,
        Player,
        Squad,
        Any,
        EnemiesTrack,
        PlayerTrack,
        SquadTrack,
        AnyTrack,
        EnemiesRoot,
        PlayerRoot,
        SquadRoot,
        AnyRoot,
        World,
    }

    const float DropTolerance = 0.2f, BlindDistance = 100;

    /// <summary>When it begins to turn, on a clock that stands still in pauses and while it drops.</summary>
    public float HomingTurnOffTime = 1;

    /// <summary>
    /// From the first time to the second, the rate of turning goes from the second rate to the third.
    /// </summary>
    public float Time1 = -1, Time2 = -1, Turn1 = -1, Turn2 = -1, Turn3 = -1;

    /// <summary>It heads for where the player's way will have taken him after so many seconds.</summary>
    public float Lead;

    /// <summary>The projectile's time to reach full speed; negative leaves it as it is.</summary>
    public float AccTime = -1;

    /// <summary>The range of a pause, and that of the flight before it.</summary>
    public float Pause1, Pause2, Pdelay1, Pdelay2;

    /// <summary>
    /// It first sinks to the height of its destination, by <see cref="DropRate"/> of the way in each step.
    /// </summary>
    public bool UseInitialDrop;

    public float DropRate;
    public bool NoTilt;
    [AlsoNamed("homingTarget")] public HomingTarget Target;
    public List<SceneObject?> HomingActiveTurnOnList = [], HomingActiveTurnOffList = [];
    public bool CanBeShot;

    [Runtime] public Vector3 VHomingDestination;

    Projectile? projectile;
    TargetMarker? homingTargetMarker;
    string homingStringID = "";
    float homingTime, pauseTimer, pDelayTimer;
    bool hasReachedDropHeight;

    public bool IsHoming { get; private set; }

    /// <summary>Degrees a second; below 0 it turns away.</summary>
    public float HomingTurnRate => (Time1 == Time2 ? 1 : (homingTime - Time1) / (Time2 - Time1)) is >= 0 and var ramp
        ? Maths.Lerp(Turn2, Turn3, ramp)
        : Turn1;

    public static HomingTarget DecodeTarget(ReadOnlySpan<char> code) => code switch
    {
        "P" => HomingTarget.Player,
        "S" => HomingTarget.Squad,
        "A" => HomingTarget.Any,
        "ET" => HomingTarget.EnemiesTrack,
        "PT" => HomingTarget.PlayerTrack,
        "ST" => HomingTarget.SquadTrack,
        "AT" => HomingTarget.AnyTrack,
        "ER" => HomingTarget.EnemiesRoot,
        "PR" => HomingTarget.PlayerRoot,
        "SR" => HomingTarget.SquadRoot,
        "AR" => HomingTarget.AnyRoot,
        "W" => HomingTarget.World,
        _ => HomingTarget.Enemies,
    };

    protected override void OnStarted() => Reset();

    protected override void OnStep()
    {
        if (projectile == null || Clock.Delta == 0)
            return;

        if (homingTargetMarker != null)
        {
            VHomingDestination = homingTargetMarker.VWorldPos;
            if (projectile.HasHeightClamp)
                VHomingDestination.Y = projectile.HeightClamp;
        }

        if (UseInitialDrop && !hasReachedDropHeight)
        {
            Drop();
            projectile.SpeedMultiplier = hasReachedDropHeight ? 1 : 0;
            return;
        }

        if (pDelayTimer >= 0)
        {
            (pDelayTimer, projectile.SpeedMultiplier) = (pDelayTimer - Clock.Delta, 1);
        }
        else if (pauseTimer >= 0)
        {
            if ((pauseTimer -= Clock.Delta) > 0)
            {
                projectile.SpeedMultiplier = 0;
                return;
            }

            GetNewPauseSettings();
        }

        homingTime += Clock.Delta;
        HomeToTarget(projectile);
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => Reset();

    public void PoolObject_OnDestroy()
    {
    }

    /// <summary>Back to the start of a flight. What was decoded stays.</summary>
    public void Reset()
    {
        (IsHoming, homingTime, hasReachedDropHeight, projectile) = (false, 0, false, Get<Projectile>());
        if (projectile != null)
            projectile.CanBeShot = CanBeShot |= projectile.CanBeShot;
        HomingStarted(false);
        GetNewPauseSettings();
    }

    /// <summary>Takes the text, unless it has that of this projectile already, and picks a destination.</summary>
    public void DecodeHomingBehaviourString(string homingBehaviour, string projectileID)
    {
        if (homingStringID != projectileID)
            Decode(homingBehaviour);
        homingStringID = projectileID;

        if (AccTime >= 0 && Get<Projectile>().Alive is { } shot)
            (shot.AccelerateTime, shot.CurrentAcceleration) = (AccTime, AccTime > 0 ? 0 : 1);
        if (Time1 >= 0)
            HomingTurnOffTime = Time1;
        SelectTarget();
    }

    public void SelectTarget()
    {
        const TargetType Foes = TargetType.EnemyTroop | TargetType.EnemyTurret;
        var marker = Target == HomingTarget.World ? null : TargetMarkerManager.GetRandomTarget(Target switch
        {
            HomingTarget.Enemies or HomingTarget.EnemiesTrack or HomingTarget.EnemiesRoot => Foes,
            HomingTarget.Any or HomingTarget.AnyTrack or HomingTarget.AnyRoot => Foes | TargetType.Squad,
            _ => TargetType.Squad,
        });

        if (marker == null || Target is >= HomingTarget.EnemiesTrack and <= HomingTarget.AnyTrack)
            homingTargetMarker = marker;
        if (marker != null)
            VHomingDestination = Target < HomingTarget.EnemiesTrack ? marker.VWorldPos : marker.Transform.Position;
        else if (Target != HomingTarget.World)
            VHomingDestination = Transform.Position + Transform.Forward * BlindDistance;
        VHomingDestination += AIBrainManager.Instance.WayAhead(Lead);
    }

    /// <summary>Entries with an unknown key or a wrong number of fields are passed over.</summary>
    void Decode(string text)
    {
        Span<Range> fields = stackalloc Range[6];
        Span<float> numbers = stackalloc float[5];
        foreach (var range in text.AsSpan().Split('|'))
        {
            var entry = text.AsSpan(range);
            var count = entry.Split(fields, ',') - 1;
            var key = entry[fields[0]];
            if (key is "target" && count == 1)
                Target = DecodeTarget(entry[fields[1]]);
            if (key is "drop" && count <= 1)
                (UseInitialDrop, hasReachedDropHeight, NoTilt) = (true, false, true);
            if (count != key switch { "drop" or "acc" or "lead" => 1, "time" => 2, "turn" => 3, "pause" => 4, _ => -1 })
                continue;

            for (var i = 0; i < count; i++)
            {
                if (float.TryParse(entry[fields[i + 1]], out numbers[i]))
                    continue;

                Log.Error($"Homing \"{text}\": \"{entry[fields[i + 1]]}\" is no number");
                return;
            }

            Take(key, numbers);
        }
    }

    void Take(ReadOnlySpan<char> key, ReadOnlySpan<float> numbers)
    {
        if (key is "drop")
            DropRate = numbers[0];
        else if (key is "acc")
            AccTime = numbers[0];
        else if (key is "lead")
            Lead = numbers[0];
        else if (key is "time")
            (Time1, Time2) = (numbers[0], numbers[1]);
        else if (key is "turn")
            (Turn1, Turn2, Turn3) = (numbers[0], numbers[1], numbers[2]);
        else
            (Pause1, Pause2, Pdelay1, Pdelay2) = (numbers[0], numbers[1], numbers[2], numbers[3]);
    }

    void Drop()
    {
        var height = Maths.Lerp(Transform.Position.Y, VHomingDestination.Y, DropRate);
        Transform.Position = Transform.Position with { Y = height };
        hasReachedDropHeight = MathF.Abs(height - VHomingDestination.Y) <= DropTolerance;
        if (!hasReachedDropHeight)
            Transform.Rotation = Quaternion.Euler(0, Transform.EulerAngles.Y, 0);
    }

    void HomeToTarget(Projectile steered)
    {
        if (homingTime < HomingTurnOffTime)
        {
            IsHoming = false;
            return;
        }

        if (!IsHoming)
        {
            HomingStarted(true);
            (IsHoming, steered.CanBeShot) = (true, CanBeShot);
        }

        var way = VHomingDestination - Transform.Position;
        Transform.Rotation =
            Quaternion.RotateTowards(
                Transform.Rotation, Quaternion.Look(NoTilt ? way.Flat : way), HomingTurnRate * Clock.Delta);
    }

    void GetNewPauseSettings() => (pauseTimer, pDelayTimer) = (Rng.Range(Pause1, Pause2), Rng.Range(Pdelay1, Pdelay2));

    void HomingStarted(bool started)
    {
        foreach (var part in HomingActiveTurnOnList)
            part.Alive?.Active = started;
        foreach (var part in HomingActiveTurnOffList)
            part.Alive?.Active = !started;
    }
}
