namespace Dravon;

/// <summary>Stretches a square of side 1 over the view of the HUD's camera, upside down.</summary>
public sealed class HUD_ScaleToScreen : Script
{
    protected override void OnEnabled() => Stretch();

    /// <remarks>The window may change its shape meanwhile.</remarks>
    protected override void OnStep() => Stretch();

    void Stretch()
    {
        if (HUD_3DHUDPositioner.GetHUDCamera().Alive is not { } camera)
            return;

        var depth = (camera.Near + camera.Far) / 2;
        var topLeft = camera.ScreenToWorld(new Vector3(0, Window.Height, depth));
        var bottomRight = camera.ScreenToWorld(new Vector3(Window.Width, 0, depth));
        Transform.LocalScale = (bottomRight - topLeft) with { Z = 1 };
    }
}
