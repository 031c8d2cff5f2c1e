using System.Xml.Linq;

namespace Dravon.ContentTool;

/// <summary>Packs the sprites that the art scripts drew into atlases, in both definitions.</summary>
/// <remarks>
/// The source holds sd/NAME.png, hd/NAME.png and sprites.json. Sprites in a subfolder of sd/ and hd/ make an atlas
/// named after it; the others make UIElements.
/// </remarks>
public static class AtlasBuilder
{
    /// <summary>One entry of sprites.json. Sides are left, right, top, bottom, in SD pixels.</summary>
    sealed record Cut(int[]? Border, int[]? InnerMargin, bool MirrorHorizontally, bool MirrorVertically);

    sealed record Source(string Name, Pixels SD, Pixels HD, Cut Cut);

    public const string MainAtlas = "UIElements";

    const string Folder = "app/resources/atlases";

    /// <summary>
    /// SD pixels around each sprite that repeat its edge, so that filtering never reaches a neighbour.
    /// </summary>
    const int Padding = 2;

    const int LargestSide = 2048;

    /// <summary>Sides are multiples of this, so that the smaller levels of the texture halve evenly.</summary>
    const int SideStep = 32;

    /// <exception cref="InvalidDataException">
    /// A sprite is unreadable, its two sizes disagree, or an atlas overflows.
    /// </exception>
    public static void Build(string source, string content)
    {
        var cuts = Json.Read<Dictionary<string, Cut>>(File.ReadAllText(Path.Combine(source, "sprites.json")))!;
        var sd = Path.Combine(source, "sd");
        var atlases = Directory.EnumerateFiles(sd, "*.png", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(sd, file))
            .GroupBy(file => Path.GetDirectoryName(file) is { Length: > 0 } folder ? folder : MainAtlas);
        Directory.CreateDirectory(Path.Combine(content, Folder));
        foreach (var atlas in atlases)
            Write(atlas.Key, [.. atlas.Order(StringComparer.Ordinal).Select(Read)], content);

        Source Read(string file)
        {
            var name = Path.GetFileNameWithoutExtension(file);
            var sprite = new Source(
                name,
                Pixels.Read(Path.Combine(sd, file)),
                Pixels.Read(Path.Combine(source, "hd", file)),
                cuts.GetValueOrDefault(name) ?? new(null, null, false, false));
            if (sprite.HD.Width != 2 * sprite.SD.Width || sprite.HD.Height != 2 * sprite.SD.Height)
                throw new InvalidDataException($"{file}: the HD picture is not twice the size of the SD one");
            return sprite;
        }
    }

    static void Write(string name, List<Source> sprites, string content)
    {
        var (width, height, places) = Pack(name, sprites);
        var asset = new XElement(
            nameof(UIAtlas),
            new XComment(" Made by art/build.sh atlases. "),
            new XElement("sprites", sprites.Select(Describe)),
            Level("SD", 1, sprite => sprite.SD),
            Level("HD", 2, sprite => sprite.HD));
        File.WriteAllText(Path.Combine(content, Folder, name + ".asset"), asset + "\n");

        XElement Level(string definition, int factor, Func<Source, Pixels> picture)
        {
            var page = new Pixels(width * factor, height * factor);
            foreach (var sprite in sprites)
            {
                var place = places[sprite];
                page.Paste(picture(sprite).WithColourBled(), place.X * factor, place.Y * factor, Padding * factor);
            }

            var path = $"{Folder}/{name}_{definition}";
            page.Write(Path.Combine(content, path + ".png"));
            File.WriteAllText(
                Path.Combine(content, path + ".mat"),
                $"<Material shader=\"{UIShaders.Transparent}\" _MainTex=\"{path}.png\" />\n");
            return new XElement(
                "lodInfo" + definition,
                new XAttribute("materialResourcePath", path + ".mat"),
                new XElement("spriteUVs", sprites.Select(sprite => Place(places[sprite], width, height))));
        }
    }

    /// <summary>Tallest first, each as high up as it can lie, on a page that comes out about square.</summary>
    static (int Width, int Height, Dictionary<Source, RectInt> Places) Pack(string name, List<Source> sprites)
    {
        var area = sprites.Sum(sprite => Padded(sprite.SD.Width) * Padded(sprite.SD.Height));
        var width = InSteps(int.Max((int)MathF.Sqrt(area), sprites.Max(sprite => Padded(sprite.SD.Width))));
        var filledTo = new int[width];
        var places = new Dictionary<Source, RectInt>();
        foreach (var sprite in sprites.OrderByDescending(sprite => sprite.SD.Height))
        {
            var columns = Padded(sprite.SD.Width);
            var (top, left) = Enumerable.Range(0, width - columns + 1).Min(x => (filledTo[x..(x + columns)].Max(), x));
            filledTo.AsSpan(left, columns).Fill(top + Padded(sprite.SD.Height));
            places[sprite] = new(left + Padding, top + Padding, sprite.SD.Width, sprite.SD.Height);
        }

        var height = InSteps(filledTo.Max());
        if (width > LargestSide || height > LargestSide)
            throw new InvalidDataException($"{name} would be {width} x {height}: move large sprites to a subfolder");
        return (width, height, places);

        static int Padded(int length) => length + 2 * Padding;

        static int InSteps(int length) => (length + SideStep - 1) / SideStep * SideStep;
    }

    static XElement Describe(Source sprite)
    {
        var element = new XElement("Sprite", new XAttribute("name", sprite.Name));
        var cut = sprite.Cut;
        if (cut.MirrorHorizontally)
            element.SetAttributeValue("mirrorHorizontally", true);
        if (cut.MirrorVertically)
            element.SetAttributeValue("mirrorVertically", true);

        var (width, height) = (sprite.SD.Width, sprite.SD.Height);
        var (halvesAcross, halvesDown) = (cut.MirrorHorizontally ? 2 : 1, cut.MirrorVertically ? 2 : 1);
        AddSides("border", cut.Border, halvesAcross * width, halvesDown * height);
        AddSides("innerMargin", cut.InnerMargin, width, height);
        return element;

        void AddSides(string member, int[]? sides, float across, float down)
        {
            if (sides is not [var left, var right, var top, var bottom])
                return;

            element.SetAttributeValue(member + "Left", left / across);
            element.SetAttributeValue(member + "Right", right / across);
            element.SetAttributeValue(member + "Top", top / down);
            element.SetAttributeValue(member + "Bottom", bottom / down);
        }
    }

    static XElement Place(RectInt place, float width, float height) => new(
        "Place",
        new XAttribute("left", place.X / width),
        new XAttribute("right", place.XMax / width),
        new XAttribute("top", place.Y / height),
        new XAttribute("bottom", place.YMax / height));
}
