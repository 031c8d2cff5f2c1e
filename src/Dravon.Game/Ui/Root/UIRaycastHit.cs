namespace Dravon;

/// <summary>Where a ray has met an element's touch plane.</summary>
public struct UIRaycastHit
{
    /// <summary>The nearest first; at equal depth, what is drawn on top.</summary>
    public static readonly Comparison<UIRaycastHit> FrontToBack = (a, b) => a.SortValue != b.SortValue
        ? a.SortValue.CompareTo(b.SortValue)
        : b.Element.DrawOrder.CompareTo(a.Element.DrawOrder);

    public float Distance;
    public UIElement Element;

    /// <summary>The point's depth along the ray. Unlike the distance, it can be compared between cameras.</summary>
    public float SortValue;

    public Vector3 WorldPoint;

    /// <summary>From the middle of the plane, y upward.</summary>
    public Vector2 ElementPoint;

    /// <summary>From the element's top left corner, y downward.</summary>
    public Vector2 ControlPoint;

    /// <summary>From the root's top left corner, y downward.</summary>
    public Vector2 UiPoint;

    public void Initialise() => this = default;
}
