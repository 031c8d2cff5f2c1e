namespace Dravon;

/// <summary>Brings the squad to the pier. Its timeline moves boat and camera; this seats the members.</summary>
/// <remarks>It waits until all have spawned: one who came after the landing would never wake up.</remarks>
public sealed class LandingBoat : Script
{
    const string EngineSound = "Veh/Engine";

    /// <summary>Is put at the height of the water, however high the pier's cell stands.</summary>
    public Transform? Sea;

    /// <summary>From the ground's level 0.</summary>
    public float SeaLevel = -3.5f;

    /// <summary>Holds in its first range until it is told to play "Land".</summary>
    public TimelineController? Timeline;

    /// <summary>A member who cannot spawn must not keep the others at sea for longer.</summary>
    public float Patience = 3;

    public List<Transform> Seats = [];

    /// <summary>
    /// The time on the timeline at which the first member jumps ashore, and how soon the next follows.
    /// </summary>
    public float FirstJump = 3.1f, JumpInterval = 0.12f;

    public float JumpTime = 1.1f, JumpHeight = 7;

    readonly List<Passenger> passengers = [];
    float waited;
    bool landing, moored;

    readonly record struct Passenger(Transform Member, int Seat, Vector3 Stand, Quaternion Facing);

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
            passengers.Add(new Passenger(member.Transform, seat, member.Transform.Position, member.Transform.Rotation));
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
        var (member, seat) = (passenger.Member, Seats[passenger.Seat]);
        if (member == null)
            return false;

        var jumped = Maths.Clamp01((time - FirstJump - passenger.Seat * JumpInterval) / JumpTime);
        var lift = JumpHeight * 4 * jumped * (1 - jumped);
        member.Position = Vector3.Lerp(seat.Position, passenger.Stand, jumped) + Vector3.Up * lift;
        member.Rotation = Quaternion.SlerpClamped(seat.Rotation, passenger.Facing, jumped);
        if (jumped == 1)
            Audio.Post("Squad/Step", member.Host);
        return jumped < 1;
    }
}
