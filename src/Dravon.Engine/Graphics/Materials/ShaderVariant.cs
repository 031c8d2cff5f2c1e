namespace Dravon.Engine;

/// <summary>What is drawn on. Drivers compile for each of them anew.</summary>
enum Surface
{
    Window,

    /// <summary>The lit world's picture. Its detail decides which of the others that is.</summary>
    World,
    Picture,
    SmoothPicture,
    Shadows,
}

/// <summary>
/// All that drivers compile a shader for: how vertices reach it, what it draws on and with which kinds of textures. The
/// first draw of each takes up to a tenth of a second.
/// </summary>
/// <param name="Shader">Its name, and each keyword after a plus.</param>
/// <param name="Textures">
/// For each that the material has: its name and the kinds that drivers tell apart, as in <c>_MainTex:whm</c>.
/// </param>
readonly record struct ShaderVariant(
    string Shader, VertexSource Vertices, Surface Surface, bool OverEverything, string Textures)
{
    /// <summary>Reads what <see cref="ToString"/> writes.</summary>
    /// <exception cref="FormatException">It is none.</exception>
    public static ShaderVariant Parse(string text) =>
        text.Split(' ', 5) is [var shader, var vertices, var surface, var depth, .. var textures]
        && Enum.TryParse<VertexSource>(vertices, out var source) && Enum.TryParse<Surface>(surface, out var drawnOn)
            ? new(shader, source, drawnOn, depth == "over", textures is [var all] ? all : "")
            : throw new FormatException($"'{text}' is no shader variant");

    public static ShaderVariant Of(Material material, VertexSource vertices, Surface surface, bool overEverything)
    {
        var source = material.Shader.Source;
        var keywords = source.Keywords.Where(material.HasKeyword).Select(keyword => '+' + keyword);
        var textures =
            from property in source.Properties
            where property is { Kind: ShaderPropertyKind.Texture, Global: false }
            let texture = material.ValueFor(property).Texture.Alive
            where texture != null
            select $"{property.Name}:{KindOf(texture)}";
        return new(material.Shader.Name + string.Concat(keywords), vertices, surface, overEverything,
            string.Join(' ', textures));
    }

    /// <summary>How the world most likely shows it.</summary>
    public static ShaderVariant Of(Material material)
    {
        ref readonly var look = ref material.Look;
        var pooled = look.Page == null ? VertexSource.Pooled : VertexSource.Paged;
        return Of(material, look.Source.Flat ? pooled : VertexSource.Instanced, Surface.World, overEverything: false);
    }

    public override string ToString() =>
        $"{Shader} {Vertices} {Surface} {(OverEverything ? "over" : "amid")} {Textures}".TrimEnd();

    /// <summary>A material that is drawn so, and what has to be destroyed after it.</summary>
    /// <returns>Null if the shader is gone.</returns>
    public (Material Material, List<EngineObject> Parts)? MakeMaterial()
    {
        var words = Shader.Split('+');
        var shader = BuiltInMaterials.ShaderNamed(words[0]).Alive ?? Engine.Shader.Named(words[0]);
        if (shader == null)
            return null;

        var material = new Material(shader) { Keywords = [.. words[1..]] };
        List<EngineObject> parts = [material];
        foreach (var texture in Textures.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            var (name, kind) = (texture[..texture.IndexOf(':')], texture[texture.IndexOf(':')..]);
            var made = MakeTexture(kind, asPage: Vertices == VertexSource.Paged && name == "_MainTex");
            material.Set(name, made);
            parts.Add(made);
        }

        return (material, parts);
    }

    static string KindOf(Texture texture) => string.Concat(
        int.IsPow2(texture.Width) ? "w" : "", int.IsPow2(texture.Height) ? "h" : "", texture.Mipmaps ? "m" : "",
        texture.Wrap == Wrap.Repeat ? "r" : "", texture.Format == PixelFormat.Alpha8 ? "a" : "");

    static Texture MakeTexture(string kind, bool asPage)
    {
        const int Even = 4, Odd = 6, Page = 256;
        var texture = asPage
            ? new Texture(Page, Page)
            : new Texture(kind.Contains('w') ? Even : Odd, kind.Contains('h') ? Even : Odd,
                kind.Contains('a') ? PixelFormat.Alpha8 : PixelFormat.Rgba32);
        (texture.Mipmaps, texture.Wrap) = (kind.Contains('m'), kind.Contains('r') ? Wrap.Repeat : Wrap.Clamp);
        texture.Readable = false;
        return texture;
    }
}
