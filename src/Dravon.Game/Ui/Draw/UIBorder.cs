/*
 * Draws the background of a frame and can take the frame's border and its child's margin from a
 * sprite. Property changes reach subscribers, registered once for the class, that ask for a redraw
 * or a new measure or fetch another material. BuildMesh then obtains mesh and material, which also
 * resolves the sprite, describes the frame in pixels, lets the drawer compute the geometry and
 * writes that to the mesh. The drawer and its input and output are shared by all borders, so their
 * contents belong to one BuildMesh call only.
 */
using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>
/// The background of a panel, button or card: a plain colour, a texture or a nine-slice sprite behind one child.
/// </summary>
/// <remarks>
/// A nine-slice that is given no <see cref="UIDecorator.Border"/> shows its whole sprite, cut where the atlas says.
/// </remarks>
public sealed partial class UIBorder : UIFrame, IAtlas
{
    public enum BorderType
    {
        None,
        Solid,
        Material,
        NineSlice,
    }

    /// <summary>
    /// Where a nine-slice finds its picture: Atlas looks AtlasSprite up in Atlas, Sprite takes
    /// atlas and name from the Sprite asset, and Style looks AtlasSprite up among the styles.
    /// </summary>
    public enum BorderSpriteType
    {
        Atlas,
        Sprite,
        Style,
    }

    /// <summary>
    /// Refilled by each BuildMesh, so borders have to be built one after another and nothing may
    /// rely on these between calls.
    /// </summary>
    static readonly UIBorderDrawer BorderDrawer = new();
    static readonly UIBorderDrawer.DataIN DataIN = new();
    static UIBorderDrawer.DataOUT dataOUT = new();

    readonly UIDrawing drawing;
    /// <summary>
    /// Written by ResolveSprite alone. It has to run before these are read, as the properties
    /// behind them may have changed.
    /// </summary>
    UIAtlas? resolvedAtlas;
    string resolvedAtlasSprite = "";

    public UIBorder() => drawing = new(this);

    public BorderType Type { get; set => Set(ref field, value); } = BorderType.Solid;

    public BorderSpriteType SpriteType { get; set => Set(ref field, value); }

    /// <summary>Whether the centre is drawn too.</summary>
    public bool Fill { get; set => Set(ref field, value); }

    /// <summary>Goes into the material. To animate a colour, <see cref="VertexColour"/> is cheaper.</summary>
    public Colour Colour { get; set => Set(ref field, value); } = Colour.White;

    public Colour VertexColour
    {
        get;
        set
        {
            var wasOpaque = field.A == 1;
            Set(ref field, value);
            // UseSolid picks an opaque or a transparent shader by both alphas, and the
            // subscription to Colour is what fetches the material. Going from alpha 1 to 0.5
            // therefore announces Colour as well; going from 0.5 to 0.2 keeps the shader and only
            // redraws.
            if (wasOpaque != (field.A == 1))
                NotifyPropertyChanged(nameof(Colour));
        }
    } = Colour.White;

    public Material? ImageMaterial { get; set => Set(ref field, value); }

    public UIAtlas? Atlas { get; set => Set(ref field, value); }

    /// <summary>The name of the sprite, or of the style.</summary>
    [RefersTo(NameKind.Sprite)]
    public string AtlasSprite { get; set => Set(ref field, value); } = "";

    /// <summary>Drawn with the atlas's texture, in place of the atlas's material.</summary>
    public Material? AtlasOverrideMaterial { get; set => Set(ref field, value); }

    public bool SetBorderFromSprite { get; set => Set(ref field, value); }

    public bool SetInnerMarginFromSprite { get; set => Set(ref field, value); }

    public bool GenerateUV2 { get; set => Set(ref field, value); }

    public bool CastShadows { get; set => Set(ref field, value); }

    public bool ReceiveShadows { get; set => Set(ref field, value); }

    /// <summary>Below 0 the border has a material of its own.</summary>
    public int BatchingGroup { get; set => Set(ref field, value); }

    public UIAtlasSprite? Sprite { get; set => Set(ref field, value); }

