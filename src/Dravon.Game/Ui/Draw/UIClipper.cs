namespace Dravon;

/// <summary>The stack of clip areas of the render pass, and where an element lies against the area on top.</summary>
/// <remarks>
/// Areas on the stack are in root clip space: origin at the root's top left, y down. Element clip space has its
/// origin at the element's pivot, y down; mesh space is the same with y up.
/// </remarks>
public static partial class UIClipper
{
    public enum ClipStatus
    {
        Invalid = -1,
        None,
        Partial,
        Total,
    }

    public enum ClipMethod
    {
        /// <summary>Areas are upright rectangles.</summary>
        Simple,

        /// <summary>Areas are polygons, as turned elements make them.</summary>
        Complex,
    }

    public readonly record struct ClippingStackInfo(Vector2[] ClipRect, ClipMethod ClipMethod);

    static readonly Stack<ClippingStackInfo> ClippingStack = new();
    static Vector2[] clipSpace = new Vector2[4];

    static UIClipper() => GameLoop.OnReset(ResetClippingInfo);

    public static bool NeedsClipping => ClippingStack.Count > 0;

    public static Vector2[]? GetClipPolygon() => ClippingStack.TryPeek(out var top) ? top.ClipRect : null;

    public static ClipMethod GetClipMethod() => ClippingStack.TryPeek(out var top) ? top.ClipMethod : ClipMethod.Simple;

    /// <summary>Every area inside a complex one is complex too.</summary>
    public static void PushClippingInfo(Vector2[] area, ClipMethod method) =>
        ClippingStack.Push(new(area, GetClipMethod() == ClipMethod.Complex ? ClipMethod.Complex : method));

    public static void PushClippingInfo(ClippingStackInfo info) => ClippingStack.Push(info);

    public static ClippingStackInfo PopClippingInfo() => ClippingStack.Pop();

    public static void ResetClippingInfo() => ClippingStack.Clear();

    public static bool UsesComplexClipping(UIElement element)
    {
        for (var above = element.Transform.Parent; above != null; above = above.Parent)
        {
            if (above.Get<UIElement>().Alive is { ClipMethod: ClipMethod.Complex })
                return true;
        }

        return false;
    }

    /// <returns>
    /// The element's own buffer, filled with its corners in root clip space, clockwise from the top left.
    /// </returns>
    public static Vector2[] CalculateClipRect(UIElement element, bool useClipBorder)
    {
        var box = UIQuad.BoxOf(element);
        var corners = element.ClipRect;
        float left = box.X, top = box.Y, right = box.X + box.Width, bottom = box.Y + box.Height;
        if (useClipBorder)
        {
            var inset = element.ClipBorder;
            left += inset.Left;
            top += inset.Top;
            right = MathF.Max(left, right - inset.Right);
            bottom = MathF.Max(top, bottom - inset.Bottom);
        }

        UIQuad.Corners(corners, left, top, right, bottom);
        var placement = new Placement(element);
        var snap = GetClipMethod() == ClipMethod.Complex;
        for (var i = 0; i < corners.Length; i++)
        {
            var corner = placement.ToRoot(corners[i]);
            corners[i] = snap ? ToFloat(ToWhole(corner)) : corner;
        }

        return corners;
    }

    /// <returns>A shared buffer, valid until the next call.</returns>
    public static Vector2[] ConvertClipPolygonToClipSpace(UIElement element, Vector2[] clipPolygon)
    {
        if (clipSpace.Length != clipPolygon.Length)
            clipSpace = new Vector2[clipPolygon.Length];

        var placement = new Placement(element);
        for (var i = 0; i < clipPolygon.Length; i++)
            clipSpace[i] = placement.ToElement(clipPolygon[i]);
        return clipSpace;
    }

    /// <summary>The area on top of the stack as the element sees it; empty when there is none.</summary>
    public static Vector2[] AreaAround(UIElement element) =>
        ConvertClipPolygonToClipSpace(element, GetClipPolygon() ?? []);

