using System.Text.Json;

namespace Dravon.Cards;

/// <summary>All missions, in the order of their file.</summary>
public sealed class MissionCatalog
{
    public const string FileName = "AllTheMissions.JSON";

    readonly Dictionary<string, MetaMissionData> byHash = [];

    /// <exception cref="JsonException">A date or a placement cannot be read.</exception>
    public MissionCatalog(params RawMissionData[] rows)
    {
        Items = rows;
        foreach (var row in rows)
        {
            try
            {
                Add(row);
            }
            catch (Exception e) when (
                e is FormatException or OverflowException or ArgumentException or IndexOutOfRangeException)
            {
                throw new JsonException(
                    $"Mission {FriendlyIDs.Or(row.Hash, Missions.LastOrDefault()?.Hash)}: {e.Message}",
                    e);
            }
        }
    }

    public IReadOnlyList<RawMissionData> Items { get; }

    public List<MetaMissionData> Missions { get; } = [];

    /// <param name="json">The bare list, as the server keeps it.</param>
    /// <exception cref="JsonException">The text is no mission file.</exception>
    public static MissionCatalog Parse(string json, Action<string>? unknownKey = null) =>
        new(FieldReader.Read<RawMissionData[]>(json, unknownKey));

    public static List<CommodityAmount[]> ResolvePathRewards(string[]? piers) =>
        [.. (piers ?? []).Select(pier => Array.ConvertAll(pier.Split(';'), CommodityAmount.Parse))];

    public static int FindPlacement(List<MetaIslandPlacementData> placements, int x, int y, int a) =>
        placements.FindIndex(placement => placement.Xya.SequenceEqual([x, y, a]));

    public MetaMissionData? Find(string? hash) => hash == null ? null : byHash.GetValueOrDefault(hash);

    /// <summary>An edit puts a card on a free place, replaces another card, or takes the same card away.</summary>
    static MetaIslandPlacementData[] Edit(MetaIslandPlacementData[]? before, string[] edits)
    {
        List<MetaIslandPlacementData> placements = [.. (before ?? []).Select(placement => placement.Clone())];
        foreach (var edit in edits)
        {
            if (edit.Split(':') is not [var id, var column, var row, var angle])
                throw new FormatException($"\"{edit}\" is no placement");

            var (x, y, a) = (int.Parse(column), int.Parse(row), int.Parse(angle));
            var index = FindPlacement(placements, x, y, a);
            if (index < 0)
                placements.Add(new MetaIslandPlacementData(id, x, y, a));
            else if (placements[index].CardFID == id)
                placements.RemoveAt(index);
            else
                placements[index].CardFID = id;
        }

        return [.. placements];
    }

    void Add(RawMissionData row)
    {
        if (row.Hash.Length > 0)
        {
            Missions.Add(new MetaMissionData(row));
            byHash.TryAdd(row.Hash, Missions[^1]);
        }

        if (Missions is not [.., var mission])
            throw new FormatException("the first row has no hash");

        mission.VisSched.Add(mission.VisCycle + row.VisSched * 60);
        mission.PlaySched.Add(mission.PlayCycle + row.PlaySched * 60);
        if (row.IslandCardFID.Length == 0)
            return;

        var before = mission.Stages is [.., var last] && last.IslandCardFID == row.IslandCardFID ? last : null;
        mission.Stages.Add(new MetaStageData(row)
        {
            Placements = Edit(before?.Placements, row.PlacementCardXYAs),
            Attributes = Edit(before?.Attributes, row.PlacementAttributeXYN),
        });
    }
}
