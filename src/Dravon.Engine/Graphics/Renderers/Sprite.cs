namespace Dravon.Engine;

/// <summary>A part of a texture with a size in the world.</summary>
public sealed class Sprite : DataAsset
{
    public Texture? Texture;

    /// <summary>In pixels from the bottom left. An empty one means the whole texture.</summary>
    public Rect Part;

    /// <summary>The point that stands where the object is, in shares of the part.</summary>
    public Vector2 Pivot = new(0.5f);

    public float PixelsPerUnit = 100;

    internal Rect Pixels => Part.Width > 0 || Texture == null ? Part : new Rect(0, 0, Texture.Width, Texture.Height);

    internal Rect Area => new(-Pivot * Pixels.Size / PixelsPerUnit, Pixels.Size / PixelsPerUnit);

    /// <summary>Finds what content names: a sprite's asset, or a picture, which is then taken whole.</summary>
    public static Sprite Parse(string path) => Packaged.Named<Sprite>(path).Alive ?? new Sprite
    {
        Name = path,
        Texture = Packaged.Named<Texture>(path).Alive ?? throw new FormatException($"there is no sprite \"{path}\""),
    };
}
