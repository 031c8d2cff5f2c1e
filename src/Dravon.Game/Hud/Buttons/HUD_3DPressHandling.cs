namespace Dravon;

/// <summary>A 3D button that keeps its press while the finger strays. The fight ignores a finger that is over one.</summary>
public sealed class HUD_3DPressHandling : HUD_PressBase
{
    static readonly HashSet<HUD_PressBase> Hovered = [];
    static readonly Colour Brighter = new(0.2f, 0.2f, 0.2f, 0);

    public string ButtonFailRange = "ButtonFail", ButtonSuccessRange = "ButtonSuccess";

    /// <summary>While it is pressed its frame shows the sprite's "_Down" twin, and these two borders light up.</summary>
    public bool UpdateBorders;

    public UIBorder? BorderPressed0, BorderPressed1;

    HUD_BorderDrawer? hudBorder;
    string hudBorderUp = "";
    Colour up0, up1;

    public event Action<HUD_3DPressHandling>? OnClickEvent, OnClickRightEvent, OnReleaseEvent, OnLeaveEvent, OnSwipeEvent;

    protected override HashSet<HUD_PressBase> MouseOverList => Hovered;

    public static bool MouseOverButton() => Hovered.Count > 0;

    protected override void OnStarted()
    {
        hudBorder = UpdateBorders ? Get<HUD_BorderDrawer>() : null;
        hudBorderUp = hudBorder.Alive?.AtlasSprite ?? "";
        (up0, up1) = (BorderPressed0.Alive?.Colour ?? default, BorderPressed1.Alive?.Colour ?? default);
        base.OnStarted();
    }

    protected override void OnStep()
    {
        base.OnStep();
        if (MouseInPressRect && InputManager.TouchBegan(1))
            OnClickRight();
    }

    protected override void OnDestroyed() => ResetAllEvents();

    public void ResetAllEvents() => OnClickEvent = OnClickRightEvent = OnReleaseEvent = OnLeaveEvent = OnSwipeEvent = null;

    public void OnClick(bool sendClickEvent) => Press(sendClickEvent ? OnClickEvent : null);

    public void OnClickRight() => Press(OnClickRightEvent);

    public void OnRelease() => Lift(OnReleaseEvent, ButtonSuccessRange);

    public void OnLeave() => Lift(OnLeaveEvent, ButtonFailRange);

    public void OnSwipe() => OnSwipeEvent?.Invoke(this);

    protected override void OnTouchBegan() => OnClick(sendClickEvent: true);

    protected override void OnTouchLifted()
    {
        if (MouseInPressRect)
            OnRelease();
        else
            OnLeave();
    }

    protected override void OnEdgeCrossed()
    {
        if (MouseInPressRect)
            OnClick(sendClickEvent: false);
        else
            OnLeave();
    }

    void Press(Action<HUD_3DPressHandling>? listeners)
    {
        SetBorders(down: true);
        listeners?.Invoke(this);
        ResetReactionScale();
        ActivateRange(ButtonPressRange, ButtonOffRange);
    }

    void Lift(Action<HUD_3DPressHandling>? listeners, string range)
    {
        SetBorders(down: false);
        listeners?.Invoke(this);
        ActivateRange(range, ButtonOffRange, allowRetrigger: false);
    }

    void SetBorders(bool down)
    {
        if (!UpdateBorders)
            return;

        hudBorder.Alive?.AtlasSprite = down ? $"{hudBorderUp}_Down" : hudBorderUp;
        BorderPressed0.Alive?.Colour = down ? up0 + Brighter : up0;
        BorderPressed1.Alive?.Colour = down ? up1 + Brighter : up1;
    }
}
