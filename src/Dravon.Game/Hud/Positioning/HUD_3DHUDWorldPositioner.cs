namespace Dravon;

/// <summary>Holds its object in the HUD over a point of the world.</summary>
public sealed class HUD_3DHUDWorldPositioner : HUD_3DHUDPositioner
{
    public Vector3 WorldTargetPosition;

    /// <summary>If set, the point follows it, at <see cref="WorldTargetAdjust"/> from it.</summary>
    public Transform? TrackObject;

    public Vector3 WorldTargetAdjust;

    /// <summary>In shares of the screen, downwards.</summary>
    public Vector3 ScreenPosAdjust;

    public bool ClampToScreenEdges;
    public float ScreenEdgeSafeFrameNormalised = 0.05f;
    public bool PointToTargetIfClamped;
    public bool AutoUpdateFromWorldPos = true;

    public void Reset() => ScreenPosAdjust = WorldTargetAdjust = Vector3.Zero;

    /// <summary>Either camera may have moved.</summary>
    public override bool HUDNeedsUpdate() => true;

    /// <param name="autoUpdate">Whether it stays over that point when the view moves.</param>
    public void SetWorldTargetPositionAndUpdate(Vector3 worldPoint, bool autoUpdate)
    {
        (WorldTargetPosition, AutoUpdateFromWorldPos) = (worldPoint, true);
        UpdateHUDScreenPosition();
        AutoUpdateFromWorldPos = autoUpdate;
    }

    public override void UpdateHUDScreenPosition()
    {
        if (AutoUpdateFromWorldPos)
            UpdateScreenFromWorldPosition();
        base.UpdateHUDScreenPosition();
    }

    public void UpdateScreenFromWorldPosition()
    {
        if (CameraManager.GetMainCamera().Alive is not { } camera)
            return;

        if (TrackObject != null)
            WorldTargetPosition = TrackObject.Position + WorldTargetAdjust;

        // Projected from behind the camera a point would come out on the wrong side.
        var eye = camera.Transform;
        var behind = MathF.Min(Vector3.Dot(eye.Forward, WorldTargetPosition - eye.Position), 0);
        var pixel = camera.WorldToScreen(WorldTargetPosition - eye.Forward * (behind * 1.5f));
        var point = new Vector2(pixel.X / Window.Width, 1 - pixel.Y / Window.Height) + ScreenPosAdjust.XY;
        if (ClampToScreenEdges)
            point = KeepInside(point);
        (NormalisedPositionX, NormalisedPositionY) = (point.X, point.Y);
    }

    Vector2 KeepInside(Vector2 point)
    {
        var frame = new Vector2(ScreenEdgeSafeFrameNormalised);
        var inside = Vector2.Clamp(point, frame, Vector2.One - frame);
        var beyond = point - inside;
        var points = PointToTargetIfClamped && beyond != Vector2.Zero;
        var angle = points ? MathF.Atan2(beyond.X, beyond.Y) * Maths.RadToDeg + 180 : 0;
        Transform.LocalEulerAngles = new Vector3(0, 0, angle);
        return inside;
    }
}
