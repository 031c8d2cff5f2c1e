/*
 * Keeps the material, size and mesh of an image in step with its properties. The setters go
 * through Set, and subscribers registered once for the type invalidate measure, render or mesh
 * and, for a change of source, fetch a material through Initialise. The UIDrawing holds mesh,
 * material and components. BuildMesh calls Initialise itself when it finds no material, so a
 * handler may drop the material and ask for a redraw. Layout and drawing look up their source by
 * Type: with FindSprite, with GetStyle or in ImageMaterial.
 */
namespace Dravon;

/// <summary>A picture in the UI: an icon, a portrait, or a gauge that shows part of itself.</summary>
public sealed partial class UIImage : UIElement, IAtlas
{
    public enum ImageType
    {
        Atlas,
        Material,
        /// <summary>
        /// Takes atlas and name from the Sprite asset, which overwrites what Atlas and AtlasSprite
        /// held.
        /// </summary>
        Sprite,
        Style,
    }

    const InvalidateFlags Redraw = InvalidateFlags.Render | InvalidateFlags.Mesh;

    readonly UIDrawing drawing;

    // A sprite asset writes these two without a notice.
    UIAtlas? atlas;
    string atlasSprite = "";

    public UIImage() => drawing = new(this);

    public ImageType Type { get; set => Set(ref field, value); }

    public UIAtlas? Atlas
    {
        get => atlas;
        set => Set(ref atlas, value);
    }

    /// <summary>The name of the sprite, or of the style.</summary>
    [RefersTo(NameKind.Sprite)]
    public string AtlasSprite
    {
        get => atlasSprite;
        set => Set(ref atlasSprite, value);
    }

    /// <summary>The picture itself, or for a sprite the material to draw the atlas's texture with.</summary>
    public Material? ImageMaterial { get; set => Set(ref field, value); }

    public UIContent.Stretch Stretch { get; set => Set(ref field, value); } = UIContent.Stretch.Uniform;

    public UIContent.StretchDirection StretchDirection { get; set => Set(ref field, value); } =
        UIContent.StretchDirection.Both;

    /// <summary>Goes into the material. To animate a colour, <see cref="VertexColour"/> is cheaper.</summary>
    public Colour TintColour { get; set => Set(ref field, value); } = Colour.White;

    /// <summary>
    /// Goes into the mesh with each rebuild, so a change leaves the material, and the sharing of
    /// it, as it is.
    /// </summary>
    public Colour VertexColour { get; set => Set(ref field, value); } = Colour.White;

    public FillDirectionType FillType { get; set => Set(ref field, value); }

    /// <summary>The share that is shown, kept to three decimals. Nothing out of nothing shows nothing.</summary>
    public float FillAmount { get; set => Set(ref field, float.IsNaN(value) ? 0 : QOR.Math.Round(value, 3)); } = 1;

    [AlsoNamed("uvOffset")]
    public Vector2 UVOffset { get; set => Set(ref field, value); }

    [AlsoNamed("uvScale")]
    public Vector2 UVScale { get; set => Set(ref field, value); } = Vector2.One;

    public bool CastShadows { get; set => Set(ref field, value); }

    public bool ReceiveShadows { get; set => Set(ref field, value); }

    /// <summary>Below 0 the image has a material of its own.</summary>
    public int BatchingGroup { get; set => Set(ref field, value); }

    public UIAtlasSprite? Sprite { get; set => Set(ref field, value); }

