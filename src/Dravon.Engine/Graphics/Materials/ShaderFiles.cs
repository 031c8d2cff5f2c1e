/*
 * Finds shaders through two tables: Paths leads from a shader's name to its file, and Found from
 * the name to the loaded shader. Find fills both on demand, scanning the package only for names
 * that Paths lacks, and a reset of the game loop empties them. Read makes a shader from a file's
 * text once Expand has put included files in place.
 */
using System.Text;

namespace Dravon.Engine;

/// <summary>Reads shaders from content, and finds them by the names that they give themselves.</summary>
static class ShaderFiles
{
    const string Include = "#include ";
    /// <summary>
    /// Ends files that include each other: the shader itself is depth 0, and a file at depth 8 may
    /// include nothing more.
    /// </summary>
    const int DeepestInclude = 8;

    static readonly Dictionary<string, Shader?> Found = [];
    static readonly Dictionary<string, string> Paths = [];

    static ShaderFiles() => GameLoop.OnReset(() =>
    {
        Found.Clear();
        Paths.Clear();
    });

    public static Shader? Find(string name)
    {
        // A stored null is no answer, so a name that failed is looked up again.
        if (Found.TryGetValue(name, out var shader) && shader != null)
            return shader;

        // More content may have been installed since the last look.
        if (!Paths.ContainsKey(name))
            ReadNames();

        // Must be asked before the next line adds the name. It keeps a missing shader from being
        // logged on every call.
        var reported = Found.ContainsKey(name);
        shader = Found[name] = Paths.TryGetValue(name, out var path) ? Packaged.Load<Shader>(path) : null;
        if (path == null && !reported)
            Log.Error($"There is no shader \"{name}\".");
        return shader;
    }

    public static Shader Read(ContentFile file) => Shader.FromText(Expand(file.Text, file.Path, 0));

    static void ReadNames()
    {
        foreach (var path in Packaged.List(extension: ".shader"))
        {
            // Files whose names are known are not read again. If two files give the same name, the
            // one listed later wins.
            if (Paths.ContainsValue(path))
                continue;

            foreach (var line in TextOf(path)?.Split('\n') ?? [])
            {
                if (ShaderSource.NameIn(line) is { } name)
                    Paths[name] = path;
            }
        }
    }

    static string? TextOf(string path) => Packaged.ReadBytes(path) is { } bytes ? new TextFile(bytes).Text : null;

    /// <summary>
    /// An included file is looked for beside the one that names it, then in the folder of all shaders.
    /// </summary>
    static string Expand(string text, string path, int depth)
    {
        var whole = new StringBuilder();
        foreach (var line in text.Split('\n'))
        {
            // Only a line that starts with the directive counts; an indented one stays as text.
            if (!line.StartsWith(Include, StringComparison.Ordinal))
            {
                whole.Append(line).Append('\n');
                continue;
            }

            var name = line[Include.Length..].Trim().Trim('"');
            // From "a/b.shader", including "c.glsl" tries "a/c.glsl" and then "shaders/c.glsl". A
            // path without a slash gives the bare name first.
            var beside = path[..(path.LastIndexOf('/') + 1)] + name;
            if (depth == DeepestInclude || (TextOf(beside) ?? TextOf("shaders/" + name)) is not { } included)
                throw new FormatException($"\"{name}\" is missing, or includes itself");
            whole.Append(Expand(included, beside, depth + 1));
        }

        return whole.ToString();
    }
}
