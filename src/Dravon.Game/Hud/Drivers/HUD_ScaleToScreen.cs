namespace Dravon;

/// <summary>Stretches a square of side 1 over the view of the HUD's camera, upside down.</summary>
public sealed class HUD_ScaleToScreen : Script
{
    /// <remarks>Each time it is shown, for the window may have another shape by now.</remarks>
    protected override void OnEnabled()
    {
        if (HUD_3DHUDPositioner.GetHUDCamera().Alive is not { } camera)
            return;

        var depth = (camera.Near + camera.Far) / 2;
        var topLeft = camera.ScreenToWorld(new Vector3(0, Window.Height, depth));
        var bottomRight = camera.ScreenToWorld(new Vector3(Window.Width, 0, depth));
        Transform.LocalScale = (bottomRight - topLeft) with { Z = 1 };
    }
}
