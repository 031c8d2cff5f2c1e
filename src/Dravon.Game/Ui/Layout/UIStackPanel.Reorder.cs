namespace Dravon;

// While a child is dragged the others only slide aside by their offsets. The list changes at the drop.
public partial class UIStackPanel
{
    /// <summary>The share of its way that a sliding child covers in a second, were it one step.</summary>
    const float SlideRate = 10;

    /// <summary>Kept after the drop, so that the offsets go on settling.</summary>
    UIDragControl? observedDragControl;

    int newChildIndex = -1;
    bool checkForReorder;

    public override void ForceUpdate()
    {
        if (this != null)
            OnStep();
    }

    protected override void OnStep()
    {
        if (!DragToReorder || Root == null)
            return;

        var held = Root.InputControl.Alive as UIDragControl;
        var dragging = held != null && HasChild(held.DragTarget);
        if (dragging)
            observedDragControl = held;

        var index = observedDragControl == null ? -1 : Array.IndexOf(Children, observedDragControl.DragTarget);
        if (index >= 0 && checkForReorder && !dragging)
            Drop(observedDragControl!, index, Math.Min(newChildIndex, Children.Length - 1));
        else if (index >= 0)
            OpenGap(index);

        checkForReorder = dragging;
    }

    void OpenGap(int index)
    {
        var dragged = Children[index];
        var start = Along(dragged.RenderOffset + dragged.Offset * UIManager.DefinitionScalar);
        var end = start + Along(dragged.RenderSize.ToVector());
        var gap = InReferenceUnits(Along(dragged.FinalRect.Size));
        newChildIndex = index;
        for (var i = 0; i < Children.Length; i++)
        {
            var child = Children[i];
            if (i == index)
                continue;

            var middle = Along(child.RenderOffset + child.RenderSize.ToVector() / 2);
            var target = Vector2.Zero;
            if (i < index && start < middle)
                (newChildIndex, target) = (Math.Min(newChildIndex, i), gap);
            else if (i > index && end > middle)
                (newChildIndex, target) = (Math.Max(newChildIndex, i), -gap);

            child.Offset = Vector2.LerpClamped(child.Offset, target, UIManager.GetDeltaTime() * SlideRate);
        }
    }

    /// <summary>Changes the order, and the offsets with it, so that nothing jumps on screen.</summary>
    void Drop(UIDragControl control, int from, int to)
    {
        var dragged = Children[from];
        if (from != to)
            InsertChild(to, dragged);

        var start = 0f;
        foreach (var child in Children)
        {
            child.Offset += InReferenceUnits(Along(child.FinalRect.Min) - start);
            start += Along(child.FinalRect.Size);
        }

        control.ReleaseOffset = dragged.Offset;
        Invalidate(InvalidateFlags.Measure | InvalidateFlags.Arrange);
        if (from != to)
            Host.Send(nameof(UIOnReorderedForwarder.OnReordered));
    }

    Vector2 InReferenceUnits(float along) =>
        (IsVertical ? Vector2.UnitY : Vector2.UnitX) * along / UIManager.DefinitionScalar;
}
