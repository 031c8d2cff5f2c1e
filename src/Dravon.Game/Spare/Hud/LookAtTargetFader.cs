namespace Dravon;

/// <summary>A fader that keeps the point that it fades towards.</summary>
public sealed class LookAtTargetFader : Fader
{
    public Vector3 Target { get; set; }
}