    public override bool HasMesh => true;

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // OnDisabled gives the components back without asking for it at once, so a release may
        // still be pending when the image is enabled again.
        UIManager.CancelMeshComponentDestruction(this);
        Invalidate(Redraw);
    }

    protected override void OnDisabled()
    {
        // With the material gone as well, the first BuildMesh after enabling fetches a new one.
        CleanUp(releaseComponents: true, immediate: false);
        base.OnDisabled();
    }

    static void RegisterPropertyChangedSubscribers()
    {
        // The subscriptions belong to the type and are handed the image concerned, so only the
        // first image to be created makes them.
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIImage))
            return;

        Subscribe<UIImage>(nameof(Type), image => image.Initialise());
        Subscribe<UIImage>(nameof(Type), Redraw);
        Subscribe<UIImage>(nameof(Atlas), image => image.OnAtlasChanged());
        Subscribe<UIImage>(nameof(AtlasSprite), image => image.OnAtlasSpriteChanged());
        Subscribe<UIImage>(nameof(Stretch), InvalidateFlags.Measure | InvalidateFlags.Mesh);
        Subscribe<UIImage>(nameof(StretchDirection), InvalidateFlags.Measure | InvalidateFlags.Mesh);
        Subscribe<UIImage>(nameof(ImageMaterial), image => image.OnImageMaterialChanged());
        Subscribe<UIImage>(nameof(TintColour), image => image.OnColorChanged());
        Subscribe<UIImage>(nameof(VertexColour), Redraw);
        Subscribe<UIImage>(nameof(CastShadows), image => image.OnCastShadowsChanged(image.CastShadows));
        Subscribe<UIImage>(nameof(ReceiveShadows), image => image.OnReceiveShadowsChanged(image.ReceiveShadows));
        // These are read only while the mesh is built; neither the size nor the material depends
        // on them.
        Subscribe<UIImage>(
            [nameof(FillType), nameof(FillAmount), nameof(UVOffset), nameof(UVScale)],
            InvalidateFlags.Mesh);
        Subscribe<UIImage>(nameof(BatchingGroup), image => image.OnBatchingGroupChanged());
        Subscribe<UIImage>(nameof(Sprite), image => image.OnAtlasChanged());
    }

    /// <summary>
    /// Takes the material that the present properties call for. Without a picture it keeps the one it has.
    /// </summary>
    public void Initialise()
    {
        // Changes made while the image is inactive fetch nothing. BuildMesh catches up once it is
        // shown without a material.
        if (!ReadFlag(CoreFlags.ActiveInHierarchy))
            return;

        // This has to come before Use: the material is handed to the renderer at the moment it is
        // taken up, and a renderer obtained afterwards would not get it here.
        drawing.Obtain(BatchingGroup, CastShadows, ReceiveShadows);
        if (Type == ImageType.Material)
        {
            Use(ImageMaterial, ImageMaterial.Alive?.MainTexture);
        }
        else if (Type == ImageType.Style)
        {
            if (GetStyle() is not { } style)
                return;

            // Serves only as a pattern. The drawing uses a copy of it, so it can be destroyed as
            // soon as Use has returned.
            var plain = UIShaders.NewMaterial(UIShaders.Transparent);
            Use(plain, style.Texture);
            Destroy(plain);
        }
        else if (FindSprite() is var (source, _, _) && source.GetActiveMaterial(true).Alive is { } material)
        {
            // ImageMaterial replaces the atlas's material but not its picture: the texture still
            // comes from the atlas.
            Use(ImageMaterial.Alive ?? material, material.MainTexture);
        }
    }

    public void CleanUp(bool releaseComponents, bool immediate) => drawing.CleanUp(releaseComponents, immediate);

    public void ReleaseAtlasReferences()
    {
        // Dropping the material lets go of the atlas's texture. The components stay, and the next
        // BuildMesh fetches a material again.
        if (Type == ImageType.Atlas)
            CleanUp(releaseComponents: false, immediate: false);
    }

    public UISkin.UIStyle? GetStyle() => drawing.FindStyle(AtlasSprite);

    /// <summary>Writes to <see cref="ImageMaterial"/> and to the material in use.</summary>
    public void SetMaterialColour(Colour colour, string propertyName)
    {
        // The image draws with a copy, so a write to ImageMaterial alone would not show. In a
        // batching group that copy comes from the cache and may be drawn by other elements too.
        ImageMaterial.Alive?.Set(propertyName, colour);
        drawing.SharedMaterial.Alive?.Set(propertyName, colour);
    }

    /// <summary>Writes to <see cref="ImageMaterial"/> and to the material in use.</summary>
    public void SetMaterialTexture(Texture? texture, string propertyName)
    {
        ImageMaterial.Alive?.Set(propertyName, texture);
        drawing.SharedMaterial.Alive?.Set(propertyName, texture);
    }

    protected override Size MeasureOverride(Size constraint) => MeasureArrangeHelper(constraint);

    protected override Size ArrangeOverride(Size finalSize) => MeasureArrangeHelper(finalSize);

    Size MeasureArrangeHelper(Size room)
    {
        // There is no default arm, so a new ImageType needs one here or measuring throws.
        var natural = Type switch
        {
            ImageType.Atlas or ImageType.Sprite =>
                FindSprite() is var (source, info, uvs) ? source.ShownSize(info, uvs) : default,
            ImageType.Material => SizeOf(ImageMaterial.Alive?.MainTexture),
            ImageType.Style => SizeOf(GetStyle()?.Texture),
        };
        // A missing source takes no room, and no scale is worked out for it.
        if (natural == Vector2.Zero)
            return Size.Zero;

        // The factors apply to each axis: 64 by 32 with a factor of 2 on both gives 128 by 64.
        var scale = UIContent.ComputeScaleFactor(room, new(natural.X, natural.Y), Stretch, StretchDirection);
        return new(natural.X * scale.Width, natural.Y * scale.Height);

        static Vector2 SizeOf(Texture? texture) => texture == null ? default : new(texture.Width, texture.Height);
    }

    (UIAtlas Atlas, UIAtlas.SpriteInfo Info, UIAtlas.SpriteUVs Uvs)? FindSprite()
    {
        if (Type == ImageType.Sprite)
        {
            // Without an asset or its atlas there is no sprite, and the two fields keep their
            // earlier values.
            if (Sprite == null || Sprite.Atlas == null)
                return null;
            (atlas, atlasSprite) = (Sprite.Atlas, Sprite.SpriteName);
        }

        // The fields were written directly because this runs during measuring and mesh building,
        // where a notice would call Initialise and invalidate the layout again.
        return atlas.Alive?.Find(atlasSprite);
    }

    void Use(Material? original, Texture? texture)
    {
        if (original == null)
            return;

        var material = drawing.Use(original, BatchingGroup, TintColour, texture);
        // The material may be new, so the tint is written after every Use. The cache was asked for
        // this same tint, so sharers agree on it.
        material.Set(UIShaders.TintColour, UIShaders.Halved(TintColour));
    }

    void OnAtlasChanged() => OnSourceChanged(Atlas != null);

    void OnAtlasSpriteChanged() => OnSourceChanged(!string.IsNullOrEmpty(AtlasSprite));

    void OnImageMaterialChanged() => OnSourceChanged(ImageMaterial != null);

    /// <summary>
    /// Clearing a source that Type does not depend on does no lasting harm. An atlas image that
    /// loses its ImageMaterial drops its material here, and the redraw fetches the atlas's own
    /// through Initialise.
    /// </summary>
    void OnSourceChanged(bool present)
    {
        if (present)
            Initialise();
        else
            CleanUp(releaseComponents: false, immediate: false);
        Invalidate(InvalidateFlags.Measure | Redraw);
    }

    /// <summary>
    /// Recolour moves to the material for the new tint before anything is written; the other way
    /// round, elements sharing the old one would change colour too. Without a material nothing
    /// happens, as Use writes the tint later.
    /// </summary>
    void OnColorChanged() =>
        drawing.Recolour(TintColour).Alive?.Set(UIShaders.TintColour, UIShaders.Halved(TintColour));

    void OnBatchingGroupChanged()
    {
        // The drawing notes a group only when it takes up a different material. Releasing first
        // makes sure that the new group is noted, even where the same copy could have been kept.
        drawing.ReleaseMaterial();
        Initialise();
        Invalidate(Redraw);
    }
}