    /// <summary>What two areas have in common, by the method of the area on top of the stack.</summary>
    /// <param name="into">Four points that take a cut rectangle, so that scrolling makes no garbage.</param>
    /// <returns><paramref name="clipRect"/> itself when nothing of it is cut; no points when nothing is left.</returns>
    public static Vector2[] MergeClipAreas(Vector2[]? existingClipPolygon, Vector2[] clipRect, Vector2[]? into = null)
    {
        if (existingClipPolygon == null)
            return clipRect;

        var outer = Extent.Of(existingClipPolygon);
        var inner = Extent.Of(clipRect);
        if (outer.Misses(inner))
            return [];
        if (outer.Holds(inner))
            return clipRect;

        if (GetClipMethod() == ClipMethod.Complex)
            return Intersect(existingClipPolygon, clipRect) > 0 ? FirstPath() : [];

        var min = Vector2.Max(outer.Min, inner.Min);
        var max = Vector2.Min(outer.Max, inner.Max);
        if (min.X >= max.X || min.Y >= max.Y)
            return [];

        var merged = into ?? new Vector2[4];
        UIQuad.Corners(merged, min.X, min.Y, max.X, max.Y);
        return merged;
    }

    public static ClipStatus CalculateClipStatus(UIElement element, Vector2[] clipRect)
    {
        var corners = CalculateClipRect(element, false);
        var own = Extent.Of(corners);
        var area = Extent.Of(clipRect);
        if (area.Misses(own) || float.IsNaN(own.Min.X + own.Min.Y))
            return ClipStatus.Total;
        if (area.Holds(own))
            return ClipStatus.None;
        if (GetClipMethod() == ClipMethod.Simple)
            return ClipStatus.Partial;

        if (Intersect(corners, clipRect) != 1)
            return ClipStatus.Total;
        return SubjectSurvivedWhole() ? ClipStatus.None : ClipStatus.Partial;
    }

    /// <summary>The upright box around some points. That of no points misses everything.</summary>
    readonly record struct Extent(Vector2 Min, Vector2 Max)
    {
        public static Extent Of(ReadOnlySpan<Vector2> points)
        {
            var min = new Vector2(float.PositiveInfinity);
            var max = new Vector2(float.NegativeInfinity);
            foreach (var point in points)
            {
                min = Vector2.Min(min, point);
                max = Vector2.Max(max, point);
            }

            return new(min, max);
        }

        public bool Misses(Extent other) =>
            other.Max.X < Min.X || other.Min.X > Max.X || other.Max.Y < Min.Y || other.Min.Y > Max.Y;

        public bool Holds(Extent other) =>
            other.Min.X >= Min.X && other.Max.X <= Max.X && other.Min.Y >= Min.Y && other.Max.Y <= Max.Y;
    }

    /// <summary>
    /// Where an element stands in its root. Its scale counts, or a shrunken card would be cut too early.
    /// </summary>
    readonly struct Placement
    {
        const float SmallestScale = 1e-4f;

        readonly Vector2 offset;
        readonly Vector2 scale;
        readonly float cos = 1;
        readonly float sin;

        public Placement(UIElement element)
        {
            var transform = element.Transform;
            var position = transform.Position;
            var size = transform.WorldScale;
            scale = new(size.X, size.Y);

            var root = element.Root;
            if (root != null)
            {
                var rootBox = UIQuad.BoxOf(root);
                var rootSize = root.Transform.WorldScale;
                position = root.Transform.ToLocal(position) + new Vector3(-rootBox.X, rootBox.Y, 0);
                scale /= NotZero(new(rootSize.X, rootSize.Y));
            }

            offset = new(position.X, -position.Y);
            scale = NotZero(scale);
            if (transform.Rotation.IsIdentity)
                return;

            (sin, cos) = MathF.SinCos(float.DegreesToRadians(-transform.EulerAngles.Z));
        }

        public Vector2 ToRoot(Vector2 point)
        {
            point *= scale;
            return offset + new Vector2(cos * point.X - sin * point.Y, sin * point.X + cos * point.Y);
        }

        public Vector2 ToElement(Vector2 point)
        {
            point -= offset;
            return new Vector2(cos * point.X + sin * point.Y, cos * point.Y - sin * point.X) / scale;
        }

        static Vector2 NotZero(Vector2 v) => new(
            MathF.Abs(v.X) < SmallestScale ? SmallestScale : v.X,
            MathF.Abs(v.Y) < SmallestScale ? SmallestScale : v.Y);
    }
}
