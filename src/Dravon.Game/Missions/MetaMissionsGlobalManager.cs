using System.Text.Json.Serialization;

namespace Dravon;

/// <summary>The definitions of all missions, as the server's files last gave them.</summary>
public static class MetaMissionsGlobalManager
{
    static MetaMissionsGlobalManager() => GameLoop.OnReset(() => (Catalog, ExtraItems) = (new MissionCatalog(), []));

    public static MissionCatalog Catalog { get; set; } = new();

    /// <summary>In the order of the file.</summary>
    public static IReadOnlyList<MetaMissionData> Missions => Catalog.Missions;

    public static IReadOnlyList<RawMissionExtaData> ExtraItems { get; private set; } = [];

    public static int EnumerateData() => 2;

    /// <summary>The second file adds to what the first has built.</summary>
    public static void LoadData()
    {
        var files = ServerDataManager.Instance;
        files.RequestRecords<ListRawMissionData>(MissionCatalog.FileName, file => BuildData(file.Data));
        files.RequestRecords<ListRawMissionExtaData>("MissionsExtra.JSON", file => BuildDataExtra(file.Data));
    }

    public static MetaMissionData? Find(string? hash) => Catalog.Find(hash);

    public static void BuildData(params RawMissionData[] items) => Catalog = new MissionCatalog(items);

    /// <summary>What names no mission, stage or placement is passed over.</summary>
    /// <exception cref="FormatException">A place is not two numbers.</exception>
    public static void BuildDataExtra(params RawMissionExtaData[] extraItems)
    {
        ExtraItems = extraItems;
        foreach (var item in extraItems)
        {
            var placements = Find(item.H)?.GetStage(item.S)?.Placements ?? [];
            foreach (var extra in item.P)
            {
                if (Array.ConvertAll(extra.XY.Split(':'), int.Parse) is not [var x, var y])
                    throw new FormatException($"Mission {item.H}: \"{extra.XY}\" is no place");

                Array.Find(placements, placement => placement.Location == new GridLocation(y, x))?.Winnable = extra.W;
            }
        }
    }

    /// <summary>Additions to one stage: the mission's hash, the stage's index, the placements.</summary>
    public sealed class RawMissionExtaData
    {
        [JsonPropertyName("H")] public string H = "";
        [JsonPropertyName("S")] public int S;
        [JsonPropertyName("P")] public RawPlacementExtaData[] P = [];
    }

    /// <summary>A place as "x:y", and what can be won there.</summary>
    public sealed class RawPlacementExtaData
    {
        public string XY = "";
        [JsonPropertyName("W")] public string[] W = [];
    }

    sealed class ListRawMissionData : DataList<RawMissionData>;

    sealed class ListRawMissionExtaData : DataList<RawMissionExtaData>;
}
