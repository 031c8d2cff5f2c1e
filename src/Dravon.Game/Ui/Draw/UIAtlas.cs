/*
 * Keeps a list of sprites and, for each of the two definitions, where they lie in that
 * definition's texture. A sprite is one index into three lists, Sprites and the SpriteUVs of both
 * definitions, so adding and deleting must change them together. Callers turn a name into an index
 * through a lookup that is built when needed, then ask for the record, the place or a size in
 * pixels. Materials, places and sizes come from the definition active at that moment, and asking
 * for a size can load the material.
 */
namespace Dravon;

/// <summary>Many sprites packed into one texture, once for each definition.</summary>
public sealed partial class UIAtlas : DataAsset
{
    /// <summary>
    /// Decides how UILOD fetches the material: Resource by its resource path, AssetBundle by its
    /// asset path through a reference that a forced unload gives back.
    /// </summary>
    public enum DeployType
    {
        Resource,
        AssetBundle,
    }

    public bool AutoRebuildOnChange = true;
    public bool EnsureAtlasIsSquare = true;
    public DeployType AssetDeployType;
    public List<SpriteInfo> Sprites = [];
    public UILOD LodInfoSD = new();
    public UILOD LodInfoHD = new();

    readonly Dictionary<string, int> lookupNameToIndex = new(StringComparer.Ordinal);
    /// <summary>
    /// The sprite count when the lookup was built; another count now means the lookup is stale.
    /// Renaming a sprite in place keeps the count, so it has to be followed by ClearNameLookup.
    /// </summary>
    int spritesInLookup;

    public UILOD GetActiveLOD() => UIManager.Definition == UIDefinition.HD ? LodInfoHD : LodInfoSD;

    public UILOD GetLODInfoSD() => LodInfoSD;

    public UILOD GetLODInfoHD() => LodInfoHD;

    public void LoadMaterial() => GetActiveLOD().LoadMaterial(this);

    /// <summary>
    /// Sets no lock, so the next request that may load brings the material back.
    /// </summary>
    public void DestroyMaterial() => GetActiveLOD().DestroyMaterial();

    /// <summary>Unloads the material and keeps it away until <see cref="ForceLoadMaterial"/>.</summary>
    public void ForceUnloadMaterial() => GetActiveLOD().ForceUnloadMaterial(AssetDeployType, lockMaterial: true);

    /// <summary>Also has the elements that went without it drawn again.</summary>
    public void ForceLoadMaterial()
    {
        GetActiveLOD().ForceLoadMaterial(this);
        foreach (var element in SceneObject.All<UIElement>(inactive: false))
        {
            // Sizes taken from the texture were zero while the material was away, hence the new
            // measuring. Elements that use other atlases are caught too.
            if (element is IAtlas)
                element.Invalidate(UIElement.InvalidateFlags.Measure | UIElement.InvalidateFlags.Mesh);
        }
    }

    /// <param name="panicLoad">Load it now if it is not there.</param>
    public Material? GetActiveMaterial(bool panicLoad) => GetActiveLOD().GetMaterial(this, panicLoad);

    public int GetSpriteCount() => Sprites.Count;

    /// <summary>
    /// A sorted copy, so a position in it is not a sprite index.
    /// </summary>
    public List<string> GetSpriteNames() => [.. Sprites.Select(sprite => sprite.Name).Order(StringComparer.Ordinal)];

    /// <returns>The last sprite of that name, or -1.</returns>
    public int GetSpriteIndex(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return -1;

        if (spritesInLookup != Sprites.Count)
        {
            lookupNameToIndex.Clear();
            for (var i = 0; i < Sprites.Count; i++)
                lookupNameToIndex[Sprites[i].Name] = i;
            spritesInLookup = Sprites.Count;
        }

        return lookupNameToIndex.GetValueOrDefault(name, -1);
    }

    public SpriteInfo? GetSpriteInfo(int index) => index >= 0 && index < Sprites.Count ? Sprites[index] : null;

    public SpriteInfo? GetNamedSpriteInfo(string? name) => GetSpriteInfo(GetSpriteIndex(name));

    public SpriteUVs? GetSpriteUVs(int index) => GetActiveLOD().GetSpriteUVs(index);

    public SpriteUVs? GetNamedSpriteUVs(string? name) => GetSpriteUVs(GetSpriteIndex(name));

