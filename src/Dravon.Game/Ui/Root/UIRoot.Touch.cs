namespace Dravon;

// The frontmost control under the first finger captures the touch, and keeps it until the finger lifts or a scroll
// viewer takes it over. A touch that begins on nothing stays with nobody.
public partial class UIRoot
{
    /// <summary>A finger that lifts nearer than this to where it came down has tapped, wherever it is.</summary>
    const float TapDistance = 5;

    static readonly List<UIRaycastHit> RaycastHits = [], ProbeHits = [];

    /// <summary>Handlers open and close roots, so the routing walks a copy.</summary>
    static readonly List<UIRoot> Routed = [];

    /// <summary>The root that holds the touch, unless it is a modal one.</summary>
    static UIRoot? inputRoot;

    /// <summary>It follows the present touch, until that ends or has met nothing here.</summary>
    bool processInput;

    Plane inputPlane;
    Vector3 inputInitialPosition;
    Vector3 inputInitialHitPoint;

    /// <summary>How many pixels a hand may tremble: a finger on the world that moves further drags.</summary>
    public static float TremblingDistance => UIUtility.AdjustForDefinition(15f);

    /// <summary>How far a finger on a control moves before a scroll viewer under it takes over.</summary>
    public float ScrollTolerance { get; set => Set(ref field, value); } = 25;

    /// <summary>Further fingers can touch controls too.</summary>
    public bool AllowMultiTouch { get; set; }

    /// <summary>The element that holds the touch.</summary>
    public UIElement? InputControl { get; private set; }

    public static bool HasInputControl() => ActiveRoots.Exists(static root => root.InputControl != null);

    public static void ProcessInputs()
    {
        Press.FollowHand();
        if (InputManager.TouchCountRaw == 0 && !InputManager.TouchActive(0) && !InputManager.TouchEnded(0)
            && !HasInputControl())
        {
            ProcessWheel();
            return;
        }

        RaycastHits.Clear();
        foreach (var root in ActiveRoots)
            root.CollectRaycastHits(RaycastHits);

        RaycastHits.Sort(UIRaycastHit.FrontToBack);
        if (InputManager.TouchBegan(0))
            Press.Begin(FirstUnclipped(RaycastHits)?.Element);

        Routed.Clear();
        Routed.AddRange(ActiveRoots);
        foreach (var root in Routed)
            root.Alive?.ProcessInput(RaycastHits);
    }

    /// <summary>The element that a finger would capture if it came down on that screen point now.</summary>
    public static UIElement? FindControlAt(Vector2 screenPoint)
    {
        UIRaycastHit? front = null;
        foreach (var root in ActiveRoots)
        {
            if (FirstUnclipped(root.HitsAt(screenPoint)) is { } hit
                && (front == null || UIRaycastHit.FrontToBack(hit, front.Value) < 0))
                front = hit;
        }

        return front?.Element;
    }

    /// <param name="uiPoint">From the top left corner of the control's root.</param>
    public static bool IsPointInsideClippedControl(Vector2 uiPoint, UIElement? control)
    {
        if (control == null)
            return false;

        for (var element = control; element != null; element = element.Parent)
        {
            if (element != control && !element.ClipContents)
                continue;

            var area = UIClipper.CalculateClipRect(element, useClipBorder: element != control);
            if (!UIClipper.PointInPolygon(uiPoint, area))
                return false;
        }

        return true;
    }

    /// <param name="point">In the world, at depth 0.</param>
    public static bool IsPointInsideControl(Vector2 point, UIElement? control) =>
        control != null && new Rect(Vector2.Zero, control.RenderSize.ToVector())
            .Contains(ConvertWorldPointToControlPoint(control, point.WithZ(0)));

    /// <returns>The point as measured from the control's top left corner, y downward.</returns>
    public static Vector2 ConvertWorldPointToControlPoint(UIElement control, Vector3 worldPoint)
    {
        var local = control.Transform.ToLocal(worldPoint);
        return control.PivotPoint + new Vector2(local.X, -local.Y);
    }

    public bool UIElementBelongsToUs(UIElement? element)
    {
        if (element == null)
            return false;

        if (element.UIRootOverride == this)
            return true;

        for (; element != null; element = element.Parent)
        {
            if (element is UIRoot { Passthrough: false } && element != this)
                return false;
        }

        return true;
    }

