namespace Dravon;

/// <summary>What a screen has to show for a lesson.</summary>
/// <param name="Side">The hand stands elsewhere if it would cover words there.</param>
/// <param name="Wait">Seconds until the hand shows.</param>
/// <param name="DragTo">It shows a drag from the one to the other.</param>
public readonly record struct HandSpot(
    UIElement? Element, UITutorialArrow.Position Side, float Wait = 0, UIElement? DragTo = null)
{
    /// <summary>The hand points there in place of an element.</summary>
    public (Transform Parent, Vector3 LocalPosition, Vector3 MarkOffset)? Place { get; private init; }

    public static HandSpot Over(Transform parent, Vector3 localPosition, Vector3 markOffset) =>
        new(null, UITutorialArrow.Position.Above) { Place = (parent, localPosition, markOffset) };
}

/// <summary>A mark that floats over a place in the world, for the hand to point at.</summary>
public sealed class HandMark
{
    SceneObject? tracker;
    Transform? over;

    /// <summary>It stays if it stands over that object already.</summary>
    /// <returns>Null until it is drawn.</returns>
    public UIElement? Set(Transform parent, Vector3 localPosition, Vector3 offset)
    {
        if (tracker == null || over != parent)
        {
            Remove();
            (tracker, over) = (new("Hand Mark"), parent);
            tracker.Transform.SetParent(parent);
            tracker.Transform.LocalPosition = localPosition;

            // An object of its own: a copy of the tracker would bring a drawer along, which would copy itself in turn.
            var mark = new SceneObject("Hand Mark").Add<UIGrid>();
            mark.Transform.SetParent(tracker.Transform);
            mark.FixedSize = new(10, 10);
            UICanvasDrawerHelper.AttachCanvasDrawer(tracker, mark, offset);
        }

        return tracker.Get<UICanvasDrawer>().Alive?.DrawableElement;
    }

    public void Remove()
    {
        UICanvasDrawerHelper.DestroyCanvasDrawer(tracker);
        EngineObject.Destroy(tracker);
        tracker = null;
    }
}
