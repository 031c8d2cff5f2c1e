/*
 * Simulates the sparks on the CPU and hands them over as one mesh in each step. OnCreated sizes
 * the arrays from NumberParticles once, so a later change of that number has no effect. OnEnabled
 * empties the slots and works out how long the mesh is needed; OnStep then starts the sparks that
 * are due, moves each slot through Fly and uploads the arrays. Slots are reused in a ring, and an
 * alpha of 0 marks a free one.
 */
namespace Dravon;

/// <summary>Sparks of the 3D HUD, all quads of one mesh. Each time it is switched on it starts again.</summary>
public sealed class HUD_MeshParticles : HUD_MeshBuilder
{
    /// <summary>
    /// Clockwise from the top left; the texture coordinates and the triangle indices both rely on
    /// this order.
    /// </summary>
    static readonly Vector2[] Corners = [new(-1, 1), new(1, 1), new(1, -1), new(-1, -1)];

    public int NumberParticles = 2;

    /// <summary>They come over so long; all at once, unless it is above 0.</summary>
    public float EmmitLifetime;

    public bool Emmit = true, RepeatForever, AlignToDir;
    public Colour ColorRangeStart1, ColorRangeStart2;
    public float SpeedMin = 0.01f, SpeedMax = 0.02f, GravityMult = 1;

    /// <summary>Alpha lost in a second; a particle lives as long as it has some.</summary>
    public float DecaySpeedMin = 1, DecaySpeedMax = 2;

    /// <summary>Half a quad's side.</summary>
    public float ScaleMin = 0.1f, ScaleMax = 1;

    /// <summary>The most for the first angle, the spin, and the way from straight up.</summary>
    public float InitialRnd, RndRotSpeed, Spread = 180;

    /// <summary>Its z scale fades them all.</summary>
    public SceneObject? AlphaPapa;

    /// <summary>Added to every position in each step.</summary>
    public Vector3 MoveAll;

    Spark[] sparks = [];
    Vector3[] vertices = [];
    Vector2[] uvs = [];
    Colour[] colours = [];
    int[] triangles = [];
    float lifetime, currentEmmitLifetime;
    /// <summary>
    /// The first counts the sparks started in this round, not those still alive; the second is the
    /// slot that the next one takes.
    /// </summary>
    int currentActiveParticles, indx;

    protected override void OnCreated()
    {
        var count = NumberParticles;
        (sparks, vertices, colours) = (new Spark[count], new Vector3[4 * count], new Colour[4 * count]);
        uvs = [.. Enumerable.Range(0, 4 * count).Select(i => (Corners[i % 4] + Vector2.One) / 2)];
        triangles = [.. Enumerable.Range(0, count).SelectMany(i => new[] { 0, 1, 2, 2, 3, 0 }.Select(k => 4 * i + k))];
    }

    protected override void OnEnabled()
    {
        Array.Clear(sparks);
        (currentEmmitLifetime, currentActiveParticles) = (0, 0);
        // The brightest start with the slowest decay lasts longest: alpha 1 at a decay of 1 needs
        // 1 second, so a burst at once gives a lifetime of 1.01.
        var longestFade = MathF.Max(ColorRangeStart1.A, ColorRangeStart2.A) / MathF.Min(DecaySpeedMin, DecaySpeedMax);
        lifetime = EmmitLifetime + longestFade + 0.01f;
    }

    protected override void OnStep()
    {
        var runs = RepeatForever || lifetime > 0;
        Get<Renderer>().Alive?.Enabled = runs;
        if (!runs)
            return;

        if (Emmit)
            EmitDue();
        var fade = HUD_Driver.Fold(AlphaPapa);
        for (var i = 0; i < sparks.Length; i++)
            Fly(ref sparks[i], 4 * i, fade);
        SetMesh(vertices, uvs, triangles, colours);
        // Counts down while repeating too, so if RepeatForever is switched off after that time,
        // the next step hides the mesh.
        lifetime -= Clock.Delta;
    }

    /// <summary>Starts one, in the place of the oldest.</summary>
    public void SetupParticle()
    {
        var colour = ColourHSV.Lerp(ColorRangeStart1, ColorRangeStart2, Rng.Value);
        var speed = Vector3.Up * Rng.Range(SpeedMin, SpeedMax);
        sparks[indx] = new()
        {
            Colour = colour,
            Speed = Vector3.Transform(speed, Quaternion.Euler(0, 0, Rng.Range(-Spread, Spread))),
            Decay = Rng.Range(DecaySpeedMin, DecaySpeedMax),
            Angle = Rng.Range(0, InitialRnd),
            Scale = Rng.Range(ScaleMin, ScaleMax),
            Spin = Rng.Range(-RndRotSpeed, RndRotSpeed),
        };
        indx = (indx + 1) % sparks.Length;
    }

    void EmitDue()
    {
        var due = sparks.Length;
        if (EmmitLifetime > 0)
        {
            currentEmmitLifetime += Clock.Delta;
            var share = currentEmmitLifetime / EmmitLifetime;
            // Taking off a half makes the rounding go down between whole numbers: 10 sparks at a
            // share of 0.37 give 3.7 - 0.5 = 3.2, so 3 are due.
            due = (int)MathF.Round((RepeatForever ? share : MathF.Min(share, 1)) * due - 0.5f);
        }

        for (; currentActiveParticles < due; currentActiveParticles++)
            SetupParticle();
        // The time beyond the round is carried into the next: 2.1 of 2 seconds leaves 0.1.
        if (RepeatForever && currentEmmitLifetime > EmmitLifetime)
            (currentEmmitLifetime, currentActiveParticles) = (currentEmmitLifetime - EmmitLifetime, 0);
    }

    void Fly(ref Spark spark, int firstVertex, float fade)
    {
        if (spark.Colour.A <= 0)
        {
            // The mesh keeps its size, so a dead spark's quad is folded into one point, where it
            // covers nothing.
            vertices.AsSpan(firstVertex, 4).Clear();
            return;
        }

        spark.Colour.A = MathF.Max(0, spark.Colour.A - spark.Decay * Clock.Delta);
        spark.Speed.Y -= GravityMult * Clock.Delta;
        // MoveAll is not multiplied by the step's time, so its effect per second depends on the
        // step rate.
        spark.Position += spark.Speed * Clock.Delta + MoveAll;
        // Flight to the right gives 0 degrees, straight up 90.
        var heading = AlignToDir ? MathF.Atan2(spark.Speed.Y, spark.Speed.X) * Maths.RadToDeg : 0;
        var turn = Quaternion.Euler(0, 0, spark.Angle + heading);
        spark.Angle += spark.Spin * Clock.Delta;
        for (var i = 0; i < 4; i++)
        {
            vertices[firstVertex + i] = spark.Position + Vector3.Transform((Corners[i] * spark.Scale).WithZ(0), turn);
            // The common fade goes only into the vertex colour; the spark's own alpha decides when
            // it dies.
            colours[firstVertex + i] = spark.Colour.WithAlpha(fade * spark.Colour.A);
        }
    }

    struct Spark
    {
        public Vector3 Position, Speed;
        public Colour Colour;
        public float Decay, Angle, Spin, Scale;
    }
}
