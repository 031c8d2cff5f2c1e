namespace Dravon;

/// <summary>Holds the tunables that the server publishes.</summary>
public static class MetaConstsManager
{
    static MetaConstsManager() => GameLoop.OnReset(() => (MetaConsts, Loaded) = (new(), false));

    public static MetaConsts MetaConsts { get; private set; } = new();

    public static bool Loaded { get; private set; }

    public static void Load(string json) => (MetaConsts, Loaded) = (MetaConsts.Parse(json), true);
}
