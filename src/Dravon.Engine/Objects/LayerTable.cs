namespace Dravon.Engine;

/// <summary>The names of the 32 layers. The game gives them at its start.</summary>
public static class LayerTable
{
    static readonly string[] Names = ["Default", .. Enumerable.Repeat("", 31)];

    public static void Name(int layer, string name) => Names[layer] = name;

    /// <returns>-1 for an unknown name.</returns>
    public static int Number(string name) => name.Length == 0 ? -1 : Array.IndexOf(Names, name);
}
