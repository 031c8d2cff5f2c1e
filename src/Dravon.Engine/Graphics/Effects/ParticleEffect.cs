using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>Where particles are born, and where they head.</summary>
public enum ParticleShape
{
    /// <summary>In the middle, heading anywhere.</summary>
    Point,

    /// <summary>Within the radius, heading outwards.</summary>
    Sphere,

    /// <summary>On a disc of the radius, heading along y within the angle.</summary>
    Cone,

    /// <summary>Within the box, heading along y.</summary>
    Box,
}

public enum ParticleFacing
{
    Camera,

    /// <summary>Drawn out along its way, the top of its picture ahead.</summary>
    Stretched,

    /// <summary>Lying, as a ring on the ground does.</summary>
    Flat,
}

/// <summary>Small pictures that are born, fly and die by themselves: smoke, sparks, splashes.</summary>
public sealed partial class ParticleEffect : Renderer
{
    static readonly List<ParticleEffect> Active = [];

    /// <summary>It plays whenever it is enabled.</summary>
    public bool PlayAtStart = true;

    public bool Loop = true;

    /// <summary>The length of one round of emission.</summary>
    public float Duration = 1;

    public float SimulationSpeed = 1;

    /// <summary>Off, nothing is born, but the effect plays on.</summary>
    public bool Emitting = true;

    /// <summary>Particles a second.</summary>
    public float EmissionRate = 10;

    public List<ParticleBurst> Bursts = [];

    /// <summary>The most that live at a time.</summary>
    public int Limit = 200;

    /// <summary>Particles stay behind when the object moves.</summary>
    public bool WorldSpace;

    public ParticleShape Shape;
    public float Radius;

    /// <summary>Between a cone's axis and its side.</summary>
    public float Angle = 25;

    public Vector3 BoxSize = Vector3.One;
    public Spread Life = 1, Speed = 1, Size = 1;
    public Colour Colour = Colour.White;

    /// <summary>Downwards in the world; below 0 particles rise.</summary>
    public float Gravity;

    /// <summary>The share of its speed that a particle loses in a second, roughly.</summary>
    public float Drag;

    readonly List<Particle> particles = [];
    float owed;
    int lastId;
    bool running;

    /// <summary>Seconds since the round began.</summary>
    [Runtime]
    public float Time { get; set; }

    public int Count => particles.Count;

    public bool IsPlaying => running || particles.Count > 0;

    public bool IsStopped => !IsPlaying;

    /// <summary>Starts it and the effects below it. One that runs already goes on.</summary>
    public void Play()
    {
        foreach (var effect in Active)
        {
            if (effect.Transform.IsBelow(Transform))
                effect.Start();
        }
    }

    /// <summary>Ends emission here and below. The living finish their lives unless they are cleared.</summary>
    public void Stop(bool clear = false)
    {
        foreach (var effect in Active)
        {
            if (effect.Transform.IsBelow(Transform))
                effect.Halt(clear);
        }
    }

    /// <returns>How many were written into the span.</returns>
    public int Read(Span<Particle> into)
    {
        var count = Math.Min(into.Length, particles.Count);
        CollectionsMarshal.AsSpan(particles)[..count].CopyTo(into);
        return count;
    }

    /// <summary>Replaces all particles.</summary>
    public void Write(ReadOnlySpan<Particle> from)
    {
        particles.Clear();
        particles.AddRange(from[..Math.Min(from.Length, Math.Max(Limit, 0))]);
    }

    /// <summary>Lets particles be born now, whatever rate and bursts say.</summary>
    public void Emit(int count)
    {
        for (var i = 0; i < count && particles.Count < Limit; i++)
            particles.Add(Bear(++lastId));
    }

    internal static void AdvanceAll()
    {
        foreach (var effect in Active)
            effect.Advance(Clock.Delta * effect.SimulationSpeed);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Active.Add(this);
        if (PlayAtStart)
            Start();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Active.Remove(this);
        Halt(clear: true);
    }

    void Start()
    {
        if (running)
            return;

        running = true;
        owed = 0;
        MakeRoom();
    }

