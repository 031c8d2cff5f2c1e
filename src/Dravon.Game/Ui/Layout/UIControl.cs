namespace Dravon;

/// <summary>An element around one child that takes touches. Its root tells it of them.</summary>
/// <remarks>Positions are measured from the control's top left corner, y downward.</remarks>
public class UIControl : UIWrapper
{
    public enum StateType { Normal, Disabled, Focus, Pressed }

    static readonly List<UIControl> Neighbours = [];

    UICollisionPlane? planeCollider;
    UIRoot? listeningTo;

    public UIControl() => ClipContents = true;

    public int TabIndex { get; set => Set(ref field, value); }

    /// <summary>Pressed while touched, then in focus until another control of the same panel is touched.</summary>
    [Runtime]
    public StateType State { get; set; }

    private protected override bool KeepsInactiveChild => true;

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

    public override void RefreshParentChildRelationships()
    {
        base.RefreshParentChildRelationships();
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

    protected override void RenderOverride()
    {
        if (RenderDirty)
            planeCollider.Alive?.Cover(this);

        if (Child != null)
            RenderChildren();
    }

    /// <summary>Its object is the caller's to remove.</summary>
    private protected override void DestroyReplaced(UIElement child) => Destroy(child);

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
