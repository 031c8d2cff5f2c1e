namespace Dravon;

// Measuring spreads upward, and only while desired sizes change. Rendering spreads downward.
public partial class UIElement
{
    [Flags]
    public enum InvalidateFlags
    {
        Measure = 1,
        Arrange = 2,
        Render = 4,
        RenderRecursive = 8,
        Mesh = 16,
        ParentMeasure = 32,
        ParentArrange = 64,
        ParentRender = 128,
    }

    [Runtime]
    public bool MeasureDirty
    {
        get => ReadFlag(CoreFlags.MeasureDirty);
        set => WriteFlag(CoreFlags.MeasureDirty, value);
    }

    [Runtime]
    public bool ArrangeDirty
    {
        get => ReadFlag(CoreFlags.ArrangeDirty);
        set => WriteFlag(CoreFlags.ArrangeDirty, value);
    }

    [Runtime]
    public bool RenderDirty
    {
        get => ReadFlag(CoreFlags.RenderDirty);
        set => WriteRenderFlag(CoreFlags.RenderDirty, value);
    }

    /// <summary>Cannot be changed on an element without a mesh.</summary>
    [Runtime]
    public bool MeshDirty
    {
        get => ReadFlag(CoreFlags.MeshDirty);
        set
        {
            if (HasMesh)
                WriteRenderFlag(CoreFlags.MeshDirty, value);
        }
    }

    [Runtime]
    public bool NeverMeasured
    {
        get => ReadFlag(CoreFlags.NeverMeasured);
        set => WriteFlag(CoreFlags.NeverMeasured, value);
    }

    [Runtime]
    public bool NeverArranged
    {
        get => ReadFlag(CoreFlags.NeverArranged);
        set => WriteFlag(CoreFlags.NeverArranged, value);
    }

    [Runtime]
    public bool MeasureInProgress
    {
        get => ReadFlag(CoreFlags.MeasureInProgress);
        set => WriteFlag(CoreFlags.MeasureInProgress, value);
    }

    [Runtime]
    public bool ArrangeInProgress
    {
        get => ReadFlag(CoreFlags.ArrangeInProgress);
        set => WriteFlag(CoreFlags.ArrangeInProgress, value);
    }

    public bool IsMeasureValid => !MeasureDirty;

    public bool IsArrangeValid => !ArrangeDirty;

    public bool IsRenderValid => !RenderDirty;

    /// <summary>The element's place in its root's measure queue, while it waits there.</summary>
    internal LinkedListNode<UIElement>? MeasureQueueNode { get; private set; }

    internal LinkedListNode<UIElement>? ArrangeQueueNode { get; private set; }

    public void Invalidate(InvalidateFlags flags)
    {
        if ((flags & InvalidateFlags.Measure) != 0)
            InvalidateMeasure();

        if ((flags & InvalidateFlags.Arrange) != 0)
            InvalidateArrange();

        if ((flags & InvalidateFlags.Render) != 0)
            InvalidateRender();

        if ((flags & InvalidateFlags.RenderRecursive) != 0)
            InvalidateRenderRecursive();

        if ((flags & InvalidateFlags.Mesh) != 0)
            InvalidateMesh();

        if ((flags & InvalidateFlags.ParentMeasure) != 0)
            Parent.Alive?.InvalidateMeasure();

        if ((flags & InvalidateFlags.ParentArrange) != 0)
            Parent.Alive?.InvalidateArrange();

        if ((flags & InvalidateFlags.ParentRender) != 0)
            Parent.Alive?.InvalidateRender();

        RequestUpdate();
    }

    public void InvalidateMeasure()
    {
        MeasureDirty = true;
        if (NeverMeasured || Root == null)
            return; // the parent's pass will reach it

        if (MeasureQueueNode == null && ReadFlag(CoreFlags.ActiveInHierarchy))
            MeasureQueueNode = Enqueue(Root.MeasureQueue);

        Root.RequiresUpdate = true;
    }

