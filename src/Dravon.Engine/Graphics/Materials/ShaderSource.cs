/*
 * Takes a shader's text apart in one pass over its lines. Lines before the first stage marker go
 * to ReadHeadLine, which fills in settings and properties; later ones are gathered as common,
 * vertex or fragment code. TakeStages has to come last, because it compares the finished code with
 * the declared keywords and properties to work out Lit, Flat and TakesPages. Anything unreadable
 * in the head ends in a FormatException.
 */
using System.Text;

namespace Dravon.Engine;

/// <summary>A shader's text, taken apart into what its head says and the code of its stages.</summary>
sealed class ShaderSource
{
    /// <summary>
    /// Joined to a texture's name for the vector with its scale and offset, as in _MainTex_ST.
    /// Material and MaterialStep build or recognise names with it, so all must use this constant.
    /// </summary>
    public const string ScaleSuffix = "_ST";

    readonly List<ShaderProperty> properties = [];
    readonly StringBuilder defines = new();
    /// <summary>
    /// How many slots have been handed out to 'each' values, at most EachValues.Count.
    /// </summary>
    int eachSlots;

    public string Name { get; private set; } = "";

    public int Queue { get; private set; } = 2000;

    public DrawState State { get; private set; } = new(Blending.Off, Culling.Back, DepthTest: true, DepthWrite: true);

    /// <summary>Null where the head is silent: then what is solid casts shadows.</summary>
    public ShadowCastingMode? Shadows { get; private set; }

    /// <summary>Meshes are drawn a second time, back faces only, with INK defined.</summary>
    public bool Ink { get; private set; }

    /// <summary>The shader that takes its place under the software profile.</summary>
    public string? Plain { get; private set; }

    /// <summary>Only those that the code asks for: the others need no program of their own.</summary>
    public List<string> Keywords { get; } = [];

    public IReadOnlyList<ShaderProperty> Properties => properties;

    public string Defines => defines.ToString();

    public string Vertex { get; private set; } = "";

    public string Fragment { get; private set; } = "";

    /// <summary>It shows sun or shadow, and so is part of the world's picture.</summary>
    public bool Lit { get; private set; }

    /// <summary>It suits meshes without normals, which are drawn from the pool.</summary>
    public bool Flat { get; private set; }

    /// <summary>It only ever samples its main texture plainly, which may then be one page of several.</summary>
    public bool TakesPages { get; private set; }

    /// <exception cref="FormatException">The head cannot be read, or a stage is missing.</exception>
    public static ShaderSource Parse(string text)
    {
        var source = new ShaderSource();
        StringBuilder common = new(), vertex = new(), fragment = new();
        // Null while still in the head. Once a marker has been met, no later line is read as a
        // setting.
        StringBuilder? stage = null;
        foreach (var line in text.Split('\n'))
        {
            // Stage code loses its comments and indentation here as well, so a word that stands
            // only in a comment does not count as a mention later.
            var words = WithoutComment(line).Trim();
            if (words is "#common" or "#vertex" or "#fragment")
                stage = words == "#common" ? common : words == "#vertex" ? vertex : fragment;
            else if (stage != null)
                stage.Append(words).Append('\n');
            else
                source.ReadHeadLine(words);
        }

        if (source.Name.Length == 0 || vertex.Length == 0 || fragment.Length == 0)
            throw new FormatException("a shader needs a line 'shader NAME', a #vertex and a #fragment");

        // The common code goes in front of both stages, so its words are counted twice in
        // TakeStages. That does no harm, as counts are only compared with zero.
        source.TakeStages(common.ToString() + vertex, common.ToString() + fragment);
        return source;
    }

    /// <returns>The name, if this is the line that gives it.</returns>
    public static string? NameIn(string line) =>
        line.StartsWith("shader ", StringComparison.Ordinal) ? WithoutComment(line)["shader ".Length..].Trim() : null;

    /// <summary>How often the code has this whole word.</summary>
    public static int Mentions(string code, string word)
    {
        // The word must not be empty, or the search would never move on. Underscores count as
        // letters: "_MainTex_ST" is no mention of "_MainTex", so using the scale does not count as
        // using the texture.
        var count = 0;
        for (var at = 0; (at = code.IndexOf(word, at, StringComparison.Ordinal)) >= 0; at += word.Length)
        {
            if (!IsLetterAt(code, at - 1) && !IsLetterAt(code, at + word.Length))
                count++;
        }

        return count;
    }

    /// <summary>
    /// Also finds global properties; callers that want only a material's own values check Global
    /// themselves. Null means that the head does not declare it.
    /// </summary>
    public ShaderProperty? Find(int id)
    {
        foreach (var property in properties)
        {
            if (property.Id == id)
                return property;
        }

        return null;
    }

    /// <summary>
    /// Places before the start or past the end are no letters, so a word at either edge of the code
    /// is whole.
    /// </summary>
    static bool IsLetterAt(string code, int at) =>
        at >= 0 && at < code.Length && (char.IsAsciiLetterOrDigit(code[at]) || code[at] == '_');

    static string WithoutComment(string line) =>
        line.IndexOf("//", StringComparison.Ordinal) is >= 0 and var at ? line[..at] : line;

    static string Next(Queue<string> words) =>
        words.TryDequeue(out var word) ? word : throw new FormatException("a line of the head ends too early");

