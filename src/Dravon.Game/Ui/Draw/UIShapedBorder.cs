/*
 * Draws its rectangle as a single quad and passes size, radius and line weight to a shader through
 * a material of its own. Enabling the element, or changing its type, shape, line or radius, runs
 * Initialise, which obtains mesh and material, settles the shape and asks for a rebuild. BuildMesh
 * then writes the current values into both. Disabling gives them back through CleanUp.
 */
namespace Dravon;

/// <summary>A rectangle with round corners behind one child, outlined or filled, that needs no sprite.</summary>
public sealed class UIShapedBorder : UIFrame
{
    public enum BorderType
    {
        Outline,
        Filled,
    }

    public enum ShapeType
    {
        Freeform,

        /// <summary>All corners take the first radius.</summary>
        RoundedRectangle,
    }

    readonly UIDrawing drawing;
    Vector4 radius;

    public UIShapedBorder() => drawing = new(this);

    public BorderType Type { get; set => Set(ref field, value); }

    public ShapeType Shape { get; set => Set(ref field, value); }

    /// <summary>Also how far the child stands back from the edge, filled or not.</summary>
    public float LineWeight { get; set => Set(ref field, value); } = 5;

    public Colour Colour { get; set => Set(ref field, value); } = Colour.White;

    /// <summary>Clockwise from the top left.</summary>
    public Vector4 Radius
    {
        get => radius;
        set => Set(ref radius, value);
    }

    public bool CastShadows { get; set => Set(ref field, value); }

    public bool ReceiveShadows { get; set => Set(ref field, value); }

    public override bool HasMesh => true;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIProceduralBorder))
            return;

        // The colour goes into the quad's vertices, so rebuilding the mesh is enough; the
        // properties below need the whole of Initialise.
        Subscribe<UIShapedBorder>(nameof(Colour), InvalidateFlags.Mesh);
        Subscribe<UIShapedBorder>(
            [nameof(Type), nameof(Shape), nameof(LineWeight), nameof(Radius)],
            border => border.Initialise());
        Subscribe<UIShapedBorder>(nameof(CastShadows), border => border.OnCastShadowsChanged(border.CastShadows));
        Subscribe<UIShapedBorder>(
            nameof(ReceiveShadows), border => border.OnReceiveShadowsChanged(border.ReceiveShadows));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Initialise();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        CleanUp(releaseComponents: true, immediate: false);
    }

    public void Initialise()
    {
        // Changes made while inactive obtain nothing; OnEnabled calls this again and picks them
        // up.
        if (!ReadFlag(CoreFlags.ActiveInHierarchy))
            return;

        drawing.Obtain(UIDrawing.OwnMaterial, CastShadows, ReceiveShadows);
        if (Shader.Named(UIShaders.ShapedBorder).Alive is { } shader)
            drawing.Use(shader, UIDrawing.OwnMaterial, Colour);
        UpdateShape();
        Invalidate(InvalidateFlags.Render | InvalidateFlags.Mesh);
    }

    public void UpdateShape()
    {
        // Writes the field, because the property's setter would report a change and lead back into
        // Initialise. A radius of (8, 2, 2, 2) becomes (8, 8, 8, 8), and a later return to
        // Freeform does not restore the other three.
        if (Shape == ShapeType.RoundedRectangle)
            radius = new(radius.X);

        // The child's inset is whole, with halves going to the even number: 2.5 gives 2 and 3.5
        // gives 4. The shader gets the unrounded weight.
        var line = (int)MathF.Round(LineWeight);
        Border = new(line, line, line, line);
    }

    public void CleanUp(bool releaseComponents, bool immediate) => drawing.CleanUp(releaseComponents, immediate);

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        // Both exist only after Initialise has obtained them; until then there is nothing to write
        // to.
        var material = drawing.SharedMaterial;
        if (material == null || drawing.SharedMesh == null)
            return;

        // The arranged size is in pixels of the definition already; radius and line are not.
        var box = UIQuad.BoxOf(this);
        material.Set("_UseClipRect", 0f);
        material.Set("_Width", box.Width);
        material.Set("_Height", box.Height);
        material.Set("_Radius", Radius * UIManager.DefinitionScalar);
        // A filled border is told to the shader as a line of 0, though the child keeps its inset.
        // An outline of 5 at a scalar of 2 becomes 10.
        material.Set("_LineWeight", Type == BorderType.Filled ? 0 : LineWeight * UIManager.DefinitionScalar);
        UIMeshBuffer.WriteBox(drawing.SharedMesh, this, clipStatus, box, new(0, 0, 1, 1), Colour);
    }
}
