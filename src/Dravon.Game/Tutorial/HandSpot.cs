namespace Dravon;

/// <summary>What a screen has to show for a lesson.</summary>
/// <param name="Side">The hand stands elsewhere if it would cover words there.</param>
/// <param name="Wait">Seconds until the hand shows.</param>
/// <param name="DragTo">It shows a drag from the one to the other.</param>
public readonly record struct HandSpot(
    UIElement? Element, UITutorialArrow.Position Side, float Wait = 0, UIElement? DragTo = null);

/// <summary>A mark that floats over a place in the world, where a screen can send the hand.</summary>
public sealed class HandMark
{
    SceneObject? tracker;
    Transform? over;

    public UIElement? Element => tracker.Alive?.Get<UICanvasDrawer>().Alive?.DrawableElement;

    public HandSpot Spot => new(Element, UITutorialArrow.Position.Above);

    /// <returns>False if it stands there already.</returns>
    public bool Set(Transform parent, Vector3 localPosition, Vector3 offset)
    {
        if (tracker != null && over == parent)
            return false;

        Remove();
        (tracker, over) = (new("Hand Mark"), parent);
        tracker.Transform.SetParent(parent);
        tracker.Transform.LocalPosition = localPosition;

        // An object of its own: a copy of the tracker would bring a drawer along, which would copy itself in turn.
        var mark = new SceneObject("Hand Mark").Add<UIGrid>();
        mark.Transform.SetParent(tracker.Transform);
        mark.FixedSize = new(10, 10);
        UICanvasDrawerHelper.AttachCanvasDrawer(tracker, mark, offset);
        return true;
    }

    public void Remove()
    {
        UICanvasDrawerHelper.DestroyCanvasDrawer(tracker);
        EngineObject.Destroy(tracker);
        tracker = null;
    }
}
