namespace Dravon;

/// <summary>The control that screens attach their actions to. Most actions belong on its release.</summary>
public class UIButton : UIControl
{
    const float SidewaysDistance = 24;
    const string Down = " down";

    UIBorder? pressedBorder;
    bool inPressureTouch, mayBecomeLong;
    bool held;
    Vector2 pressedAt;

    /// <summary>The finger has come down on the button.</summary>
    public event Action<UIControl>? OnClickEvent;

    /// <summary>The finger has lifted on the button. This comes after a long click too.</summary>
    public event Action<UIControl>? OnReleaseEvent;

    /// <summary>The finger has lifted elsewhere or unheard, a scroll viewer has taken it, or the button has gone.</summary>
    public event Action<UIControl>? OnLeaveEvent;

    public event Action<UIControl>? OnLongClickEvent;

    /// <summary>The finger presses hard. Neither release nor leave follows.</summary>
    public event Action<UIControl>? OnPressureTouchEvent;

    public float LongClickTime { get; set; } = 1;

    /// <summary>A finger that goes sideways, where no list scrolls, need not wait for the long click.</summary>
    public bool LongClickSideways { get; set; }

    /// <summary>Free for the screen, such as the index of the item that the button stands for.</summary>
    public int UserData { get; set; }

    /// <summary>For what goes one step further with each click. On other buttons a double click is one click.</summary>
    public bool TakesEveryClick { get; set; }

    /// <summary>Its name, for a button without words. It shows while the pointer rests there.</summary>
    [Runtime]
    public Func<string>? Hint { get; set; }

    /// <summary>It answers to Enter and Space, whatever else its dialog offers, and also without one.</summary>
    public bool SaysYes { get; set; }

    /// <summary>While pressed, the first border below shows its sprite's " down" twin.</summary>
    public bool UpdateBorder { get; set; }

    /// <summary>A disabled button swallows touches.</summary>
    public bool Disabled { get; set => Set(ref field, value); }

    /// <summary>Lets a disabled button work all the same.</summary>
    public bool OperateDisabled { get; set => Set(ref field, value); }

    /// <summary>Nobody listens yet, as while its dialog comes in. One without a child only catches touches, as for a view.</summary>
    public bool IsDeaf => Child != null && OnClickEvent == null && OnReleaseEvent == null;

    public bool IgnoresTouches => Disabled && !OperateDisabled;

    public static bool GetHasPressureTouch() =>
        Input.PressureSupported && Input.Touches is [var touch] && touch.Pressure >= (touch.MaxPressure + 1) * 0.5f;

    public bool IsPressureTouchCapable() => Input.PressureSupported;

    public override void OnClick(Vector2 clickPosition)
    {
        if (IgnoresTouches)
            return;

        (held, pressedAt) = (true, clickPosition);
        mayBecomeLong = true;
        inPressureTouch = false;
        base.OnClick(clickPosition);
        UpdateDisplayState(pressed: true);
        OnClickEvent?.Invoke(this);
    }

    public override void OnDrag(Vector2 dragPosition)
    {
        base.OnDrag(dragPosition);
        var moved = Vector2.Abs(dragPosition - pressedAt);
        if (!LongClickSideways || !mayBecomeLong
            || moved.X < MathF.Max(moved.Y, UIUtility.AdjustForDefinition(SidewaysDistance)))
            return;

        mayBecomeLong = false;
        OnLongClickEvent?.Invoke(this);
    }

    public override void OnRelease(Vector2 releasePosition)
    {
        if (!IgnoresTouches)
            base.OnRelease(releasePosition);

        EndTouch(OnReleaseEvent);
    }

    public override void OnLeave(Vector2 releasePosition)
    {
        if (!IgnoresTouches)
            base.OnLeave(releasePosition);

        EndTouch(OnLeaveEvent);
    }

    public void UpdateDisplayState(bool pressed)
    {
        // By the time the button is disabled its border may be off too, and must still get its look back.
        if (pressed)
            pressedBorder = UpdateBorder ? Host.Below<UIBorder>(inactive: false) : null;

        if (pressedBorder == null || pressedBorder.AtlasSprite.EndsWith(Down, StringComparison.Ordinal) == pressed)
            return;

        var sprite = pressedBorder.AtlasSprite;
        pressedBorder.AtlasSprite = pressed ? sprite + Down : sprite[..^Down.Length];
    }

    public override void ResetAllEvents() =>
        OnClickEvent = OnReleaseEvent = OnLeaveEvent = OnLongClickEvent = OnPressureTouchEvent = null;

    protected override void OnStep()
    {
        // The release is not delivered while control events are off, or when a screen has taken the touch.
        if (held && !InputManager.TouchActive(0))
            EndTouch(OnLeaveEvent);

        if (!mayBecomeLong)
            return;

        if (OnLongClickEvent != null && Press.HeldSeconds > LongClickTime)
        {
            mayBecomeLong = false;
            OnLongClickEvent(this);
        }
        else if (OnPressureTouchEvent != null && GetHasPressureTouch())
        {
            mayBecomeLong = false;
            inPressureTouch = true;
            OnPressureTouchEvent(this);
        }
    }

    protected override void OnDisabled()
    {
        if (held && !GameLoop.Quitting)
            EndTouch(OnLeaveEvent);
        else
            LetGo();
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        ResetAllEvents();
        base.OnDestroyed();
    }

    void EndTouch(Action<UIControl>? handlers)
    {
        LetGo();
        if (IgnoresTouches)
            return;

        UpdateDisplayState(pressed: false);
        if (!inPressureTouch)
            handlers?.Invoke(this);

        inPressureTouch = false;
    }

    void LetGo()
    {
        held = false;
        mayBecomeLong = false;
        if (State != StateType.Pressed)
            return;

        State = StateType.Normal;
        UpdateDisplayState(pressed: false);
    }
}