    public void SetSpriteInfo(int index, SpriteInfo info)
    {
        Sprites[index] = info;
        // The new record may bear another name while the count stays the same, which
        // GetSpriteIndex would not notice.
        ClearNameLookup();
    }

    /// <summary>
    /// The name must exist: an unknown one gives -1, on which the list throws.
    /// </summary>
    public void SetNamedSpriteInfo(string name, SpriteInfo info) => SetSpriteInfo(GetSpriteIndex(name), info);

    public void AddNewSprite(string name)
    {
        Sprites.Add(new() { Name = name });
        // Both definitions get an entry at the new sprite's index, spanning the whole texture
        // until it is set.
        LodInfoSD.SpriteUVs.Add(new());
        LodInfoHD.SpriteUVs.Add(new());
        ClearNameLookup();
    }

    public void DeleteSprite(string name)
    {
        var index = Sprites.FindIndex(sprite => sprite.Name == name);
        if (index < 0)
            return;

        Sprites.RemoveAt(index);
        // Later sprites move down by one in all three lists, so an index taken before this call
        // may now mean another sprite.
        LodInfoSD.SpriteUVs.RemoveAt(index);
        LodInfoHD.SpriteUVs.RemoveAt(index);
        ClearNameLookup();
    }

    public void ClearNameLookup()
    {
        lookupNameToIndex.Clear();
        spritesInLookup = 0;
    }

    /// <summary>The stored part of the sprite: half of a mirrored one.</summary>
    public Size GetSizeInPixels(SpriteUVs uvs)
    {
        var stored = StoredSize(uvs);
        return new(MathF.Round(stored.X), MathF.Round(stored.Y));
    }

    /// <param name="into">Takes the result, for callers that ask in every step.</param>
    public Thickness GetBorderSizeInPixels(SpriteInfo info, SpriteUVs uvs, Thickness? into = null) => InPixels(
        ShownSize(info, uvs), new(info.BorderLeft, info.BorderRight, info.BorderTop, info.BorderBottom), into ?? new());

    public Thickness GetInnerMarginSizeInPixels(SpriteInfo info, SpriteUVs uvs) => InPixels(
        StoredSize(uvs), new(info.InnerMarginLeft, info.InnerMarginRight, info.InnerMarginTop, info.InnerMarginBottom), new());

    internal (UIAtlas Atlas, SpriteInfo Info, SpriteUVs Uvs)? Find(string? name)
    {
        var index = GetSpriteIndex(name);
        if (index < 0 && !string.IsNullOrEmpty(name))
            Log.WrongName("sprite", name, Name);
        // Null also when the active definition has no place at this index.
        return GetSpriteInfo(index) is { } info && GetSpriteUVs(index) is { } uvs ? (this, info, uvs) : null;
    }

    /// <summary>Pixels of the whole picture, mirrored halves included.</summary>
    internal Vector2 ShownSize(SpriteInfo info, SpriteUVs uvs) =>
        StoredSize(uvs) * new Vector2(info.MirrorHorizontally ? 2 : 1, info.MirrorVertically ? 2 : 1);

    /// <summary>
    /// Loads the material if need be, since shares give no pixels without a texture. With Left 0.25
    /// and Right 0.5 in a texture 1024 wide, 256 pixels are stored; ShownSize makes that 512 for a
    /// horizontally mirrored sprite, and a BorderLeft of 0.125 then comes to 64.
    /// </summary>
    Vector2 StoredSize(SpriteUVs uvs)
    {
        var texture = GetActiveMaterial(true).Alive?.MainTexture;
        return texture == null || texture is CubeTexture
            ? Vector2.Zero
            : new(uvs.Width * texture.Width, uvs.Height * texture.Height);
    }

    /// <param name="shares">Left, right, top, bottom.</param>
    static Thickness InPixels(Vector2 size, Vector4 shares, Thickness into)
    {
        // Left and right are shares of the width, top and bottom of the height. Halves round to
        // the even number, so 2.5 becomes 2.
        var sides = Vector4.Round(shares * new Vector4(size.X, size.X, size.Y, size.Y));
        into.Set((int)sides.X, (int)sides.Y, (int)sides.Z, (int)sides.W);
        return into;
    }
}
