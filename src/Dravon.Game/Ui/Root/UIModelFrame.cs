namespace Dravon;

/// <summary>
/// Holds one model in the element above it: seen a little from above, and as large as that element has room for,
/// however it is turned about its upright axis.
/// </summary>
/// <remarks>In an element without any room the model keeps its own place and size.</remarks>
[StepOrder(950)]
public sealed class UIModelFrame : Script
{
    /// <summary>Comes on top of the model's own tilt of ten degrees.</summary>
    const float Tilt = 18;

    const float SeenFromAbove = (Tilt + 10) * Maths.DegToRad;

    /// <summary>Roofs and masts stand nearer to the middle than the foot does.</summary>
    const float TopWidthShare = 0.25f;

    const float LeastShare = 0.01f; // without any size it could not be lit

    UIElement? element;
    Box? bounds;
    (Vector2 Room, Vector3 Place, float Scale, float Share) fitted;

    /// <summary>Of its full size. A model cannot become transparent, so it shrinks and grows with a fading dialog.</summary>
    [Runtime]
    public float Share { get; set; } = 1;

    /// <returns>The object to put the model into.</returns>
    public static SceneObject Create(SceneObject parent)
    {
        var frame = new SceneObject("Model Frame");
        Helper.SetParentLocal(frame, parent.Transform);
        frame.Add<UIModelFrame>();
        frame.Add<UIModelWindow>();
        return frame;
    }

    protected override void OnStarted() => element = UIUtility.FindParentElement(Host);

    protected override void OnLateStep()
    {
        if (element == null || Transform.ChildCount == 0 || !Transform.Child(0).Host.Active)
            return;

        var model = Transform.Child(0);
        var wanted = (Room: RoomIn(element), model.LocalPosition, model.LocalScale.X, Share);
        if (wanted == fitted || wanted.Room.X <= 0 || wanted.Room.Y <= 0 || wanted.X <= 0)
            return;

        fitted = wanted;
        bounds ??= Measure(model);
        if (bounds is { } box)
            Fit(box, element);
    }

    /// <summary>An image without a picture has no size of its own, only a slot.</summary>
    static Vector2 RoomIn(UIElement element) => element.RenderSize is { Width: > 0, Height: > 0 } size
        ? size.ToVector()
        : element.FinalRect.Size
            - new Vector2(element.Margin.Horizontal, element.Margin.Vertical) * UIManager.DefinitionScalar;

    static Box? Measure(Transform model)
    {
        Box? all = null;
        Matrix4x4.Invert(model.LocalToWorld, out var toModel);
        foreach (var renderer in model.Host.AllBelow<Renderer>(inactive: false))
        {
            var mesh = (renderer as SkinnedRenderer).Alive?.Mesh.Alive ?? renderer.Get<MeshHolder>().Alive?.SharedMesh;
            if (mesh == null)
                continue;

            var part = mesh.Bounds.Transformed(renderer.Transform.LocalToWorld * toModel);
            part.Enclose(all ?? part);
            all = part;
        }

        return all;
    }

    void Fit(Box box, UIElement within)
    {
        var reach = Vector3.Max(Vector3.Abs(box.Min), Vector3.Abs(box.Max));
        var radius = MathF.Max(MathF.Max(reach.X, reach.Z), 0.01f);
        var (sin, cos) = MathF.SinCos(SeenFromAbove);
        var foot = MathF.Max(box.Min.Y, 0) * cos - radius * sin;
        var top = MathF.Max(box.Max.Y * cos + TopWidthShare * radius * sin, radius * sin);
        var size = MathF.Min(fitted.Room.X / (2 * radius), fitted.Room.Y / (top - foot)) * MathF.Max(Share, LeastShare);

        var middle = within.RenderSize.ToVector() / 2 - within.PivotPoint;
        var origin = new Vector3(middle.X, -middle.Y - size * (top + foot) / 2, -size * radius);
        var (turn, scale) = (Quaternion.Euler(-Tilt, 0, 0), size / fitted.Scale);
        Transform.SetLocal(origin - turn * (fitted.Place * scale), turn, new(scale));
    }
}
