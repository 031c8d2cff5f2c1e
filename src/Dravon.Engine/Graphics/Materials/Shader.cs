namespace Dravon.Engine;

/// <summary>How a surface is drawn: a short head of settings and values above two stages of GLSL.</summary>
public sealed class Shader : EngineObject
{
    static readonly Dictionary<int, MaterialValue> Globals = [];

    static Shader() => GameLoop.OnReset(() =>
    {
        Globals.Clear();
        MaxDetail = int.MaxValue;
        CompilesApart = false;
    });

    internal Shader(ShaderSource source)
    {
        Source = source;
        Name = source.Name;
    }

    /// <summary>Kept for those who ask; it changes nothing.</summary>
    public static int MaxDetail { get; set; } = int.MaxValue;

    /// <summary>
    /// The processor draws, and its driver does not know the game yet: it will take up to a tenth of a second for each.
    /// </summary>
    public static bool DriverIsNew => GraphicsDevice.Current is { IsSoftware: true, Stored.IsNew: true };

    /// <summary>Another process has the driver compile them, so what can wait for that had better do so.</summary>
    public static bool CompilesApart { get; set; }

    /// <summary>The values that a material can give it.</summary>
    public IReadOnlyList<ShaderProperty> Properties => Source.Properties;

    /// <summary>Counts the changes of global values.</summary>
    internal static int GlobalsVersion { get; private set; }

    internal ShaderSource Source { get; }

    /// <summary>Finds a shader of the application's package by the name in its first line.</summary>
    public static Shader? Named(string name) => ShaderFiles.Find(name);

    /// <exception cref="FormatException">Its head cannot be read.</exception>
    public static Shader FromText(string text) => new(ShaderSource.Parse(text));

    /// <summary>Compiles now what would otherwise stall the first picture that shows it.</summary>
    /// <remarks>
    /// A driver that has never seen the game takes seconds for a whole list, which is more than the player should wait.
    /// </remarks>
    public static void Warm(ShaderList list)
    {
        const double MostSeconds = 0.25;
        var began = Clock.Real;
        foreach (var variant in list.Variants)
        {
            if (Clock.Real - began < MostSeconds)
                Screen.Current?.Warm(variant);
        }
    }

    /// <summary>The same for materials that no list knows.</summary>
    public static void Warm(IEnumerable<Material?> materials)
    {
        foreach (var material in materials)
        {
            if (material != null)
                Screen.Current?.Warm(ShaderVariant.Of(material));
        }
    }

    /// <summary>The same for a world that comes later, in steps that stay short.</summary>
    public static Steps WarmSlowly(ShaderList list)
    {
        Screen.Current?.PrepareWorld();
        return WarmSlowly(list, Wait.Frame);
    }

    /// <param name="room">Passed before each of them.</param>
    public static Steps WarmSlowly(ShaderList list, Wait room)
    {
        yield return room;
        foreach (var variant in list.Variants)
        {
            if (Screen.Current?.Warm(variant) == true)
                yield return room;
        }
    }

    /// <summary>
    /// Has the driver compile them at each detail that the world may get, for the processes that draw them later.
    /// </summary>
    /// <remarks>
    /// A driver can know a program again only as it was before its first draw, so each variant gets a program of its own.
    /// </remarks>
    public static void CompileAll(ShaderList[] lists)
    {
        foreach (var detail in Quality.Ladder)
        {
            foreach (var variant in lists.SelectMany(list => list.Variants))
            {
                Screen.Current?.Warm(variant, detail);
                GraphicsDevice.Current?.ForgetPrograms();
            }
        }
    }

    public static void SetGlobal(string name, Vector4 value) => SetGlobal(Shader.Id(name), value);

    public static void SetGlobal(string name, Colour value) => SetGlobal(Shader.Id(name), value);

    public static void SetGlobal(int id, float value) => SetGlobal(id, new Vector4(value, 0, 0, 0));

    public static void SetGlobal(int id, Colour value) => SetGlobal(id, (Vector4)value);

    public static void SetGlobal(int id, Vector4 value) => SetGlobal(new MaterialValue(id, value, null));

    /// <returns>Zero if it was never set.</returns>
    public static Vector4 GetGlobal(string name) => Globals.GetValueOrDefault(Shader.Id(name)).Numbers;

    internal static bool TryGetGlobal(int id, out MaterialValue value) => Globals.TryGetValue(id, out value);

    static void SetGlobal(MaterialValue value)
    {
        Globals[value.Id] = value;
        GlobalsVersion++;
    }
}
