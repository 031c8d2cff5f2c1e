namespace Dravon;

public partial class UIElement
{
    /// <summary>The nearest element above in the scene; none outside a root's tree.</summary>
    [Runtime]
    public UIElement? Parent { get; set; }

    public UIRoot? Root { get; private set; }

    /// <summary>In the order of layout and drawing. An entry may be empty or destroyed.</summary>
    public virtual UIElement?[] Children => [];

    /// <summary>The element's number among all that are shown: at equal depth, a higher one lies on top.</summary>
    public int DrawOrder { get; private set; }

    /// <summary>Makes an element on an object of its own and adds it to <paramref name="parent"/>.</summary>
    public static T Create<T>(UIElement? parent)
        where T : UIElement, new()
    {
        var element = new SceneObject(typeof(T).Name).Add<T>();
        parent.Alive?.AddChild(element);
        return element;
    }

    public virtual bool HasChild(UIElement? element)
    {
        if (element == null)
            return false;

        foreach (var child in Children)
        {
            if (ReferenceEquals(child, element))
                return true;
        }

        return false;
    }

    public bool GetIsVisibleInHierarchy()
    {
        for (var element = this; element != null; element = element.Parent)
        {
            if (element.Visibility != VisibilityType.Visible)
                return false;
        }

        return true;
    }

    /// <summary>The nearest element of that class up the tree, this one first.</summary>
    public T? FindSelfOrAncestor<T>()
        where T : UIElement
    {
        for (var element = this; element != null; element = element.Parent)
        {
            if (element is T found)
                return found;
        }

        return null;
    }

    /// <summary>Finds parent, root and children again from the scene's tree.</summary>
    public virtual void RefreshParentChildRelationships()
    {
        MeasureDirty = true;
        var parent = UIUtility.FindParentElement(Transform.Parent.Alive?.Host);
        var root = parent == null ? null : parent.Root.Alive ?? FindRootFrom(parent.Transform);
        Parent = root == null ? null : parent;
        root = root.Alive ?? this as UIRoot;
        if (ReferenceEquals(root, Root))
            return;

        // Content names the layer once, at the root.
        if (root != null && (Host.Layer == 0 || Host.Layer == Root.Alive?.Layer))
            Host.Layer = root.Layer;

        LeaveQueues();
        Root = root;
    }

    /// <summary>Links a child whose object already stands below this element's.</summary>
    public virtual void AddChild(UIElement? childToAdd)
    {
        if (childToAdd == null)
            return;

        var wasVisible = childToAdd.GetIsVisibleInHierarchy();
        foreach (var element in childToAdd.Host.AllBelow<UIElement>())
            element.RefreshParentChildRelationships();

        if (childToAdd.GetIsVisibleInHierarchy() != wasVisible)
            childToAdd.OnVisibilityChangedRecursive(!wasVisible);

        childToAdd.ResetPrevPosition();
        childToAdd.TraverseApplyLayer();
        childToAdd.InvalidateRenderRecursive();
        RefreshParentChildRelationships();
        InvalidateMeasure();
        UIRoot.InvalidateDrawOrder();
    }

    /// <summary>Puts the child's object at the top of the scene.</summary>
    public virtual void RemoveChild(UIElement? childToRemove)
    {
        if (childToRemove == null)
            return;

        // What was off because of something above it stays off.
        childToRemove.Host.Active = childToRemove.Host.ActiveInHierarchy;
        childToRemove.Parent = null;
        childToRemove.Transform.SetParent(null, keepWorld: false);
        RefreshParentChildRelationships();
    }

    public virtual void DestroyChild(UIElement? childToDestroy)
    {
        if (childToDestroy == null)
            return;

        RemoveChild(childToDestroy);
        Destroy(childToDestroy.Host);
    }

    /// <param name="order">For each position, the index that its child had before.</param>
    public virtual void ReOrderChildren(int[]? order)
    {
        InvalidateArrange();
        UIRoot.InvalidateDrawOrder();
    }

    /// <summary>Moves the objects of this subtree that are on the root's previous layer to its present one.</summary>
    public void TraverseApplyLayer()
    {
        if (Root != null)
            MoveLayer(Transform, Root.PreviousLayer, Root.Layer);
    }

    /// <summary>Makes the element exactly one viewport large, or nothing at all while it is not shown.</summary>
    public void SetMinMaxFromScrollViewport(UIScrollViewer scrollViewer)
    {
        var shown = Host.Active && Visibility != VisibilityType.Collapsed;
        var page = shown ? scrollViewer.ViewportSize.ToVector() / UIManager.DefinitionScalar : Vector2.Zero;
        MinWidth = MaxWidth = page.X;
        MinHeight = MaxHeight = page.Y;
    }

    /// <returns>The next free number.</returns>
    internal int NumberForDrawing(int next)
    {
        if (!ReadFlag(CoreFlags.ActiveInHierarchy))
            return next;

        DrawOrder = next++;
        Get<Renderer>().Alive?.Order = DrawOrder;

        var children = Children;
        foreach (var child in children)
            next = child.Alive?.NumberForDrawing(next) ?? next;

        // A text has no children of its own, but the pictures in its lines stand below it.
        for (var i = 0; children.Length == 0 && i < Transform.ChildCount; i++)
            next = Transform.Child(i).Get<UIElement>().Alive?.NumberForDrawing(next) ?? next;

        return next;
    }

    /// <summary>Takes a child off the list, if it is on it, and leaves its object where it is.</summary>
    private protected virtual void ForgetChild(UIElement child) => InvalidateMeasure();

    /// <summary>Moves the child's object below this one, away from the element that held it.</summary>
    private protected void Adopt(UIElement child)
    {
        if (child.Parent != null && child.Parent != this)
            child.Parent.ForgetChild(child);

        child.Transform.SetParent(Transform, keepWorld: false);
    }

    private protected static void MoveLayer(Transform node, int from, int to)
    {
        if (from == to)
            return;

        if (node.Host.Layer == from)
            node.Host.Layer = to;

        for (var i = 0; i < node.ChildCount; i++)
            MoveLayer(node.Child(i), from, to);
    }

    static UIRoot? FindRootFrom(Transform? node)
    {
        for (; node != null; node = node.Parent)
        {
            var root = node.Get<UIRoot>();
            if (root != null && !(root.Passthrough && root.Parent != null))
                return root;
        }

        return null;
    }
}
