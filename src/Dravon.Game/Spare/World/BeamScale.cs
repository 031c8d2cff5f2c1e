namespace Dravon;

/// <summary>Stretches a beam as far as its target lies along x, and lets its width throb.</summary>
public sealed class BeamScale : Script
{
    public SceneObject? Target;

    /// <summary>In radians a step.</summary>
    public float TraceWidthPulseSpeed = 0.3f;

    /// <summary>It is two to three times as wide as this.</summary>
    public float Scale;

    int life;

    protected override void OnStep()
    {
        var width = Scale * (2.5f + MathF.Sin(++life * TraceWidthPulseSpeed) / 2);
        if (Target != null)
            Transform.LocalScale = new(width, Target.Transform.LocalPosition.X, width);
    }
}
