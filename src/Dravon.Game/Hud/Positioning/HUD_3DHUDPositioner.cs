namespace Dravon;

/// <summary>Holds its object before the HUD camera, at one point of the screen and at one share of its size.</summary>
/// <remarks>That camera is on the object "3DHUDCamera", and must look along z from z = 0.</remarks>
public class HUD_3DHUDPositioner : Script
{
    public enum LCR
    {
        Left,
        Centre,
        Right,
    }

    public enum TMB
    {
        Top,
        Middle,
        Bottom,
    }

    public enum NormalisedScaleAxis
    {
        Horizontal,
        Vertical,
    }

    /// <summary>Shares of the screen, from its top left corner.</summary>
    public float NormalisedPositionX, NormalisedPositionY;

    /// <summary>The share of the screen's width or height that the object covers.</summary>
    public float NormalisedScale;

    public NormalisedScaleAxis NormaliseScaleAxis;
    public bool ScaleZToo;
    public float ZOffset;

    /// <summary>The side of the object that lies on the point.</summary>
    public LCR PositioningLCR = LCR.Centre;

    public TMB PositioningTMB = TMB.Middle;

    /// <summary>For right-handed players, then for left-handed ones. They replace the settings above.</summary>
    public List<HUDPositionSettings> Layouts = [];

    /// <summary>-1 for the one that the player has chosen.</summary>
    public int ForcedLayout = -1;

    public bool DebugForceUpdate;

    /// <summary>Which stages a placement goes through.</summary>
    public bool ForcedUpdate_InitialiseLayout = true, ForcedUpdate_UpdateAnchors = true;

    public bool ForcedUpdate_UpdateScreenPosition = true;

    /// <summary>Its owner calls <see cref="ForcedUpdate"/>.</summary>
    public bool ManualUpdate;

    static Camera? hudCamera;

    /// <summary>In the object's own space, so that it does not matter where it stood when it was measured.</summary>
    Box hudBounds;

    bool foundHUDBounds;
    Vector3 boundsOffset;
    Vector2 anchorPosition;
    Placement placed;

    int CurrentLayoutID =>
        ForcedLayout >= 0 ? ForcedLayout : HUDManager.Instance.Alive?.LeftHandOn == true ? 1 : 0;

    Placement Wanted => new(
        Window.Width, Window.Height, NormalisedPositionX, NormalisedPositionY, NormalisedScale, PositioningLCR,
        PositioningTMB, CurrentLayoutID);

    protected override void OnStarted()
    {
        placed = default;
        Host.SetLayer((int)Layers.User_HUD, below: true);
    }

    protected override void OnStep()
    {
        if (!ManualUpdate)
            ForcedUpdate();
    }

    /// <returns>Null while no scene has one.</returns>
    public static Camera? GetHUDCamera() =>
        hudCamera = hudCamera.Alive ?? SceneObject.Named("3DHUDCamera").Alive?.Below<Camera>();

    /// <summary>Places the object now, if anything has changed.</summary>
    public void ForcedUpdate()
    {
        if (!HUDNeedsUpdate())
            return;

        if (ForcedUpdate_InitialiseLayout)
            InitialiseLayout(-1);
        if (ForcedUpdate_UpdateAnchors)
            UpdateAnchors();
        if (ForcedUpdate_UpdateScreenPosition)
            UpdateHUDScreenPosition();
    }

    public virtual bool HUDNeedsUpdate() => DebugForceUpdate || Wanted != placed;

    /// <param name="useForcedLayout">Holds from now on; -1 changes nothing.</param>
    public void InitialiseLayout(int useForcedLayout)
    {
        if (useForcedLayout >= 0)
            ForcedLayout = useForcedLayout;
        if (Layouts.Count == 0)
            return;

        var layout = Layouts[CurrentLayoutID < Layouts.Count ? CurrentLayoutID : 0];
        (PositioningLCR, PositioningTMB) = (layout.PositioningLCR, layout.PositioningTMB);
        (NormalisedPositionX, NormalisedPositionY) = (layout.NormalisedPositionX, layout.NormalisedPositionY);
        NormalisedScale = layout.NormalisedScale;
    }

    /// <summary>A renderer with "Bounds" in its name stands for all; "HUDBoundsIgnore" leaves one out.</summary>
    public void CalculateHUDBounds()
    {
        if (!Matrix4x4.Invert(Transform.LocalToWorld, out var toOwn))
            return;

        using var renderers = new Scratch<Renderer>();
        Host.AllBelow(renderers.List);
        foreach (var renderer in renderers.List)
        {
            foundHUDBounds = true;
            if (renderer.Host.Name.Contains("HUDBoundsIgnore"))
                continue;

            var box = renderer.Bounds.Transformed(toOwn);
            if (renderer.Host.Name.Contains("Bounds"))
            {
                (hudBounds, boundsOffset) = (box, renderer.Transform.LocalPosition);
                return;
            }

            hudBounds.Enclose(box);
        }
    }

    public void UpdateAnchors()
    {
        var side = new Vector2(LCR.Centre - PositioningLCR, PositioningTMB - TMB.Middle);
        anchorPosition = side * hudBounds.Extents.XY - boundsOffset.XY;
    }

    public virtual void UpdateHUDScreenPosition()
    {
        if (GetHUDCamera().Alive is not { } camera)
            return;

        placed = Wanted;
        if (!foundHUDBounds)
        {
            CalculateHUDBounds();
            UpdateAnchors();
        }

        var depth = ZOffset + (camera.Near + camera.Far) / 2;
        var worldTopLeft = camera.ScreenToWorld(new Vector3(0, Window.Height, depth)).XY;
        var worldBottomRight = camera.ScreenToWorld(new Vector3(Window.Width, 0, depth)).XY;
        var span = worldBottomRight - worldTopLeft;
        var scale = ScaleToCover(Vector2.Abs(span));
        if (foundHUDBounds)
            Transform.LocalScale = new Vector3(scale, scale, ScaleZToo ? scale : 1);

        var point = worldTopLeft + span * new Vector2(NormalisedPositionX, NormalisedPositionY);
        Transform.Position = (point + anchorPosition * scale).WithZ(depth);
    }

    /// <summary>In pixels from the bottom left.</summary>
    public Vector3 ScreenPos() => OnScreen(Vector3.Zero);

    /// <param name="topLeft">In pixels from the top left.</param>
    /// <param name="size">Both sides are negative.</param>
    public void GetScreenPositions(out Vector3 topLeft, out Vector3 size)
    {
        var (min, max) = (OnScreen(hudBounds.Min), OnScreen(hudBounds.Max));
        (topLeft, size) = (min with { Y = Window.Height - max.Y }, min - max);
    }

    Vector3 OnScreen(Vector3 ownPoint) => GetHUDCamera().Alive?.WorldToScreen(Transform.ToWorld(ownPoint)) ?? default;

    float ScaleToCover(Vector2 visible)
    {
        var (room, size) = NormaliseScaleAxis == NormalisedScaleAxis.Horizontal
            ? (visible.X, hudBounds.Size.X)
            : (visible.Y, hudBounds.Size.Y);
        return size > 0 ? room * NormalisedScale / size : 1;
    }

    /// <summary>All that a placement depends on.</summary>
    readonly record struct Placement(
        int ScreenWidth, int ScreenHeight, float X, float Y, float Scale, LCR Across, TMB Down, int LayoutID);
}
