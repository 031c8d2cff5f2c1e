namespace Dravon;

/// <summary>A frame of nine patches, cut from a sprite of an atlas.</summary>
public sealed class HUD_BorderDrawer : HUD_MeshBuilder
{
    /// <summary>Column and row of each vertex, from the bottom left.</summary>
    static readonly (int X, int Y)[] Places =
    [
        (0, 0), (3, 0), (0, 1), (3, 1), (0, 2), (3, 2), (0, 3), (3, 3),
        (1, 1), (1, 2), (2, 1), (2, 2), (1, 0), (2, 0), (1, 3), (2, 3),
    ];

    static readonly int[] MeshFilledTriangles =
    [
        0, 12, 2, 8, 2, 12, 12, 13, 8, 10, 8, 13, 13, 1, 10, 3, 10, 1, 2, 8, 4, 9, 4, 8, 10, 3, 11, 5, 11, 3,
        4, 9, 6, 14, 6, 9, 9, 11, 14, 15, 14, 11, 11, 5, 15, 7, 15, 5, 8, 10, 9, 11, 9, 10,
    ];

    public UIAtlas? UiAtlas;

    /// <summary>A new one shows in the next step; an unknown one changes nothing.</summary>
    public string AtlasSprite = "";

    /// <summary>Its x and y are the centre.</summary>
    public Rect Outer;

    public float Border;
    public Material? OverrideMaterialSD, OverrideMaterialHD;

    string? builtSprite;

    protected override void OnCreated() => BuildMesh();

    protected override void OnStep()
    {
        if (AtlasSprite != builtSprite)
            BuildMesh();
    }

    public void BuildMesh()
    {
        builtSprite = AtlasSprite;
        if (UiAtlas == null || UiAtlas.GetNamedSpriteInfo(AtlasSprite) is not { } sprite
            || UiAtlas.GetNamedSpriteUVs(AtlasSprite) is not { } uv)
            return;

        var (min, max) = (Outer.Min - Outer.Size / 2, Outer.Min + Outer.Size / 2);
        float[] x = [min.X, min.X + Border, max.X - Border, max.X], y = [min.Y, min.Y + Border, max.Y - Border, max.Y];
        float[] u = [uv.Left, uv.Left + uv.Width * sprite.BorderLeft, uv.Right - uv.Width * sprite.BorderRight, uv.Right];
        float[] v = [uv.Bottom, uv.Bottom - uv.Height * sprite.BorderBottom, uv.Top + uv.Height * sprite.BorderTop, uv.Top];
        SetMesh(
            Array.ConvertAll(Places, at => new Vector3(x[at.X], y[at.Y], 0)),
            Array.ConvertAll(Places, at => new Vector2(u[at.X], 1 - v[at.Y])), MeshFilledTriangles, Colour.White);

        var own = UIManager.Definition == UIDefinition.HD ? OverrideMaterialHD : OverrideMaterialSD;
        Host.GetOrAdd<MeshRenderer>().SharedMaterial = own.Alive ?? UiAtlas.GetActiveMaterial(panicLoad: true);
    }
}
