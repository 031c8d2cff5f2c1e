/*
 * Builds a flat quad around the object's origin when it is created and again at each call of
 * UpdateMesh; a changed field shows only after such a call. The material is chosen first, then its
 * texture gives the size in pixels, which is turned into units for the four corners.
 */
namespace Dravon;

/// <summary>A quad as large as its sprite, or its material's texture, at 100 pixels to the unit.</summary>
public sealed class HUDImageQuad : HUD_MeshBuilder
{
    const float PixelsPerUnit = 100;

    public bool UseAtlas;
    public UIAtlas? Atlas;

    [RefersTo(NameKind.Sprite)]
    public string AtlasSprite = "";

    /// <summary>A copy of it draws the atlas's texture.</summary>
    public Material? AtlasOverrideMaterial;

    public float GeneratedScaleX = 1, GeneratedScaleY = 1;

    Material? overrideCopy;

    protected override void OnCreated() => UpdateMesh();

    protected override void OnDestroyed()
    {
        Destroy(overrideCopy);
        base.OnDestroyed();
    }

    public void UpdateMesh()
    {
        var uv = UseAtlas ? Atlas.Alive?.GetNamedSpriteUVs(AtlasSprite) : new UIAtlas.SpriteUVs();
        // With no UVs or no renderer the mesh is emptied, so that no earlier quad stays visible.
        if (uv == null || Get<Renderer>().Alive is not { } renderer)
        {
            SetMesh([], [], [], Colour.White);
            return;
        }

        // Must come before the size is worked out, which reads the texture from the renderer's
        // material.
        if (UseAtlas)
            renderer.SharedMaterial = AtlasMaterial();

        var pixels = renderer.SharedMaterial.Alive?.MainTexture.Alive is { } texture
            ? Vector2.Round(new Vector2(uv.Width * texture.Width, uv.Height * texture.Height))
            : Vector2.One;
        // Half the size, as the corners lie to both sides of the origin: 200 pixels at scale 1
        // without an atlas give 200 / (2 * 100) = 1, so the quad reaches from -1 to 1.
        var half = pixels * new Vector2(GeneratedScaleX, GeneratedScaleY)
            / (2 * PixelsPerUnit * (UseAtlas ? UIManager.DefinitionScalar : 1));
        SetMesh(
            [new(-half.X, half.Y, 0), new(half.X, half.Y, 0), new(-half.X, -half.Y, 0), new(half.X, -half.Y, 0)],
            [new(uv.Left, 1 - uv.Top), new(uv.Right, 1 - uv.Top), new(uv.Left, 1 - uv.Bottom), new(uv.Right, 1 - uv.Bottom)],
            [0, 1, 2, 2, 1, 3], Colour.White);
    }

    Material? AtlasMaterial()
    {
        var material = Atlas.Alive?.GetActiveMaterial(panicLoad: true);
        // The former copy goes before another is made, so repeated updates never hold more than
        // one.
        Destroy(overrideCopy);
        if (AtlasOverrideMaterial == null)
            return material;

        return overrideCopy = new Material(AtlasOverrideMaterial) { MainTexture = material.Alive?.MainTexture };
    }
}
