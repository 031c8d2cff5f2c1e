namespace Dravon;

/// <summary>Slides its object on, and puts it back whenever it would pass the cutoff along any axis.</summary>
public sealed class MeshMover : Script
{
    const float LongestStep = 0.05f;

    /// <summary>A second's way.</summary>
    public Vector3 Direction;

    public Vector3 CutoffPosition, StartPosition;
    public bool ClampDeltaTime;

    protected override void OnStep()
    {
        var seconds = ClampDeltaTime ? MathF.Min(Clock.Delta, LongestStep) : Clock.Delta;
        var next = Transform.LocalPosition + Direction * seconds;
        Transform.LocalPosition = Vector3.GreaterThanAny(next, CutoffPosition) ? StartPosition : next;
    }
}
