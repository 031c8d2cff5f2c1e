namespace Dravon;

/// <summary>Knows where a finger could reach an element, and what lies over one.</summary>
/// <remarks>The driver finds by it what a script names, and the tutorial's hand hides by it.</remarks>
public static class UILocator
{
    /// <summary>An element that is partly covered is tried at this many places in each direction.</summary>
    const int Samples = 7;

    static readonly List<UIElement> Elements = [];

    /// <summary>Shares of an element's box, from its middle outward.</summary>
    static readonly Vector2[] Places =
    [
        .. Enumerable.Range(0, Samples * Samples)
            .Select(i => new Vector2(i % Samples + 0.5f, i / Samples + 0.5f) / Samples)
            .OrderBy(place => Vector2.DistanceSquared(place, new(0.5f))),
    ];

    /// <summary>Answers first. For other names, whoever answered before still does.</summary>
    public static void ServeDriver()
    {
        var (locate, touchable) = (Driver.Locate, Driver.Touchable);
        Driver.Locate = name => Locate(name) ?? locate?.Invoke(name);
        Driver.Touchable = () => Touchable().Concat(touchable?.Invoke() ?? []);
    }

    /// <param name="name">"Grid:XP/Button:Add" is only the "Button:Add" that lies somewhere below "Grid:XP".</param>
    /// <returns>Pixels whose middle can be touched. Of several with that name, the first one's.</returns>
    public static Rect? Locate(string name)
    {
        var owner = name[..Math.Max(name.IndexOf('/'), 0)];
        var ownName = owner.Length == 0 ? name : name[(owner.Length + 1)..];
        Elements.Clear();
        SceneObject.All(Elements, inactive: false);
        Elements.RemoveAll(element => element.Name != ownName || (owner.Length > 0 && !IsBelow(element, owner)));
        return Elements.OrderBy(element => element.DrawOrder).Select(Locate).FirstOrDefault(place => place != null);
    }

    public static Rect? Locate(UIElement element)
    {
        var camera = element.Root.Alive?.ActiveCamera;
        var size = element.RenderSize.ToVector();
        if (camera == null || !camera.ActiveAndEnabled || size.X <= 0 || size.Y <= 0 || !IsOffered(element))
            return null;

        var extent = BoxOf(element, camera).Size;
        foreach (var place in Places)
        {
            var point = ToWorld(element, place);
            var pixel = ToScreen(point);
            if (camera.PixelRect.Contains(pixel) && IsReachedAt(element, point, pixel))
                return new Rect(pixel - extent / 2, extent);

            if (place == Places[0])
                extent /= Samples;
        }

        return null;

        Vector2 ToScreen(Vector3 point) => camera.WorldToScreen(point).XY;
    }

    /// <summary>The pixels that it has where nothing clips it, whatever lies over it; null if that is nowhere.</summary>
    public static Rect? LocateShown(UIElement element)
    {
        if (element.Root.Alive?.ActiveCamera.Alive is not { ActiveAndEnabled: true } camera
            || !element.ActiveAndEnabled || !element.GetIsVisibleInHierarchy())
            return null;

        var box = BoxOf(element, camera);
        var (min, max) = (box.Min, box.Max);
        for (var above = element.Parent; above != null; above = above.Parent)
        {
            if (!above.ClipContents)
                continue;

            var window = BoxOf(above, camera);
            (min, max) = (Vector2.Max(min, window.Min), Vector2.Min(max, window.Max));
        }

        (min, max) = (Vector2.Round(min), Vector2.Round(max));
        return min.X < max.X && min.Y < max.Y ? new Rect(min, max - min) : null;
    }

    /// <summary>Where a touch on its middle would go, if that lies over it, such as a dialog.</summary>
    public static UIElement? WhatCovers(UIElement element) =>
        element.Root.Alive?.ActiveCamera.Alive is { } camera
            ? StrangerOver(element, camera.WorldToScreen(ToWorld(element, new(0.5f))).XY)
            : null;

    /// <summary>Another screen or dialog lies over it, and not only a control of its own.</summary>
    public static bool IsBehindAnotherRoot(UIElement element) =>
        WhatCovers(element).Alive is { } front && front.Root != element.Root;

    /// <summary>The names of the open roots and of the controls that would answer a touch.</summary>
    public static IEnumerable<string> Touchable() => SceneObject.All<UIElement>(inactive: false)
        .Where(element => element is UIControl or UIRoot && Locate(element) != null)
        .Select(element => element.Name)
        .Distinct();

    /// <summary>The control of another that a touch there would go to.</summary>
    static UIElement? StrangerOver(UIElement element, Vector2 pixel) =>
        UIRoot.FindControlAt(pixel).Alive is { } front
        && !front.Transform.IsBelow(element.Transform) && !LiesBehind(front, element)
            ? front
            : null;

    static Rect BoxOf(UIElement element, Camera camera)
    {
        var corner = camera.WorldToScreen(ToWorld(element, Vector2.Zero)).XY;
        var opposite = camera.WorldToScreen(ToWorld(element, Vector2.One)).XY;
        return new(Vector2.Min(corner, opposite), Vector2.Abs(opposite - corner));
    }

    /// <param name="place">In shares of its box.</param>
    static Vector3 ToWorld(UIElement element, Vector2 place) => element.Transform.ToWorld(
        ((place * element.RenderSize.ToVector() - element.PivotPoint) * new Vector2(1, -1)).WithZ(0));

    static bool IsBelow(UIElement element, string owner)
    {
        var above = element.Transform.Parent;
        while (above != null && above.Host.Name != owner)
            above = above.Parent;
        return above != null;
    }

    static bool IsOffered(UIElement element) =>
        element.ActiveAndEnabled && element.GetIsVisibleInHierarchy()
        && element is not UIButton { IgnoresTouches: true }
        && (element is not UIControl || !ControlHold.Any);

    static bool IsReachedAt(UIElement element, Vector3 point, Vector2 pixel)
    {
        if (!UIRoot.IsPointInsideClippedControl(UIRoot.ConvertWorldPointToControlPoint(element.Root!, point), element)
            || (element is UIControl && Press.IsTooEarlyFor(element, new(pixel, 0))))
            return false;

        // What takes no touches itself is there for as long as no stranger's control lies over it.
        return element is UIControl and not UIScrollViewer
            ? UIRoot.FindControlAt(pixel) == element
            : StrangerOver(element, pixel) == null;
    }

    static bool LiesBehind(UIElement back, UIElement front)
    {
        var (backZ, frontZ) = (back.Transform.Position.Z, front.Transform.Position.Z);
        return front.Transform.IsBelow(back.Transform)
            || (backZ == frontZ ? back.DrawOrder < front.DrawOrder : backZ > frontZ);
    }
}
