namespace Dravon;

/// <summary>A line along its object's x axis that waves in the middle and is held at both ends.</summary>
public abstract class WaveLine : Script
{
    public float TraceWidth = 0.3f;

    /// <summary>If set, the line reaches to it.</summary>
    public SceneObject? TargetOptional;

    /// <summary>How far a line with a target is rolled about itself.</summary>
    public float AltRotation;

    /// <summary>The number of its points.</summary>
    public int Size = 300;

    public float Lengh = 10;
    public float Freq2 = 2.5f, Amp2 = 1;

    /// <summary>A shift of phase, for content to animate.</summary>
    public float WalkManual;

    LineStrip line = null!;
    Vector3[] points = [];

    /// <summary>Short lines wave less; from 30 m on it is 1.</summary>
    protected float LengthFactor => Maths.Clamp(Lengh / 30, 0.05f, 1);

    protected override void OnCreated()
    {
        line = Host.GetOrAdd<LineStrip>();
        line.WorldSpace = false;
    }

    protected override void OnStep()
    {
        if (TargetOptional != null)
        {
            Lengh = Vector3.Distance(Transform.Position, TargetOptional.Transform.Position);
            Transform.LookAt(TargetOptional.Transform.Position);
            Transform.Turn(new(AltRotation, -90, 0));
        }

        Size = Math.Max(Size, 2);
        if (points.Length != Size)
            points = new Vector3[Size];

        line.StartWidth = line.EndWidth = BeginStep();
        var half = Size / 2f;
        for (var i = 0; i < Size; i++)
        {
            var fromMiddle = (i - half) / half;
            var swing = SwingAt(i) * (1 - fromMiddle * fromMiddle);
            points[i] = new(i * Lengh / (Size - 1), swing.X, swing.Y);
        }

        line.SetPoints(points);
    }

    /// <returns>The width for this step.</returns>
    protected abstract float BeginStep();

    /// <summary>How far a point is off the axis in y and z. It is asked for each point in turn.</summary>
    protected abstract Vector2 SwingAt(int point);
}
