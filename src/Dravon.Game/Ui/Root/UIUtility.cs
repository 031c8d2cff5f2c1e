/*
 * Stateless helpers for UI code: they scale values by UIManager's current definition, round
 * points, pass handlers to the root that owns an object, and compute rectangles for measuring and
 * hit tests. World rectangles have y negated so that it grows downward, and CalculateRenderRect
 * gives them a negative height; a containment test therefore goes through CalculateRenderRect2.
 * The debug outlines turn y back before they draw.
 */
using System.Runtime.InteropServices;
using Handler = Dravon.UIRoot.TouchEventHandler;

namespace Dravon;

/// <summary>Scaling by the definition, the rectangles of elements, and touch handlers by scene object.</summary>
public static class UIUtility
{
    public static float AdjustForDefinition(float value) => value * UIManager.DefinitionScalar;

    /// <summary>
    /// The cast cuts toward zero instead of rounding: at a scalar of 1.5, 5 becomes 7 and -5
    /// becomes -7.
    /// </summary>
    public static int AdjustForDefinition(int value) => (int)(value * UIManager.DefinitionScalar);

    public static Vector4 AdjustForDefinition(Vector4 value) => value * UIManager.DefinitionScalar;

    public static Size AdjustForDefinition(Size value) =>
        new(AdjustForDefinition(value.Width), AdjustForDefinition(value.Height));

    public static void AdjustForDefinition(Size value, out Size result) => result = AdjustForDefinition(value);

    public static Thickness AdjustForDefinition(Thickness value) => new(
        AdjustForDefinition(value.Left),
        AdjustForDefinition(value.Right),
        AdjustForDefinition(value.Top),
        AdjustForDefinition(value.Bottom));

    /// <summary>
    /// Z keeps its fraction. Halves go to the even neighbour, so 2.5 gives 2 and 3.5 gives 4.
    /// </summary>
    public static Vector3 RoundToScreenCoordinates(Vector3 point) =>
        new(MathF.Round(point.X), MathF.Round(point.Y), point.Z);

    public static void RoundToScreenCoordinates(Span<Vector3> points)
    {
        foreach (ref var point in points)
            point = RoundToScreenCoordinates(point);
    }

    /// <summary>
    /// Rounds the list's own storage in place. A null list gives an empty span, so nothing happens.
    /// </summary>
    public static void RoundToScreenCoordinates(List<Vector3>? points) =>
        RoundToScreenCoordinates(CollectionsMarshal.AsSpan(points));

    /// <summary>The element on that object, or else on the nearest one above it.</summary>
    public static UIElement? FindParentElement(SceneObject? sceneObject) => sceneObject.Alive?.Above<UIElement>();

    /// <summary>
    /// The handler is registered for the nearest element at or above the object, not for the object
    /// itself. Without a living element and root the call silently does nothing, as in the other
    /// add and remove methods.
    /// </summary>
    public static void AddClickEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.AddClickEvent(element, handler);

    public static void AddReleaseEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.AddReleaseEvent(element, handler);

    public static void AddLeaveEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.AddLeaveEvent(element, handler);

    public static void AddDragEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.AddDragEvent(element, handler);

    /// <summary>
    /// Removing looks up the element and root afresh, so it must run while the object still has
    /// those it had when the handler was added.
    /// </summary>
    public static void RemoveClickEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.RemoveClickEvent(element, handler);

    public static void RemoveReleaseEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.RemoveReleaseEvent(element, handler);

    public static void RemoveLeaveEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.RemoveLeaveEvent(element, handler);

    public static void RemovDragEvent(SceneObject? on, Handler handler) =>
        RootAround(on, out var element).Alive?.RemoveDragEvent(element, handler);

    /// <summary>How far the first element lies right of and below the second, in reference units.</summary>
    public static Vector2 Offset(UIElement? elementFrom, UIElement? elementTo)
    {
        // A missing element gives zero, which a caller cannot tell from two elements at the same
        // place.
        if (elementFrom == null || elementTo == null)
            return Vector2.Zero;

        var from = CalculateRenderRect(elementFrom, uiSpace: false);
        var to = CalculateRenderRect(elementTo, uiSpace: false);
        // Dividing undoes the definition's scaling: at a scalar of 1.5, world positions 90 and 60
        // lie 20 units apart.
        return (from.Min - to.Min) / UIManager.DefinitionScalar;
    }

