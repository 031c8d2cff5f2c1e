/*
 * Turns touches into press and release events and plays a named timeline range for each. A touch
 * goes to OnPress, which stops early without a press listener; lifting the finger or crossing the
 * edge goes to OnRelease, which has no such condition. A toggle also keeps ToggleDown and switches
 * off the others of its group.
 */
namespace Dravon;

/// <summary>A 3D button or toggle whose press ends as soon as the finger leaves it.</summary>
public sealed class HUD_PressHandlingSimple : HUD_PressBase
{
    /// <summary>
    /// Shared by all instances, which lets MouseOverButton answer without one.
    /// </summary>
    static readonly HashSet<HUD_PressBase> Hovered = [];

    public string ButtonReleaseRange = "ButtonRelease", ButtonToggleDownRange = "";
    public bool IsToggleType, ToggleDown;

    /// <summary>These come up when this one goes down.</summary>
    public List<HUD_PressHandlingSimple> ToggleGroup = [];

    /// <summary>For <see cref="ActiveStateObject"/>: when it cannot be chosen, and when it can.</summary>
    public List<Material> ActiveStateMaterials = [];

    public Renderer? ActiveStateObject;

    public event Action<HUD_PressHandlingSimple>? OnPressEvent, OnReleaseEvent;

    protected override HashSet<HUD_PressBase> MouseOverList => Hovered;

    public static bool MouseOverButton() => Hovered.Count > 0;

    protected override void OnStarted()
    {
        base.OnStarted();
        if (PressReactTimeline == null)
            PressReactTimeline = Host.Below<TimelineController>();
        // Looks at the listeners just this once; whoever subscribes later has to call
        // SetSelectableMaterialState as well.
        SetSelectableMaterialState(OnPressEvent != null);
    }

    public void ResetAllEvents()
    {
        OnPressEvent = OnReleaseEvent = null;
        ToggleButtonOff(bForceOff: false);
        SetSelectableMaterialState(false);
    }

    /// <summary>A button that nobody listens to does not react.</summary>
    public void OnPress(bool sendPressEvent)
    {
        ResetReactionScale();
        if (OnPressEvent == null)
            return;

        // Listeners run before the toggle flips, so they still see the old ToggleDown.
        if (sendPressEvent)
            OnPressEvent(this);
        if (IsToggleType)
            PressToggleButton();
        else if (sendPressEvent)
            ActivateRange(ButtonPressRange);
    }

    public void OnRelease()
    {
        ActivateRange(ButtonReleaseRange);
        OnReleaseEvent?.Invoke(this);
    }

    public void PressToggleButton()
    {
        ActivateRange(ToggleDown ? ButtonOffRange : ButtonToggleDownRange);
        // ToggleDown is still false here, so a group that lists this toggle too does not
        // deactivate it.
        if (!ToggleDown)
            ToggleGroup.ForEach(other => other.Alive?.ToggleButtonOff(bForceOff: false));
        ToggleDown = !ToggleDown;
    }

    public void ToggleButtonOff(bool bForceOff)
    {
        // A missing timeline or active range passes this test as well; only "Disabled" holds the
        // deactivation back.
        if ((ToggleDown || bForceOff) && PressReactTimeline.Alive?.ActiveRange?.Identifier != "Disabled")
            ForceDeactivate();
        ToggleDown = false;
    }

    public void SetSelectableMaterialState(bool isSelectable)
    {
        if (ActiveStateMaterials.Count > 1)
            ActiveStateObject.Alive?.SharedMaterial = ActiveStateMaterials[isSelectable ? 1 : 0];
    }

    protected override void OnTouchBegan() => OnPress(sendPressEvent: true);

    protected override void OnTouchLifted() => OnRelease();

    protected override void OnEdgeCrossed()
    {
        OnRelease();
        ButtonPressedOnTarget = false;
    }
}
