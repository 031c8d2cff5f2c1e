namespace Dravon;

/// <summary>Tells the engine the names that content may use.</summary>
public static class GameTypes
{
    /// <summary>Call it before any content is read. Repeating it does no harm.</summary>
    public static void Register()
    {
        TypeTable.Add(typeof(GameTypes).Assembly, nameof(Dravon));
        TypeTable.Add(typeof(GameTypes).Assembly, nameof(QOR));
        TypeTable.Add(typeof(GameTypes).Assembly, nameof(ExampleNS));
        foreach (var layer in Enum.GetValues<Layers>())
            LayerTable.Name((int)layer, layer.ToString().Replace("User_", ""));
    }
}
