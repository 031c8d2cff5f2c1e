namespace Dravon;

/// <summary>An element around one child that takes touches. Its root tells it of them.</summary>
/// <remarks>Positions are measured from the control's top left corner, y downward.</remarks>
public class UIControl : UIElement
{
    public enum StateType { Normal, Disabled, Focus, Pressed }

    static readonly List<UIControl> Neighbours = [];

    readonly UIElement?[] slot = new UIElement?[1];
    UICollisionPlane? planeCollider;
    UIRoot? listeningTo;

    public UIControl() => ClipContents = true;

    public int TabIndex { get; set => Set(ref field, value); }

    /// <summary>Pressed while touched, then in focus until another control of the same panel is touched.</summary>
    [Runtime]
    public StateType State { get; set; }

    /// <summary>Setting it moves no object: see <see cref="AddChild"/>.</summary>
    [Runtime]
    public UIElement? Child { get => slot[0]; set => slot[0] = value; }

    public override UIElement?[] Children => slot;

    public virtual bool HandlesScrolling() => false;

    /// <summary>Whether a scroll viewer under the finger may take the touch away from this control.</summary>
    public virtual bool CanRaycastThrough() => true;

    /// <summary>The finger has come down.</summary>
    public virtual void OnClick(Vector2 clickPosition) => State = StateType.Pressed;

    /// <summary>Comes in every step while the finger stays down, whether it moves or not.</summary>
    public virtual void OnDrag(Vector2 dragPosition)
    {
    }

    /// <summary>The finger has lifted on the control.</summary>
    public virtual void OnRelease(Vector2 releasePosition) => TakeFocus();

    /// <summary>The finger has lifted elsewhere, or a scroll viewer has taken it.</summary>
    public virtual void OnLeave(Vector2 releasePosition) => TakeFocus();

    /// <summary>Replaces the child. Only its element is destroyed: its object is the caller's to remove.</summary>
    public override void AddChild(UIElement? childToAdd)
    {
        if (childToAdd == null)
            return;

        if (Child != childToAdd)
            Destroy(Child);

        Adopt(childToAdd);
        Child = childToAdd;
        base.AddChild(childToAdd);
    }

    public override void RemoveChild(UIElement? childToRemove)
    {
        if (childToRemove != null)
            ForgetChild(childToRemove);

        base.RemoveChild(childToRemove);
    }

    public override void RefreshParentChildRelationships()
    {
        base.RefreshParentChildRelationships();
        Child = FindOnlyChild(Child, activeOnly: false);
        UpdateColliderState();
        if (ReadFlag(CoreFlags.ActiveInHierarchy))
            ListenTo(Root);
    }

    public void UpdateColliderState() =>
        planeCollider.Alive?.Enabled = ReadFlag(CoreFlags.ActiveInHierarchy) && GetIsVisibleInHierarchy();

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
        planeCollider = Host.GetOrAdd<UICollisionPlane>();
        planeCollider.Element = this;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        UpdateColliderState();
        ListenTo(Root);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        UpdateColliderState();
        ListenTo(null);
    }

    protected override Size MeasureOverride(Size constraint)
    {
        if (Child == null)
            return Size.Zero;

        Child.Measure(constraint);
        return Child.DesiredSize;
    }

    protected override Size ArrangeOverride(Size arrangeSize)
    {
        Child.Alive?.Arrange(new(0, 0, arrangeSize.Width, arrangeSize.Height));
        return arrangeSize;
    }

    protected override void RenderOverride()
    {
        if (RenderDirty)
            planeCollider.Alive?.Cover(this);

        if (Child != null)
            RenderChildren();
    }

    private protected override void ForgetChild(UIElement child)
    {
        if (ReferenceEquals(child, Child))
            Child = null;

        base.ForgetChild(child);
    }

    void ListenTo(UIRoot? root)
    {
        if (root == listeningTo)
            return;

        listeningTo.Alive?.RemoveTouchEventsForElement(this, OnClick, OnRelease, OnLeave, OnDrag);
        listeningTo = root;
        listeningTo.Alive?.InstallTouchEventsForElement(this, OnClick, OnRelease, OnLeave, OnDrag);
    }

    void TakeFocus()
    {
        FindSelfOrAncestor<UIPanel>().Alive?.Host.AllBelow(Neighbours);
        foreach (var control in Neighbours)
        {
            if (control.State == StateType.Focus)
                control.State = StateType.Normal;
        }

        Neighbours.Clear();
        State = StateType.Focus;
    }

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIControl))
            return;

        Subscribe<UIControl>([nameof(ClipContents), nameof(ClipMethod)], InvalidateFlags.RenderRecursive);
        Subscribe<UIControl>(nameof(TabIndex), InvalidateFlags.Measure);
        Subscribe<UIControl>(nameof(Visibility), control => control.UpdateColliderState());
    }
}