    /// <summary>For all that will live at a time: else the effect would ask for more memory again and again.</summary>
    void MakeRoom()
    {
        var most = EmissionRate * (Loop ? Life.Most : MathF.Min(Life.Most, Duration)) + 1;
        foreach (var burst in Bursts)
            most += burst.Count;
        particles.EnsureCapacity((int)Maths.Clamp(most, 0, MathF.Max(Limit, 0)));
        MakeRoomInMesh();
    }

    void Halt(bool clear)
    {
        running = false;
        Time = 0;
        if (clear)
            particles.Clear();
    }

    /// <summary>
    /// A particle's own lot between 0 and 1, the same whenever it is asked. So effects need no room for what never
    /// changes, and take nothing from the generator that the game's rules draw from.
    /// </summary>
    float Lot(int particle, int which)
    {
        var bits = (uint)(particle * 16 + which) * 0x9E3779B1 + (uint)Id * 0x85EBCA6B;
        bits = (bits ^ (bits >> 16)) * 0x7FEB352D;
        bits = (bits ^ (bits >> 15)) * 0x846CA68B;
        return (bits >> 8) / (float)(1 << 24);
    }

    void Advance(float seconds)
    {
        if (!(seconds > 0) || !IsPlaying)
            return;

        Move(seconds);
        if (running)
            EmitDuring(seconds);
    }

    void Move(float seconds)
    {
        var fall = (WorldSpace ? Vector3.Down : Transform.DirectionToLocal(Vector3.Down)) * (Gravity * seconds);
        var kept = MathF.Exp(-Drag * seconds);
        var all = CollectionsMarshal.AsSpan(particles);
        var living = 0;
        foreach (ref var particle in all)
        {
            particle.Life -= seconds;
            if (particle.Life <= 0)
                continue;

            particle.Velocity = particle.Velocity * kept + fall;
            particle.Position += particle.Velocity * (seconds * (SpeedOverLife?.At(Age(particle)) ?? 1));
            all[living++] = particle;
        }

        CollectionsMarshal.SetCount(particles, living);
    }

    void EmitDuring(float seconds)
    {
        var round = MathF.Max(Duration, 0.01f);
        if (Loop)
            Time %= round;

        var (from, to) = (Time, Time + seconds);
        Time = to;
        if (Emitting)
        {
            var emitted = Loop ? seconds : Maths.Clamp(round - from, 0, seconds);
            owed += MathF.Max(EmissionRate, 0) * emitted * (Quality.Software ? 0.5f : 1);
            Emit((int)owed);
            owed %= 1;
            foreach (var burst in Bursts)
            {
                if ((burst.Time >= from && burst.Time < to) || (Loop && burst.Time + round < to))
                    Emit(burst.Count);
            }
        }

        if (!Loop && to >= round)
            Halt(clear: false);
    }

    Particle Bear(int id)
    {
        var (sin, cos) = MathF.SinCos(Lot(id, 0) * MathF.Tau);
        var lowest = Shape == ParticleShape.Cone ? MathF.Cos(Angle * Maths.DegToRad) : -1;
        var rise = Maths.Lerp(lowest, 1, Lot(id, 1));
        var around = new Vector3(sin, 0, cos);
        var heading = around * MathF.Sqrt(1 - rise * rise) + Vector3.Up * rise;
        var (place, direction) = Shape switch
        {
            ParticleShape.Point => (Vector3.Zero, heading),
            ParticleShape.Sphere => (heading * (Radius * MathF.Cbrt(Lot(id, 2))), heading),
            ParticleShape.Cone => (around * (Radius * MathF.Sqrt(Lot(id, 2))), heading),
            ParticleShape.Box =>
                (BoxSize * (new Vector3(Lot(id, 0), Lot(id, 1), Lot(id, 2)) - new Vector3(0.5f)), Vector3.Up),
        };

        var velocity = direction * Speed.At(Lot(id, 3));
        if (WorldSpace)
            (place, velocity) = (Transform.ToWorld(place), Vector3.TransformNormal(velocity, Transform.LocalToWorld));

        var life = MathF.Max(Life.At(Lot(id, 4)), 0.001f);
        return new Particle(id, place, velocity, life, life, Size.At(Lot(id, 5)), Colour);
    }
}