    /// <summary>
    /// Gives the position of the word, which callers cast to an enum or compare with 1. The choices
    /// must therefore stand in the order of the enum's values: "blend add" gives 2.
    /// </summary>
    static int Choose(Queue<string> words, params string[] choices)
    {
        var word = Next(words);
        return Array.IndexOf(choices, word) is >= 0 and var index
            ? index
            : throw new FormatException($"'{word}' is none of: {string.Join(", ", choices)}");
    }

    void TakeStages(string vertex, string fragment)
    {
        const string MainTexture = "_MainTex", PlainSample = "texture(_MainTex,";
        var both = vertex + fragment;
        // A keyword that the code never mentions cannot alter the program, so it is dropped before
        // anyone makes variants of it.
        Keywords.RemoveAll(keyword => Mentions(both, keyword) == 0);
        Lit = Mentions(both, "Lit") + Mentions(both, "ShadowPoint") > 0;
        Flat = Mentions(both, "WorldNormal") == 0;
        // Takes out the plain samples and looks for what is left. Any other use of the texture,
        // any use in the vertex stage, or another spelling such as a space after the bracket rules
        // pages out.
        TakesPages = Find(Material.MainTextureId) is { Global: false }
            && Mentions(vertex + fragment.Replace(PlainSample, ""), MainTexture) == 0;
        Vertex = vertex;
        // "texture(_MainTex, uv)" becomes "MainTexel( uv)"; the arguments stay as they were.
        Fragment = TakesPages ? fragment.Replace(PlainSample, "MainTexel(") : fragment;
    }

    void ReadHeadLine(string line)
    {
        if (NameIn(line) is { } name)
        {
            Name = name;
            return;
        }

        // One line may hold several settings, as in "blend alpha write off": each case takes its
        // own words from the queue and leaves the rest for the next round.
        var words = new Queue<string>(line.Split([' ', '\t'], StringSplitOptions.RemoveEmptyEntries));
        while (words.TryDequeue(out var word))
        {
            switch (word)
            {
                case "queue":
                    Queue = int.Parse(Next(words));
                    break;
                case "blend":
                    var blend = (Blending)Choose(words, "off", "alpha", "add", "premultiplied", "multiply");
                    State = State with { Blend = blend };
                    break;
                case "cull":
                    State = State with { Cull = (Culling)Choose(words, "back", "front", "off") };
                    break;
                case "depth":
                    State = State with { DepthTest = Choose(words, "off", "test") == 1 };
                    break;
                case "write":
                    State = State with { DepthWrite = Choose(words, "off", "on") == 1 };
                    break;
                case "shadow":
                    Shadows = (ShadowCastingMode)Choose(words, "off", "on", "both", "only");
                    break;
                case "ink":
                    Ink = true;
                    break;
                case "define":
                    defines.Append("#define ").Append(Next(words)).Append('\n');
                    break;
                case "keywords":
                    // Copies the rest of the line without emptying the queue, so the return is
                    // needed: otherwise the loop would read the keywords as settings. The same
                    // holds for "plain", whose name may contain spaces.
                    Keywords.AddRange(words);
                    return;
                case "plain":
                    Plain = string.Join(' ', words);
                    return;
                case "each" or "global":
                    // The scope comes first and the type after it, as in "each colour _Tint 1 1 1
                    // 1".
                    ReadProperty(Next(words), word, words);
                    break;
                default:
                    // Any other word must be a type; ReadProperty throws if it is not.
                    ReadProperty(word, "", words);
                    break;
            }
        }
    }

    void ReadProperty(string type, string scope, Queue<string> words)
    {
        var kind = type switch
        {
            "float" => ShaderPropertyKind.Float,
            "colour" => ShaderPropertyKind.Colour,
            "vector" => ShaderPropertyKind.Vector,
            "texture" => ShaderPropertyKind.Texture,
            _ => throw new FormatException($"'{type}' is no word of a shader's head"),
        };
        var property = new ShaderProperty(Next(words), kind, default) { Global = scope == "global" };
        if (kind == ShaderPropertyKind.Texture)
        {
            // The word for the default is required: a texture line that ends after the name
            // throws.
            var otherwise = (BuiltInTexture)Choose(words, "white", "black", "clear", "grey");
            // Made anew rather than with "with", which would copy the Id already worked out from
            // the texture's name. The default (1, 1, 0, 0) leaves the texture unscaled and in
            // place, and equals the fallback in Material.Placement.
            var scale = new ShaderProperty(property.Name + ScaleSuffix, ShaderPropertyKind.Vector, new(1, 1, 0, 0));
            properties.Add(property with { DefaultTexture = otherwise });
            properties.Add(scale);
            return;
        }

        var numbers = Vector4.Zero;
        // Takes up to four numbers and leaves the others zero: "vector _Dir 0 1" gives (0, 1, 0,
        // 0). Peeking leaves the first word that is no number for "when" or for the next setting.
        for (var i = 0; i < 4 && words.TryPeek(out var next) && float.TryParse(next, out var number); i++)
        {
            numbers[i] = number;
            words.Dequeue();
        }

        string? when = null;
        if (words.TryPeek(out var after) && after == "when")
        {
            words.Dequeue();
            when = Next(words);
        }

        // Beyond the slots there are, a value is still right: it only keeps materials from sharing a draw.
        var slot = scope == "each" && eachSlots < EachValues.Count ? eachSlots++ : -1;
        // Slots follow the order of declaration, so the first "each" value gets 0. Textures have
        // returned above and keep -1.
        properties.Add(property with { Default = numbers, When = when, EachSlot = slot });
    }
}
