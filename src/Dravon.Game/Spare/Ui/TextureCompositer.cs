/*
 * Merges a stack of layers from the lowest to the highest. Composite makes the result from the
 * first layer that has a picture, then hands it to CombineTextureLayers as source and target at
 * once, so that each layer lands on what is already below it. That method cuts out the overlap,
 * BlendInto tints and mixes its pixels in memory, and the part goes back into the target.
 */
namespace Dravon;

/// <summary>Flattens stacks of tinted, blended pictures into single textures.</summary>
public sealed class TextureCompositer : Script
{
    public List<TextureComposite> TextureComposites = [];

    /// <returns>A new texture of the size of the lowest layer; null when no layer has a picture.</returns>
    public Texture? Composite(TextureComposite? composite)
    {
        Texture? result = null;
        foreach (var layer in composite?.TextureLayers ?? [])
        {
            if (layer.Texture == null)
                continue;

            if (result == null)
            {
                result = new Texture(layer.Texture.Width, layer.Texture.Height, PixelFormat.Rgba32) { Readable = true };
                // An unreadable lowest picture still sets the size of the result, but adds no
                // pixels.
                if (layer.Texture.Readable)
                    result.SetPixels(layer.Texture.GetPixels());
            }

            // The lowest layer too: laying it over its own copy is what tints it.
            CombineTextureLayers(layer, result, result);
        }

        return result;
    }

    /// <summary>Lays the layer over the source and writes the covered part into the target.</summary>
    public static void CombineTextureLayers(TextureLayer layer, Texture source, Texture target)
    {
        var picture = layer.Texture;
        if (picture == null)
            return;

        int offsetX = (int)layer.Offset.X, offsetY = (int)layer.Offset.Y;
        // Cuts the picture to the source. With an offset of -10, a picture 64 wide and a source
        // 256 wide, left is 0 and width 54, and the picture is read from its column 10.
        int left = int.Max(0, offsetX), bottom = int.Max(0, offsetY);
        var width = int.Min(source.Width, offsetX + picture.Width) - left;
        var height = int.Min(source.Height, offsetY + picture.Height) - bottom;
        if (width > 0 && height > 0)
        {
            layer.ErrorReadWrite = !picture.Readable;
            if (layer.ErrorReadWrite)
            {
                target.SetPixels(source.GetPixels());
                return;
            }

            var covered = new RectInt(left, bottom, width, height);
            var pixels = source.GetPixels(covered);
            BlendInto(pixels, picture.GetPixels(new RectInt(left - offsetX, bottom - offsetY, width, height)), layer);
            target.SetPixels(pixels, covered);
        }

        target.Apply();
    }

    /// <summary>
    /// Changes pixels in place. Both arrays must cover the same area, as they are matched by index.
    /// </summary>
    static void BlendInto(Colour[] pixels, Colour[] layerPixels, TextureLayer layer)
    {
        var hsv = new ColourHSV();
        for (var i = 0; i < pixels.Length; i++)
        {
            Colour below = pixels[i], own = layerPixels[i];
            hsv.FromColour(new(own.R * layer.Red, own.G * layer.Green, own.B * layer.Blue, 1));
            hsv.H += layer.Hue;
            hsv.S += layer.Saturation;
            hsv.V += layer.Value;
            hsv.ToColour(out var shifted);

            var blended = new Colour(
                layer.BlendChannel(below.R, shifted.R),
                layer.BlendChannel(below.G, shifted.G),
                layer.BlendChannel(below.B, shifted.B),
                1);
            // The picture's alpha only weighs the mix: alpha 0.5 at opacity 0.5 moves the pixel a
            // quarter of the way to the blend.
            pixels[i] = Colour.Lerp(below, blended, own.A * layer.Opacity);
        }
    }
}
