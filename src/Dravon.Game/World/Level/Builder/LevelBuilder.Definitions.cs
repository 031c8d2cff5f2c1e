namespace Dravon;

public sealed partial class LevelBuilder
{
    public sealed record ListGroundKitPieceDef(List<GroundKitPieceDef?>? Data);

    public sealed record ListIslandDecorationDef(List<IslandDecorationDef?>? Data);

    readonly Dictionary<string, GroundKitPieceDef> groundKitPieceDefMap = [];
    readonly Dictionary<string, IslandDecorationDef> islandDecorationDefMap = [];

    public List<GroundKitPieceDef> GroundKitPieceDefs { get; private set; } = [];

    public List<IslandDecorationDef> IslandDecorationDefs { get; private set; } = [];

    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("GroundKitPieceDefs.JSON", ReadGroundKitPieces);
        ServerDataManager.Instance.RequestDataFile2("IslandDecorationDefs.JSON", ReadIslandDecorations);
    }

    public GroundKitPieceDef? FindKitPieceGround(string? shortID) =>
        groundKitPieceDefMap.GetValueOrDefault(shortID ?? "");

    public IslandDecorationDef? FindIslandDecorationByFriendlyID(string? friendlyID) =>
        islandDecorationDefMap.GetValueOrDefault(friendlyID ?? "");

    /// <summary>Only decorations that were loaded for this island count.</summary>
    public IslandDecorationDef? FindIslandDecorationByTypeID(string? typeID, string? fallbackFriendlyID = null) =>
        typeID == null
        ? null
        : IslandDecorationDefs.Find(def => def.TypeID == typeID && IsIslandAssetLoaded(def.FriendlyID))
            ?? IslandDecorationDefs.Find(
                def => def.FriendlyID == fallbackFriendlyID && IsIslandAssetLoaded(def.FriendlyID));

    void ReadGroundKitPieces(string json)
    {
        GroundKitPieceDefs = [.. (Json.Read<ListGroundKitPieceDef>(json).Data ?? []).OfType<GroundKitPieceDef>()];
        groundKitPieceDefMap.Clear();
        foreach (var piece in GroundKitPieceDefs.Where(piece => !string.IsNullOrEmpty(piece.ShortID)))
            groundKitPieceDefMap[piece.ShortID] = piece;
    }

    void ReadIslandDecorations(string json)
    {
        IslandDecorationDefs = [.. (Json.Read<ListIslandDecorationDef>(json).Data ?? []).OfType<IslandDecorationDef>()];
        islandDecorationDefMap.Clear();
        foreach (var decoration in IslandDecorationDefs.Where(
            decoration => !string.IsNullOrEmpty(decoration.FriendlyID)))
            islandDecorationDefMap[decoration.FriendlyID] = decoration;
    }
}
