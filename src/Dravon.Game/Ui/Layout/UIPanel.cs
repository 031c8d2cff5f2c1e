namespace Dravon;

/// <summary>
/// An element with a list of children, kept in step with the objects below it. Subclasses lay them out.
/// </summary>
public class UIPanel : UIElement
{
    static readonly List<UIElement> ReusableList = [];
    static readonly HashSet<UIElement> Listed = new(ReferenceEqualityComparer.Instance);

    UIElement[] children = [];

    /// <summary>Every change makes a new array, so it is safe to add and remove while walking this one.</summary>
    public override UIElement[] Children => children;

    public override void AddChild(UIElement? childToAdd) => InsertChild(children.Length, childToAdd);

    /// <summary>An element that is listed already moves to the new place.</summary>
    public void InsertChild(int insertIndex, UIElement? childToAdd)
    {
        if (childToAdd == null)
            return;

        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)insertIndex, (uint)children.Length, nameof(insertIndex));
        Adopt(childToAdd);
        var others = Without(childToAdd);
        insertIndex = Math.Min(insertIndex, others.Length);
        SetChildren([.. others.AsSpan(0, insertIndex), childToAdd, .. others.AsSpan(insertIndex)]);
        base.AddChild(childToAdd);
    }

    public override void RemoveChild(UIElement? childToRemove)
    {
        if (childToRemove != null)
            ForgetChild(childToRemove);

        base.RemoveChild(childToRemove);
    }

    public void DestroyChildElements()
    {
        // What came while the panel was switched off has not joined the list yet.
        RefreshParentChildRelationships();
        foreach (var child in children)
            DestroyChild(child);
    }

    public override void ReOrderChildren(int[]? order)
    {
        if (order != null)
            SetChildren(Permute(children, order));

        base.ReOrderChildren(order);
    }

    /// <summary>Drops children that have gone or moved away, and appends the active ones that are new.</summary>
    public override void RefreshParentChildRelationships()
    {
        base.RefreshParentChildRelationships();
        foreach (var child in children)
        {
            if (child != null && !HasMovedAway(child) && Listed.Add(child))
                ReusableList.Add(child);
        }

        var kept = ReusableList.Count;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var found = Transform.Child(i).Get<UIElement>();
            if (found != null && found.Host.Active && !Listed.Contains(found))
                ReusableList.Add(found);
        }

        if (kept != children.Length || kept != ReusableList.Count)
            SetChildren([.. ReusableList]);

        ReusableList.Clear();
        Listed.Clear();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
    }

    protected override void OnDestroyed()
    {
        children = [];
        base.OnDestroyed();
    }

    protected override void RenderOverride() => RenderChildren();

    /// <summary>The list has other children now, or the same in another order.</summary>
    protected virtual void OnChildListChanged()
    {
    }

    private protected override void ForgetChild(UIElement child)
    {
        SetChildren(Without(child));
        base.ForgetChild(child);
    }

    void SetChildren(UIElement[] next)
    {
        children = next;
        OnChildListChanged();
    }

    UIElement[] Without(UIElement child)
    {
        var index = Array.IndexOf(children, child);
        return index < 0 ? children : [.. children.AsSpan(0, index), .. children.AsSpan(index + 1)];
    }

    bool HasMovedAway(UIElement child)
    {
        var above = child.Transform.Parent;
        if (above == Transform)
            return false;

        var holder = UIUtility.FindParentElement(above.Alive?.Host);
        return holder != null && holder != this;
    }

    /// <summary>A position for which the order is too short, or names no child, gets what is left there.</summary>
    static UIElement[] Permute(UIElement[] before, int[] order)
    {
        UIElement[] after = [.. before];
        for (var position = 0; position < Math.Min(order.Length, before.Length); position++)
        {
            if ((uint)order[position] >= before.Length)
                continue;

            var present = Array.IndexOf(after, before[order[position]]);
            (after[position], after[present]) = (after[present], after[position]);
        }

        return after;
    }

    static void RegisterPropertyChangedSubscribers()
    {
        if (FirstRegistration(PropertyChangedSubscriberFlags.UIPanel))
            Subscribe<UIPanel>([nameof(ClipContents), nameof(ClipMethod)], InvalidateFlags.RenderRecursive);
    }
}
