/*
 * The work happens inside a render: RenderOverride draws the child, Capture photographs it with a
 * temporary camera, and an image with that picture takes the child's place. The real child waits,
 * switched off, in unsimplifiedChild until Revert puts it back. Whether the swap has happened is
 * read from the present child's name, and later renders then go straight to the base class. The
 * picture's texture and material are made here and must be destroyed here.
 */
namespace Dravon;

/// <summary>
/// Photographs its child once and shows the picture in its place, so that a large subtree costs one quad.
/// </summary>
public sealed class UISimplify : UIDecorator
{
    const string ElementName = "Image:Simplified";

    /// <summary>A layer that no UI is on. The capture camera sees only a thin slice of it.</summary>
    const int CaptureLayer = 8;

    const float CameraDistance = 100;

    UIElement? unsimplifiedChild;

    /// <summary>Whether the next render takes the picture. Switching it off does not bring the child back.</summary>
    public bool Simplify { get; set => Set(ref field, value); } = true;

    public bool RevertOnDisable { get; set => Set(ref field, value); } = true;

    bool IsFlattened => Child != null && Child.Name == ElementName;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (RevertOnDisable)
            Revert(nextSimplifyState: true);
    }

    protected override void OnDestroyed()
    {
        DestroyPicture();
        base.OnDestroyed();
    }

    /// <summary>Puts the child back.</summary>
    public void Revert(bool nextSimplifyState)
    {
        // Set even if there is nothing to put back. True lets a later render take a fresh picture,
        // false keeps the real child on show.
        Simplify = nextSimplifyState;
        if (!IsFlattened)
            return;

        // Must come before Child changes, since the texture and material are found through it.
        DestroyPicture();
        Child!.Host.Active = false;
        Destroy(Child.Host);
        Child = unsimplifiedChild;
        Child.Alive?.Host.Active = true;
        unsimplifiedChild = null;
        Invalidate(InvalidateFlags.Measure | InvalidateFlags.Render);
    }

    protected override void RenderOverride()
    {
        var child = Child;
        // A box smaller than 1 either way is drawn as usual, and the picture waits for a later
        // render.
        if (child == null || !Simplify || IsFlattened || RenderSize.Width < 1 || RenderSize.Height < 1)
        {
            base.RenderOverride();
            return;
        }

        RenderUnclipped(child);
        child.Host.SetLayer(CaptureLayer, below: true);
        var material = UIShaders.NewMaterial(UIShaders.Transparent);
        // Without a live material the right-hand side is not evaluated, so no capture takes place.
        material.Alive?.MainTexture = Capture();
        child.Host.SetLayer(Host.Layer, below: true);

        var image = new SceneObject(ElementName) { Layer = Host.Layer }.Add<UIImage>();
        // RenderSize is in scaled units and Width in reference units: 300 at a scalar of 1.5 gives
        // 200.
        image.Width = RenderSize.Width / UIManager.DefinitionScalar;
        image.Height = RenderSize.Height / UIManager.DefinitionScalar;
        image.Type = UIImage.ImageType.Material;
        image.Stretch = UIContent.Stretch.None;
        image.ImageMaterial = material;

        // Kept before Child is cleared, as Revert has no other way to find it.
        unsimplifiedChild = child;
        child.Host.Active = false;
        Child = null;
        AddChild(image);
        // The tree has just changed in the middle of a render, so the new image needs another
        // update to appear in this frame.
        Root.Alive?.UpdateAgainBeforeDrawing();
    }

    static void RenderUnclipped(UIElement child)
    {
        // Clipping would cut the picture to what is visible now. Areas come off innermost first,
        // and the stack hands them back outermost first, which restores their order.
        var areas = new Stack<UIClipper.ClippingStackInfo>();
        while (UIClipper.NeedsClipping)
            areas.Push(UIClipper.PopClippingInfo());

        child.Invalidate(InvalidateFlags.RenderRecursive);
        child.Render();
        while (areas.TryPop(out var area))
            UIClipper.PushClippingInfo(area);
    }

    Texture Capture()
    {
        var box = UIQuad.BoxOf(this);
        var pixels = new RectInt(0, 0, (int)box.Width, (int)box.Height);
        var target = RenderTarget.Borrow(pixels.Width, pixels.Height);

        var camera = new SceneObject("CaptureCamera").Add<Camera>();
        camera.Enabled = false;
        // The camera stands 100 in front of the box's centre, and its far plane at 101 ends the
        // view 1 behind it.
        camera.Transform.Position = Transform.ToWorld(UIQuad.ToMesh(box.Center)) - Transform.Forward * CameraDistance;
        camera.Transform.Rotation = Transform.Rotation;
        camera.Orthographic = true;
        // Half the height in world units: a box 200 high at a world scale of 0.01 gives 1.
        camera.OrthographicSize = box.Height / 2 * Transform.WorldScale.Y;
        camera.Aspect = box.Width / box.Height;
        camera.Far = CameraDistance + 1;
        camera.SortMode = SortMode.Depth;
        camera.CullingMask = 1 << CaptureLayer;
        camera.Clear = Clearing.Colour;
        camera.Background = Colour.Clear;
        camera.Target = target;
        camera.Render();

        // The pixels are copied into a texture that outlives the borrowed target, so this must
        // precede its return.
        var picture = new Texture(pixels.Width, pixels.Height, PixelFormat.Rgba32) { Wrap = Wrap.Clamp };
        picture.Read(target, pixels);
        picture.Apply();
        target.Return();
        Destroy(camera.Host);
        return picture;
    }

    void DestroyPicture()
    {
        if (!IsFlattened || Child is not UIImage image)
            return;

        // The texture goes first, because it is reached through the material.
        Destroy(image.ImageMaterial.Alive?.MainTexture);
        Destroy(image.ImageMaterial);
    }
}
