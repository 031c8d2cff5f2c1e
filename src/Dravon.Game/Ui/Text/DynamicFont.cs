namespace Dravon;

/// <summary>A font file at one size that renders the characters asked of it into a texture of its own.</summary>
public sealed class DynamicFont : DataAsset
{
    /// <param name="Place">In texels, rows counted from the top of the glyphs.</param>
    public readonly record struct Entry(int Code, float Advance, RectInt Place, int BearingX, int BearingY);

    const int FirstSide = 256;
    const int LargestSide = 4096;

    public string FontName = "";
    public int FontSize = 16;

    readonly OrderedDictionary<int, Entry> entries = [];
    ShelfPacker packer = new(FirstSide, FirstSide);
    Texture? texture;

    /// <summary>Called when the texture has grown and every glyph has a new place.</summary>
    [Runtime]
    public Action? TextureRebuildCallback { get; set; }

    public Texture Texture =>
        texture = texture.Alive ?? new Texture(FirstSide, FirstSide, PixelFormat.Alpha8) { Wrap = Wrap.Clamp };

    public IEnumerable<Entry> CharacterInfo => entries.Values;

    public void RequestCharactersInTexture(string characters)
    {
        var wanted = entries.Keys.Union(characters.EnumerateRunes().Select(rune => rune.Value)).ToList();
        var rebuilt = false;
        while (!wanted.TrueForAll(Render) && Texture.Width < LargestSide)
        {
            Texture.Resize(2 * Texture.Width, 2 * Texture.Height);
            packer = new(Texture.Width, Texture.Height);
            entries.Clear();
            rebuilt = true;
        }

        if (rebuilt)
            TextureRebuildCallback?.Invoke();
    }

    /// <returns>False when there is no room for it.</returns>
    bool Render(int code)
    {
        if (entries.ContainsKey(code))
            return true;

        var text = char.ConvertFromUtf32(code);
        var style = new TextStyle(FontName, FontSize) { Tight = true };
        var image = TextRaster.Measure(text, style);
        if (packer.Place(image.Width + 1, image.Height + 1) is not { } place)
            return false;

        TextRaster.Draw(Texture, place.X, place.Y, text, style);
        entries[code] =
            new(code, image.Advance, new(place.X, place.Y, image.Width, image.Height), image.BearingX, image.BearingY);
        return true;
    }
}