    public override bool HasMesh => Type != BorderType.None;

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // OnDisabled requests a release that is not immediate; a border enabled again before it
        // happens still needs those components.
        UIManager.CancelMeshComponentDestruction(this);
        SetBorderFromAtlasSprite(); // a style needs the root, which is known only now
        SetInnerMarginFromAtlasSprite();
        Invalidate(InvalidateFlags.Render | InvalidateFlags.Mesh);
    }

    protected override void OnDisabled()
    {
        CleanUp(releaseComponents: true, immediate: false);
        base.OnDisabled();
    }

    static void RegisterPropertyChangedSubscribers()
    {
        // The subscriptions serve the whole class and get the border as an argument, so only the
        // first border registers them.
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIBorder))
            return;

        const InvalidateFlags Redraw = InvalidateFlags.Render | InvalidateFlags.Mesh;
        Subscribe<UIBorder>(
            [nameof(Type), nameof(Fill), nameof(VertexColour), nameof(GenerateUV2)],
            Redraw);

        Subscribe<UIBorder>(nameof(SetBorderFromSprite), border => border.SetBorderFromAtlasSprite());
        Subscribe<UIBorder>(nameof(SetInnerMarginFromSprite), border => border.SetInnerMarginFromAtlasSprite());
        string[] resizing =
        [
            nameof(Atlas), nameof(AtlasSprite), nameof(AtlasOverrideMaterial), nameof(ImageMaterial),
            nameof(SetBorderFromSprite),
        ];
        // A sprite or material can change the size as well as the look, so these also measure
        // again.
        Subscribe<UIBorder>(resizing, InvalidateFlags.Measure | Redraw);

        string[] changingMaterial =
        [
            nameof(Type), nameof(Colour), nameof(Atlas), nameof(AtlasSprite), nameof(Sprite),
            nameof(AtlasOverrideMaterial),
        ];
        Subscribe<UIBorder>(changingMaterial, border => border.Initialise());

        // Type has three subscriptions: one redraws, one fetches the material, and this one sets
        // the renderer's visibility.
        Subscribe<UIBorder>(nameof(Type), border => border.OnTypeChanged());
        Subscribe<UIBorder>(nameof(BatchingGroup), border => border.OnBatchingGroupChanged());
        Subscribe<UIBorder>(nameof(CastShadows), border => border.OnCastShadowsChanged(border.CastShadows));
        Subscribe<UIBorder>(nameof(ReceiveShadows), border => border.OnReceiveShadowsChanged(border.ReceiveShadows));
    }

    public override void AddChild(UIElement? childToAdd)
    {
        base.AddChild(childToAdd);
        // The margin is stored on the child, so each new child has to be given it; without a child
        // the call does nothing.
        SetInnerMarginFromAtlasSprite();
    }

    public UISkin.UIStyle? GetStyle() => drawing.FindStyle(AtlasSprite);

    /// <summary>
    /// Leaves Border as it was when no sprite or style is found. Sprite borders are pixels and are
    /// converted to units; those of a style are taken as they stand.
    /// </summary>
    public void SetBorderFromAtlasSprite()
    {
        if (!SetBorderFromSprite || Type != BorderType.NineSlice)
            return;

        // The pattern with parts does not match null, so this branch runs only when the sprite was
        // found.
        if (SpriteType != BorderSpriteType.Style && FindSprite() is var (atlas, info, uvs))
            Border = InUnits(atlas.GetBorderSizeInPixels(info, uvs));
        else if (SpriteType == BorderSpriteType.Style && GetStyle()?.Border is { } sides)
            Border = new(sides.Left, sides.Right, sides.Top, sides.Bottom);
    }

    public void SetInnerMarginFromAtlasSprite()
    {
        if (!SetInnerMarginFromSprite || Type != BorderType.NineSlice || Child == null)
            return;

        // With a style no atlas is resolved, so nothing is found and the child keeps its margin.
        if (FindSprite() is var (atlas, info, uvs))
            Child.Margin = InUnits(atlas.GetInnerMarginSizeInPixels(info, uvs));
    }

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        if (Type == BorderType.None || !drawing.IsShown(clipStatus))
        {
            // Gives up what was drawn but keeps the components, as the border is still enabled and
            // may be shown again.
            CleanUp(releaseComponents: false, immediate: false);
            return;
        }

        // Must come before Describe, which reads the sprite and the shared material that this call
        // settles.
        var mesh = ObtainMeshAndMaterial();
        Describe(DataIN);
        BorderDrawer.BuildMesh(this, clipStatus, DataIN, ref dataOUT);
        UIMeshBuffer.Write(mesh, dataOUT.MeshVertices, dataOUT.MeshUVs, dataOUT.MeshColours, dataOUT.MeshTriangles);
        if (dataOUT.MeshUV2s.Count > 0)
            mesh.SetUv(1, CollectionsMarshal.AsSpan(dataOUT.MeshUV2s));
    }

    void Describe(UIBorderDrawer.DataIN frame)
    {
        frame.Type = Type;
        frame.Outer = UIQuad.BoxOf(this);
        frame.Fill = Fill;
        frame.Colour = UIShaders.Halved(VertexColour);
        frame.Atlas = resolvedAtlas;
        frame.AtlasSprite = resolvedAtlasSprite;
        frame.Material = drawing.SharedMaterial;
        frame.Style = Type == BorderType.NineSlice && SpriteType == BorderSpriteType.Style ? GetStyle() : null;
        frame.GenerateUV2 = GenerateUV2;

        // Border is in units and the drawer works in pixels; InUnits goes the other way.
        var sides = new Vector4(Border.Left, Border.Right, Border.Top, Border.Bottom) * UIManager.DefinitionScalar;
        if (sides == Vector4.Zero)
        {
            // A frame of no thickness without its centre would be nothing at all.
            frame.Fill = true;
            // Other types keep zero sides, so their filled centre covers the whole box.
            if (Type == BorderType.NineSlice && FindSprite() is var (atlas, info, uvs))
                sides = SlicesThatFit(atlas.ShownSize(info, uvs), info, frame.Outer);
        }

        frame.Border.Left = (int)MathF.Round(sides.X);
        frame.Border.Right = (int)MathF.Round(sides.Y);
        frame.Border.Top = (int)MathF.Round(sides.Z);
        frame.Border.Bottom = (int)MathF.Round(sides.W);
    }

    /// <summary>
    /// In a box too small for them the slices shrink, so that a nearly empty bar keeps both its round ends.
    /// </summary>
    static Vector4 SlicesThatFit(Vector2 picture, UIAtlas.SpriteInfo info, Rect box)
    {
        // Border shares refer to the whole picture, so the caller passes the shown size, mirrored
        // halves included.
        var across = Fit(new Vector2(info.BorderLeft, info.BorderRight) * picture.X, box.Width);
        var down = Fit(new Vector2(info.BorderTop, info.BorderBottom) * picture.Y, box.Height);
        return new(across, down.X, down.Y);

        static Vector2 Fit(Vector2 slices, float room)
        {
            var both = slices.X + slices.Y;
            // The small allowance absorbs float error in slices that fit exactly. Truncating keeps
            // the sum within the room: slices of 10 and 10 in a room of 15 scale to 7.5 each and
            // become 7 and 7, where rounding would give 8 and 8, one pixel too many.
            return both <= room + 0.01f ? slices : Vector2.Truncate(slices * (room / both));
        }
    }

    (UIAtlas Atlas, UIAtlas.SpriteInfo Info, UIAtlas.SpriteUVs Uvs)? FindSprite()
    {
        ResolveSprite();
        return resolvedAtlas.Alive?.Find(resolvedAtlasSprite);
    }

    void ResolveSprite()
    {
        // A style has no atlas, but its name is still kept. If the Sprite asset or its atlas is
        // missing, neither branch applies and the last result stays.
        if (SpriteType != BorderSpriteType.Sprite)
            (resolvedAtlas, resolvedAtlasSprite) = (SpriteType == BorderSpriteType.Atlas ? Atlas : null, AtlasSprite);
        else if (Sprite != null && Sprite.Atlas != null)
            (resolvedAtlas, resolvedAtlasSprite) = (Sprite.Atlas, Sprite.SpriteName);
    }

    static Thickness InUnits(Thickness pixels)
    {
        // Twelve pixels at a scalar of 2 are 6 units, which Describe multiplies back to 12.
        var scalar = (int)UIManager.DefinitionScalar;
        return new(pixels.Left / scalar, pixels.Right / scalar, pixels.Top / scalar, pixels.Bottom / scalar);
    }
}
