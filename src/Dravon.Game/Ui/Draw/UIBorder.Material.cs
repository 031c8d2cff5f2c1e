namespace Dravon;

public sealed partial class UIBorder
{
    /// <summary>Kept, because the material comes and goes with the border's place on screen.</summary>
    Dictionary<string, float>? materialFloatValues;

    /// <summary>A border with values of its own leaves its group: pressing one button must not light up all.</summary>
    int MaterialGroup => materialFloatValues == null ? BatchingGroup : UIDrawing.OwnMaterial;

    /// <summary>Takes the material that the present properties call for.</summary>
    public void Initialise()
    {
        if (!ReadFlag(CoreFlags.ActiveInHierarchy))
            return;

        ObtainMeshAndMaterial();
        Invalidate(InvalidateFlags.Render | InvalidateFlags.Mesh);
    }

    public void CleanUp(bool releaseComponents, bool immediate) => drawing.CleanUp(releaseComponents, immediate);

    public void ReleaseAtlasReferences()
    {
        if (Type == BorderType.NineSlice)
            CleanUp(releaseComponents: false, immediate: false);
    }

    public bool SetMaterialPressed(bool pressed) => SetMaterialValue(UIShaders.Pressed, pressed ? 1 : 0);

    /// <returns>False when there is no material yet; it gets the value when it comes.</returns>
    public bool SetMaterialValue(string name, float value)
    {
        materialFloatValues ??= [];
        materialFloatValues[name] = value;
        if (drawing.SharedMaterial == null)
            return false;

        ObtainMeshAndMaterial();
        return true;
    }

    /// <summary>Reaches every element that shares the material.</summary>
    public bool SetMaterialScale(Vector2 scale)
    {
        drawing.SharedMaterial.Alive?.MainScale = scale;
        return drawing.SharedMaterial != null;
    }

    /// <summary>Reaches every element that shares the material.</summary>
    public bool SetMaterialColour(string name, Colour colour)
    {
        drawing.SharedMaterial.Alive?.Set(name, colour);
        return drawing.SharedMaterial != null;
    }

    void SetMaterialColour() => SetMaterialColour(UIShaders.TintColour, UIShaders.Halved(Colour));

    void SetMaterialValues()
    {
        if (materialFloatValues == null || drawing.SharedMaterial == null)
            return;

        foreach (var (name, value) in materialFloatValues)
            drawing.SharedMaterial.Set(name, value);
    }

    /// <summary>While the border drew nothing, showing and hiding have passed its renderer by.</summary>
    void OnTypeChanged() => drawing.MeshRenderer.Alive?.Enabled = GetIsVisibleInHierarchy();

    void OnBatchingGroupChanged()
    {
        drawing.ReleaseMaterial();
        Initialise();
    }

    Mesh ObtainMeshAndMaterial()
    {
        var mesh = drawing.Obtain(BatchingGroup, CastShadows, ReceiveShadows);
        ResolveSprite();
        var found = Type switch
        {
            BorderType.None => false,
            BorderType.Solid => UseSolid(),
            BorderType.Material => Use(ImageMaterial, ImageMaterial.Alive?.MainTexture),
            BorderType.NineSlice => SpriteType == BorderSpriteType.Style ? UseStyle() : UseAtlas(),
        };
        if (!found)
            drawing.ReleaseMaterial();

        SetMaterialColour();
        SetMaterialValues();
        return mesh;
    }

    bool UseSolid()
    {
        var shader =
            Shader.Named(Colour.A == 1 && VertexColour.A == 1 ? UIShaders.DiffuseSolid : UIShaders.TransparentSolid);
        if (shader != null)
            drawing.Use(shader, MaterialGroup, Colour);
        return shader != null;
    }

    bool UseStyle()
    {
        var shader = Shader.Named(UIShaders.Transparent);
        if (shader == null || GetStyle() is not { } style)
            return false;

        drawing.Use(shader, UIDrawing.OwnMaterial, Colour).MainTexture = style.Texture;
        return true;
    }

    bool UseAtlas()
    {
        var material = resolvedAtlas.Alive?.GetActiveMaterial(true);
        return material != null && Use(AtlasOverrideMaterial.Alive ?? material, material.MainTexture);
    }

    bool Use(Material? original, Texture? texture)
    {
        if (original != null)
            drawing.Use(original, MaterialGroup, Colour, texture);
        return original != null;
    }
}