    /// <param name="uiSpace">
    /// From the root's top left corner. Otherwise in the world with y turned downward, and with a negative height.
    /// </param>
    public static Rect CalculateRenderRect(UIElement element, bool uiSpace)
    {
        var (pivot, size) = (element.PivotPoint, element.RenderSize.ToVector());
        if (uiSpace)
        {
            // Without a living root, the element itself serves as the reference for the
            // conversion. The size is taken as it is, without the transform's scale.
            var at = UIRoot.ConvertWorldPointToControlPoint(element.Root.Alive ?? element, element.Transform.Position);
            return new(at - pivot, size);
        }

        var low = element.Transform.ToWorld((-pivot).WithZ(1));
        var high = element.Transform.ToWorld((size - pivot).WithZ(1));
        // Negating the upper corner's y makes it the top edge. An unscaled 40 by 20 element with
        // pivot (20, 10) at world (100, 50) has corners (80, 40) and (120, 60), which gives x 80,
        // y -60, width 40 and height -20.
        return new(low.X, -high.Y, high.X - low.X, low.Y - high.Y);
    }

    /// <summary>The same with a positive height.</summary>
    public static Rect CalculateRenderRect2(UIElement element, bool uiSpace)
    {
        var rect = CalculateRenderRect(element, uiSpace);
        // Y is already the top edge, so only the sign of the height changes: -60 with height 20
        // reaches down to -40.
        return rect with { Height = MathF.Abs(rect.Height) };
    }

    /// <summary>
    /// Gives what the world form of CalculateRenderRect would give for an element at the origin
    /// without rotation or scale, negative height included.
    /// </summary>
    public static Rect CalculateRenderRectNoTransform(UIElement element)
    {
        var (pivot, size) = (element.PivotPoint, element.RenderSize);
        return new(-pivot.X, pivot.Y - size.Height, size.Width, -size.Height);
    }

    /// <summary>The first drawn element at a point, looking at parents before their children.</summary>
    /// <param name="point">In the world, with y turned downward.</param>
    public static UIElement? GetVisibleUIAtUIPoint(UIElement? element, Vector2 point)
    {
        // A hidden or disabled element ends the search for everything below it too.
        if (element == null || !element.ActiveAndEnabled || element.Visibility != UIElement.VisibilityType.Visible)
            return null;

        // A border with zero alpha, or an element of another kind, is not a hit itself, but its
        // children are still searched, even where they reach outside its rectangle.
        if (element is UIBorder { Colour.A: > 0 } or UIImage or UITextBlock
            && CalculateRenderRect2(element, uiSpace: false).Contains(point))
            return element;

        // Depth first: the earliest child in order whose subtree has a hit wins.
        foreach (var child in element.Children)
        {
            var found = GetVisibleUIAtUIPoint(child, point);
            if (found != null)
                return found;
        }

        return null;
    }

    /// <summary>Draws a line around the element for one step, for developers only.</summary>
    public static void DebugOutlineElement(UIElement element, Colour colour)
    {
        var corners = new Vector2[4];
        UIQuad.Corners(corners, UIQuad.BoxOf(element));
        // The corners go through the element's transform, so the outline follows its rotation and
        // scale.
        DebugOutline([.. corners.Select(corner => element.Transform.ToWorld(new(corner.X, -corner.Y, -1)))], colour);
    }

    /// <param name="points">In the world, with y turned downward.</param>
    public static void DebugOutlinePoints(Vector2[] points, Colour colour) =>
        DebugOutline([.. points.Select(point => new Vector3(point.X, -point.Y, -1))], colour);

    /// <summary>A folder of the authoring tools, which lie beside the application's own content.</summary>
    internal static string AuthoringFolder(string name) => Path.GetFullPath(Path.Combine(Files.Packaged, "..", name));

    static void DebugOutline(Vector3[] points, Colour colour)
    {
        // The empty check also guards the use of the first point below.
        if (!Machine.Developer || points.Length == 0)
            return;

        var line = new SceneObject("Outline") { Layer = UIRoot.DefaultLayer }.Add<LineStrip>();
        line.SharedMaterial = UIShaders.NewMaterial("QOR/Unlit/VertexColourAlpha");
        line.StartColour = line.EndColour = colour;
        // Repeating the first point closes the line, so four corners become five points.
        line.SetPoints([.. points, points[0]]);
        // The object lives for one step's time, 0.02 seconds at a rate of 50, so a lasting outline
        // must be requested again every step.
        EngineObject.Destroy(line.Host, delay: 1f / Clock.Rate);
    }

    /// <summary>
    /// Hands back the element even when it has no root; callers act only on a living root.
    /// </summary>
    static UIRoot? RootAround(SceneObject? sceneObject, out UIElement? element)
    {
        element = FindParentElement(sceneObject);
        return element.Alive?.Root;
    }
}