    /// <summary>Moves a touch that is held to another element, without events.</summary>
    public void SwitchInputControl(UIElement newInputControl)
    {
        if (InputControl != null && (Modal || newInputControl.Root == inputRoot))
            InputControl = newInputControl;
    }

    /// <summary>Forgets the touch, without events: for a screen that takes it over itself.</summary>
    public void ClearInput()
    {
        DropTouch();
        inputRoot = null;
    }

    public void CollectRaycastHits(List<UIRaycastHit> hits)
    {
        var camera = ActiveCamera;
        if (camera == null)
            return;

        processInput |= InputManager.TouchBegan(0) || InputManager.TouchEnded(0)
            || (AllowMultiTouch && Input.Touches.Length > 0);
        if (!processInput)
            return;

        var fingers = AllowMultiTouch ? Math.Max(1, InputManager.TouchCount) : 1;
        for (var finger = 0; finger < fingers; finger++)
        {
            // Two that come down together pinch what lies between them, not the sign that one of them happens to meet.
            var pinches = !AllowMultiTouch && InputManager.TouchBegan(0) && InputManager.TouchBegan(1);
            var place = pinches ? InputManager.AverageTouchPosition() : InputManager.TouchPosition(finger);
            UICollisionPlaneManager.Instance.Raycast(camera.ScreenRay(place.XY), this, hits);
        }
    }

    /// <param name="hits">Those of all roots, the frontmost first.</param>
    public void ProcessInput(List<UIRaycastHit> hits)
    {
        var camera = ActiveCamera;
        if (camera == null || !processInput)
            return;

        var finger = InputManager.TouchPosition(0);
        var held = InputManager.TouchActive(0) || (AllowMultiTouch && InputManager.TouchCount >= 2);
        if (!held)
            EndTouch(hits, finger, camera.ScreenRay(finger.XY));
        else if (InputControl == null)
            BeginTouch(hits, finger);
        else
            HoldTouch(hits, finger, camera.ScreenRay(finger.XY));
    }

    /// <summary>Where the finger is on the next scroll viewer that lies behind the given one.</summary>
    internal UIRaycastHit? FindScrollViewerBehind(UIScrollViewer viewer)
    {
        foreach (var hit in HitsAt(InputManager.TouchPosition(0).XY))
        {
            if (hit.Element != viewer && hit.Element.DrawOrder < viewer.DrawOrder && IsOnScrollViewer(hit))
                return hit;
        }

        return null;
    }

    void BeginTouch(List<UIRaycastHit> hits, Vector3 finger)
    {
        processInput = false;
        if (!Press.IsMeant || (!Modal && inputRoot != null)
            || FirstUnclipped(hits) is not { } hit || !CanTouch(hit.Element))
            return;

        processInput = true;
        Capture(hit, finger);
        if (!Modal)
            inputRoot = this;

        if (!ControlHold.Any)
            SendClickEvent(hit.Element, hit.ControlPoint);
    }

    void HoldTouch(List<UIRaycastHit> hits, Vector3 finger, Ray ray)
    {
        if (FindScrollViewerToTakeOver(hits, finger) is { } hit)
        {
            if (PointOnInputPlane(ray) is { } left)
                SendLeaveEvent(InputControl, left);

            if (!processInput)
                return; // a handler has closed the root

            Press.Scroll();
            Capture(hit, finger);
            SendClickEvent(hit.Element, hit.ControlPoint);
        }

        if (PointOnInputPlane(ray) is { } point)
            SendDragEvent(InputControl, point);
    }

    void EndTouch(List<UIRaycastHit> hits, Vector3 finger, Ray ray)
    {
        try
        {
            if (InputControl != null && !ControlHold.Any)
                SendReleaseOrLeave(InputControl, hits, finger, ray);
        }
        finally
        {
            DropTouch(); // or a handler that throws would be called again in every step
        }
    }

