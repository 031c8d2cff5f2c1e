namespace Dravon;

/// <summary>Scales its object by how much larger one renderer is than another.</summary>
public sealed class HUD_FitToText : Script
{
    public Renderer? FitToThisGO, BoundsGO;

    protected override void OnStep()
    {
        if (FitToThisGO == null || BoundsGO == null)
            return;

        var back = BoundsGO.Bounds.Size.XY;
        var scale = back.X == 0 || back.Y == 0 ? Vector2.Zero : FitToThisGO.Bounds.Size.XY / back;
        Transform.LocalScale = scale.WithZ(Transform.LocalScale.Z);
    }
}