    public void InvalidateArrange()
    {
        ArrangeDirty = true;
        if (NeverArranged || Root == null)
            return;

        if (ArrangeQueueNode == null && ReadFlag(CoreFlags.ActiveInHierarchy))
            ArrangeQueueNode = Enqueue(Root.ArrangeQueue);

        Root.RequiresUpdate = true;
    }

    public void InvalidateRender()
    {
        RenderDirty = true;
        RequestUpdate();
    }

    public void InvalidateMesh()
    {
        MeshDirty = true;
        RequestUpdate();
    }

    /// <summary>Has the whole subtree placed and clipped again.</summary>
    public virtual void InvalidateRenderRecursive()
    {
        InvalidateRender();
        MarkChildrenForRender(recursive: true);
    }

    /// <summary>Outside a clipping ancestor, only the Render bit of <paramref name="flags"/> counts.</summary>
    public void InvalidateIfClipped(InvalidateFlags flags)
    {
        if (!IsClipped())
            flags &= InvalidateFlags.Render;

        if (flags != 0)
            Invalidate(flags);
    }

    /// <summary>Invalidates every element of the subtree, the inactive ones too.</summary>
    public void InvalidateRecursive(InvalidateFlags flags, bool refreshRelationships = false) =>
        InvalidateSubtree(Transform, flags, refreshRelationships);

    /// <summary>A child was measured on its own and wants another size now.</summary>
    public virtual void OnChildDesiredSizeChanged(UIElement child)
    {
        if (!MeasureInProgress)
            InvalidateMeasure();
    }

    internal void LeaveMeasureQueue()
    {
        if (MeasureQueueNode == null)
            return;

        LinkedListPool<UIElement>.Push(MeasureQueueNode);
        MeasureQueueNode = null;
    }

    internal void LeaveArrangeQueue()
    {
        if (ArrangeQueueNode == null)
            return;

        LinkedListPool<UIElement>.Push(ArrangeQueueNode);
        ArrangeQueueNode = null;
    }

    void LeaveQueues()
    {
        LeaveMeasureQueue();
        LeaveArrangeQueue();
    }

    LinkedListNode<UIElement> Enqueue(LinkedList<UIElement> queue)
    {
        var node = LinkedListPool<UIElement>.Pop(this);
        queue.AddLast(node);
        return node;
    }

    void RequestUpdate() => Root.Alive?.RequiresUpdate = true;

    /// <summary>Setting a flag also lays the trail by which the render pass finds the element.</summary>
    void WriteRenderFlag(CoreFlags flag, bool value)
    {
        WriteFlag(flag, value);
        if (!value)
            return;

        for (var above = Parent; above != null && !above.ReadFlag(CoreFlags.DirtyBelow); above = above.Parent)
            above.WriteFlag(CoreFlags.DirtyBelow, true);
    }

    // Lays no trail: what is scrolled out of sight keeps its marks, and costs nothing until it comes back.
    void MarkChildrenForRender(bool recursive)
    {
        foreach (var child in Children)
        {
            if (child == null)
                continue;

            child.WriteFlag(CoreFlags.RenderDirty, true);
            if (recursive)
                child.MarkChildrenForRender(recursive);
        }
    }

    bool IsClipped()
    {
        for (var above = Parent; above != null; above = above.Parent)
        {
            if (above.ClipContents)
                return true;

            if (above is UIRoot { Passthrough: true })
                return false;
        }

        return false;
    }

    static void InvalidateSubtree(Transform node, InvalidateFlags flags, bool refreshRelationships)
    {
        var element = node.Get<UIElement>();
        if (element != null)
        {
            if (refreshRelationships)
                element.RefreshParentChildRelationships();

            element.Invalidate(flags);
        }

        for (var i = 0; i < node.ChildCount; i++)
            InvalidateSubtree(node.Child(i), flags, refreshRelationships);
    }
}
