namespace Dravon;

/// <summary>Brings the squad to the pier. Its timeline moves boat and camera; this seats the members.</summary>
/// <remarks>It waits until all have spawned: one who came after the landing would never wake up.</remarks>
public sealed class LandingBoat : Script
{
    const string EngineSound = "Veh/Engine";

    /// <summary>That are heard on the jetty.</summary>
    const int Steps = 7;

    static readonly int Running = Animator.Hash("MoveFB");

    /// <summary>Is put at the height of the water, however high the pier's cell stands.</summary>
    public Transform? Sea;

    /// <summary>From the ground's level 0.</summary>
    public float SeaLevel = -3.5f;

    /// <summary>Holds in its first range until it is told to play "Land".</summary>
    public TimelineController? Timeline;

    /// <summary>A member who cannot spawn must not keep the others at sea for longer.</summary>
    public float Patience = 3;

    public List<Transform> Seats = [];

    /// <summary>Where they jump to, and the turns of their run from there to the places where they have spawned.</summary>
    public List<Transform> Way = [];

    /// <summary>
    /// The time on the timeline at which the first member jumps, and how soon the next follows.
    /// </summary>
    public float FirstJump = 2.6f, JumpInterval = 0.12f;

    public float JumpTime = 0.45f, JumpHeight = 2.5f, RunTime = 1.4f;

    readonly List<Passenger> passengers = [];
    float waited;
    bool landing, moored;

    readonly record struct Passenger(EnemyBaseController Member, int Seat, Vector3 Stand, Quaternion Facing);

    protected override void OnStarted()
    {
        Audio.Post(EngineSound);
        if (Sea != null && LevelBuilder.Instance.GetGrid.Alive is { } grid)
            Sea.Position = Sea.Position with { Y = grid.Transform.Position.Y + SeaLevel };
    }

    protected override void OnLateStep()
    {
        if (Timeline == null)
            return;

        if (!landing)
            WaitForSquad(Timeline);
        if (!moored && Timeline.Time >= FirstJump)
            Moor();
        for (var i = passengers.Count - 1; i >= 0; i--)
        {
            if (!Carry(passengers[i], Timeline.Time))
                passengers.RemoveAt(i);
        }
    }

    void WaitForSquad(TimelineController timeline)
    {
        var squad = SquadController.Instance;
        waited += Clock.Delta;
        if (timeline.Time < timeline.ActiveRange?.EndTime - Clock.Delta
            || (squad.SquadSpawnCount < squad.SquadSpawners.Count && waited < Patience))
            return;

        foreach (var (seat, member) in squad.GetWholeSquad().Take(Seats.Count).Index())
            passengers.Add(new Passenger(member, seat, member.Transform.Position, member.Transform.Rotation));
        if (AIBrainManager.MainPlayer == null && passengers.Count > 0)
            AIBrainManager.MainPlayer = passengers[0].Member.Host; // for the flak to aim at
        landing = true;
        timeline.PlayRange("Land");
    }

    void Moor()
    {
        moored = true;
        Audio.Post(EngineSound, action: AudioAction.Stop);
        Audio.Post("Hud/Barge_Arrive");
    }

    /// <returns>False once the member stands where it has spawned.</returns>
    bool Carry(Passenger passenger, float time)
    {
        if (passenger.Member == null)
            return false;

        var (member, seat, start) = (passenger.Member.Transform, Seats[passenger.Seat], Way[0].Position);
        var jumping = time - FirstJump - passenger.Seat * JumpInterval;
        var (jumped, ran) = (Maths.Clamp01(jumping / JumpTime), Maths.Clamp01((jumping - JumpTime) / RunTime));
        if (StepsAt(jumping) != StepsAt(jumping - Clock.Delta))
            Audio.Post("Squad/Step", member.Host);
        var before = member.Position;
        member.Position = ran > 0
            ? AlongWay(ran, passenger.Stand)
            : Vector3.Lerp(seat.Position, start, jumped) + Vector3.Up * (JumpHeight * 4 * jumped * (1 - jumped));
        member.Rotation = jumped == 0 ? seat.Rotation
            : ran == 1 ? passenger.Facing
            : Quaternion.SlerpClamped(member.Rotation, Quaternion.Look((member.Position - before).Flat), 0.3f);
        passenger.Member.AiBrain.Alive?.OwnerAnim.Alive?.SetFloat(Running, jumped > 0 && ran < 1 ? 1 : 0);
        return ran < 1;
    }

    int StepsAt(float jumping) => (int)MathF.Ceiling(Maths.Clamp01((jumping - JumpTime) / RunTime) * Steps);

    /// <param name="share">Of the length from the first place of the way to the end.</param>
    Vector3 AlongWay(float share, Vector3 end)
    {
        var length = 0f;
        for (var i = 0; i < Way.Count; i++)
            length += Vector3.Distance(Way[i].Position, Next(i));

        var left = share * length;
        for (var i = 0; i < Way.Count; i++)
        {
            var stretch = Vector3.Distance(Way[i].Position, Next(i));
            if (left <= stretch)
                return Vector3.MoveTowards(Way[i].Position, Next(i), left);
            left -= stretch;
        }

        return end;

        Vector3 Next(int turn) => turn + 1 < Way.Count ? Way[turn + 1].Position : end;
    }
}
