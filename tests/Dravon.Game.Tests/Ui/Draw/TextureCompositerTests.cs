/*
 * Checks colour arithmetic on single values: how a texture layer blends with the one below it, and
 * how two hues are mixed. The textures are flat greys of four pixels, so an expected value can be
 * worked out by hand.
 */
namespace Dravon.Game.Tests;

public class TextureCompositerTests
{
    /// <summary>
    /// Base 0.4 and layer 0.75 give, for example, 1.15 held to 1 when added, 0.4 * 0.75 = 0.3 when
    /// multiplied, and 1 - 0.6 * 0.25 = 0.85 for Screen.
    /// </summary>
    [Theory]
    [InlineData(TextureLayer.BlendMode.Normal, 0.75f)]
    [InlineData(TextureLayer.BlendMode.Additive, 1)]
    [InlineData(TextureLayer.BlendMode.Subtractive, 0)]
    [InlineData(TextureLayer.BlendMode.Multiply, 0.3f)]
    [InlineData(TextureLayer.BlendMode.Screen, 0.85f)]
    [InlineData(TextureLayer.BlendMode.Overlay, 0.6f)]
    [InlineData(TextureLayer.BlendMode.SoftLight, 0.52f)]
    public void A_layer_blends_only_where_it_lies(TextureLayer.BlendMode mode, float expected)
    {
        using var loop = GameLoop.Headless();
        var stack = new TextureComposite
        {
            TextureLayers =
                [new() { Texture = Grey(0.4f) }, new() { Texture = Grey(0.75f), Blend = mode, Offset = new(-3, 0) }],
        };

        var pixels = new SceneObject("Compositer").Add<TextureCompositer>().Composite(stack)!.GetPixels();

        // An offset of -3 leaves the four pixel layer over pixel 0 alone, so pixel 1 keeps the
        // base's 0.4.
        Assert.Equal(expected, pixels[0].G, 0.01f);
        Assert.Equal(0.4f, pixels[1].G, 0.01f);
    }

    /// <summary>
    /// From 340 to 20 is 40 degrees through zero, and a quarter of that gives 350.
    /// </summary>
    [Theory]
    [InlineData(340, 20, 0.25f, 350)]
    [InlineData(20, 340, 0.75f, 350)]
    [InlineData(0, 120, 0.5f, 60)]
    public void Hues_mix_the_short_way_round(float from, float to, float share, float hue)
    {
        ColourHSV.Lerp(new ColourHSV(from, 1, 1, 1), new ColourHSV(to, 1, 1, 1), share).ToColour(out var mixed);

        Assert.Equal(hue, new ColourHSV(mixed).H, 0.01f);
    }

    static Texture Grey(float level)
    {
        var texture = new Texture(4, 1, PixelFormat.Rgba32) { Readable = true };
        texture.SetPixels([.. Enumerable.Repeat(new Colour(level, level, level), 4)]);
        return texture;
    }
}