    void SendReleaseOrLeave(UIElement control, List<UIRaycastHit> hits, Vector3 finger, Ray ray)
    {
        if (MovementOn(control, finger).Length() < UIUtility.AdjustForDefinition(TapDistance))
        {
            SendReleaseEvent(control, ConvertWorldPointToControlPoint(control, inputInitialHitPoint));
            return;
        }

        foreach (var hit in hits)
        {
            if (hit.Element == control)
            {
                SendReleaseEvent(control, hit.ControlPoint);
                return;
            }
        }

        if (PointOnInputPlane(ray) is { } point)
            SendLeaveEvent(control, point);
    }

    void Capture(in UIRaycastHit hit, Vector3 finger)
    {
        InputControl = hit.Element;
        inputPlane = UICollisionPlane.PlaneThrough(hit.Element.Transform, depth: 0);
        inputInitialPosition = finger;
        inputInitialHitPoint = hit.WorldPoint;
    }

    void DropTouch()
    {
        processInput = false;
        InputControl = null;
        if (ReferenceEquals(inputRoot, this))
            inputRoot = null;
    }

    /// <summary>
    /// The frontmost viewer under the finger, if the finger has moved far enough or the viewer is coasting.
    /// </summary>
    UIRaycastHit? FindScrollViewerToTakeOver(List<UIRaycastHit> hits, Vector3 finger)
    {
        if (InputControl is UIScrollViewer || (InputControl is UIControl control && !control.CanRaycastThrough()))
            return null;

        foreach (var hit in hits)
        {
            if (!IsOnScrollViewer(hit))
                continue;

            var viewer = (UIScrollViewer)hit.Element;
            var axes = viewer.IgnoreDisabledScrollTolerance ? viewer.ScrollAxes : Vector2.One;
            var moved = MovementOn(viewer, finger) * axes;
            return moved.Length() > UIUtility.AdjustForDefinition(ScrollTolerance) || viewer.Moving ? hit : null;
        }

        return null;
    }

    bool IsOnScrollViewer(in UIRaycastHit hit) =>
        hit.Element is UIScrollViewer && CanTouch(hit.Element) && IsPointInsideClippedControl(hit.UiPoint, hit.Element);

    bool CanTouch(UIElement element) => UIElementBelongsToUs(element) && element.GetIsVisibleInHierarchy();

    /// <summary>How far the finger has gone since the capture, in the element's own units.</summary>
    Vector2 MovementOn(UIElement element, Vector3 finger)
    {
        var plane = element.Get<UICollisionPlane>();
        return plane == null
            ? (finger - inputInitialPosition).XY
            : (plane.TouchPositionToPlanePosition(finger, invertY: false)
                - plane.TouchPositionToPlanePosition(inputInitialPosition, invertY: false)).XY;
    }

    Vector2? PointOnInputPlane(Ray ray) => InputControl != null && ray.Hits(inputPlane, out var distance)
        ? ConvertWorldPointToControlPoint(InputControl, ray.At(distance))
        : null;

    /// <returns>This root's hits, the frontmost first, in a list that the next call on any root fills again.</returns>
    List<UIRaycastHit> HitsAt(Vector2 screenPoint)
    {
        ProbeHits.Clear();
        var camera = ActiveCamera;
        if (camera != null)
            UICollisionPlaneManager.Instance.Raycast(camera.ScreenRay(screenPoint), this, ProbeHits);

        ProbeHits.Sort(UIRaycastHit.FrontToBack);
        return ProbeHits;
    }

    static UIRaycastHit? FirstUnclipped(List<UIRaycastHit> hits)
    {
        foreach (var hit in hits)
        {
            if (IsPointInsideClippedControl(hit.UiPoint, hit.Element))
                return hit;
        }

        return null;
    }

    /// <summary>
    /// The wheel turns the innermost list under the pointer that goes up and down, else one that goes across.
    /// </summary>
    static void ProcessWheel()
    {
        if (Input.Wheel == 0 || ControlHold.Any)
            return;

        var under = FindControlAt(Input.Mouse);
        var list = ListAround(under, vertically: true).Alive ?? ListAround(under, vertically: false);
        list.Alive?.ScrollByWheel(Input.Wheel);

        static UIScrollViewer? ListAround(UIElement? element, bool vertically)
        {
            for (; element != null; element = element.Parent)
            {
                if (element is UIScrollViewer viewer && viewer.HasRoomToScroll(vertically))
                    return viewer;
            }

            return null;
        }
    }
}
