namespace Dravon;

/// <summary>A button of the 3D HUD: it finds the first finger itself, and shows its state by a timeline's ranges.</summary>
public abstract class HUD_PressBase : Script, IPauseable
{
    /// <summary>The template of what reacts; it has the timeline.</summary>
    public SceneObject? PressReactPrefab;

    /// <summary>Its bounds are the area that can be pressed.</summary>
    public Renderer? PressExtentsObject;

    public string ButtonPressRange = "ButtonPress", ButtonOffRange = "ButtonOff";
    public bool DisableOnPause = true;

    SceneObject? pressReactObj;
    bool isPaused;

    [Runtime]
    protected TimelineController? PressReactTimeline { get; set; }

    /// <summary>The touch that is down began on the button.</summary>
    [Runtime]
    protected bool ButtonPressedOnTarget { get; set; }

    protected bool MouseInPressRect { get; private set; }

    /// <summary>The buttons of its kind that the finger is over.</summary>
    protected abstract HashSet<HUD_PressBase> MouseOverList { get; }

    protected override void OnStarted()
    {
        if (PressReactPrefab == null)
            return;

        pressReactObj = PressReactPrefab.Copy(Host);
        pressReactObj.Transform.SetLocal(Vector3.Zero, Quaternion.Identity, Vector3.One);
        PressReactTimeline = pressReactObj.Get<TimelineController>();
        ForceDeactivate();
    }

    protected override void OnStep()
    {
        if (isPaused)
            return;

        var wasInside = MouseInPressRect;
        SetHovered(PressRect().Contains(InputManager.TouchPosition(0).XY));
        if (InputManager.TouchBegan(0))
        {
            ButtonPressedOnTarget = MouseInPressRect;
            if (MouseInPressRect)
                OnTouchBegan();
        }
        else if (ButtonPressedOnTarget && !InputManager.TouchActive(0))
        {
            OnTouchLifted();
            ButtonPressedOnTarget = false;
        }
        else if (ButtonPressedOnTarget && wasInside != MouseInPressRect)
        {
            OnEdgeCrossed();
        }
    }

    protected override void OnDisabled() => SetHovered(false);

    public void OnPause(bool doPause)
    {
        isPaused = doPause;
        if (DisableOnPause)
            Host.Active = !doPause;
    }

    public void ForceDeactivate() => ActivateRange(ButtonOffRange);

    public void ActivateRange(string range, string fallbackRange = "", bool allowRetrigger = true)
    {
        var wanted = range != "" ? range : fallbackRange;
        if (PressReactTimeline != null && (allowRetrigger || PressReactTimeline.ActiveRange?.Identifier != wanted))
            PressReactTimeline.PlayRange(wanted);
    }

    protected abstract void OnTouchBegan();

    protected abstract void OnTouchLifted();

    protected abstract void OnEdgeCrossed();

    protected void ResetReactionScale() => pressReactObj.Alive?.Transform.LocalScale = Vector3.One;

    /// <summary>In pixels from the bottom left.</summary>
    Rect PressRect()
    {
        if (PressExtentsObject == null || HUD_3DHUDPositioner.GetHUDCamera().Alive is not { } camera)
            return default;

        var box = PressExtentsObject.Bounds;
        var (min, max) = (camera.WorldToScreen(box.Min).XY, camera.WorldToScreen(box.Max).XY);
        return new(min, max - min);
    }

    void SetHovered(bool hovered)
    {
        MouseInPressRect = hovered;
        if (hovered)
            MouseOverList.Add(this);
        else
            MouseOverList.Remove(this);
    }
}
