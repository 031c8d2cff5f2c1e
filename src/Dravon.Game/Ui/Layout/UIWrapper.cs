namespace Dravon;

/// <summary>An element around one child, which gets all the room.</summary>
public abstract class UIWrapper : UIElement
{
    readonly UIElement?[] slot = new UIElement?[1];

    /// <summary>Setting it moves no object: see <see cref="AddChild"/>.</summary>
    [Runtime]
    public UIElement? Child { get => slot[0]; set => slot[0] = value; }

    public override UIElement?[] Children => slot;

    /// <summary>Whether an element that is switched off can be the child.</summary>
    private protected abstract bool KeepsInactiveChild { get; }

    /// <summary>Replaces the child.</summary>
    public override void AddChild(UIElement? childToAdd)
    {
        if (childToAdd == null)
            return;

        if (Child != null && Child != childToAdd)
            DestroyReplaced(Child);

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
        Child = FindChild();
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

    private protected abstract void DestroyReplaced(UIElement child);

    private protected override void ForgetChild(UIElement child)
    {
        if (ReferenceEquals(child, Child))
            Child = null;

        base.ForgetChild(child);
    }

    /// <summary>The present child if it is still here, else the first that is.</summary>
    UIElement? FindChild()
    {
        UIElement? first = null;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var element = Transform.Child(i).Get<UIElement>();
            if (element == null || !(KeepsInactiveChild || element.Host.Active))
                continue;

            if (element == Child)
                return element;

            first = first.Alive ?? element;
        }

        return first;
    }
}
