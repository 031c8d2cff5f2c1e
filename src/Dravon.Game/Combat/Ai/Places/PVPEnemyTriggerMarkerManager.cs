using static Dravon.PVPEnemyTriggerMarker;

namespace Dravon;

/// <summary>Hands out trigger markers so that enemies spread over the picture and do not cross each other.</summary>
public sealed class PVPEnemyTriggerMarkerManager : MonoSingletonAuto<PVPEnemyTriggerMarkerManager>
{
    static readonly Dictionary<string, Usage> PvpAIToUsage = new()
    {
        ["pvppopup"] = Usage.Normal,
        ["pvpstrafeorshield"] = Usage.Normal,
        ["pvpsprint"] = Usage.Normal,
        ["pvpmelee"] = Usage.Melee,
        ["pvppopupranged"] = Usage.Ranged,
        ["pvpsprintranged"] = Usage.Ranged,
        ["pvpgrenadier"] = Usage.MidRange,
    };

    PVPEnemyTriggerMarker?[,] markerList = new PVPEnemyTriggerMarker[0, 0];

    public int Rows => markerList.GetLength(0);

    public int Cols => markerList.GetLength(1);

    IEnumerable<PVPEnemyTriggerMarker> Markers => markerList.OfType<PVPEnemyTriggerMarker>();

    protected override void OnCreate() => EventManager.AddListener("OnLevelExit", (_, _) => CleanUp());

    public void InitialiseList(int rows, int cols) => markerList = new PVPEnemyTriggerMarker[rows, cols];

    public void CleanUp() => InitialiseList(0, 0);

    public void AddMarker(PVPEnemyTriggerMarker marker)
    {
        if (Holds(marker))
            markerList[marker.Row, marker.Col] = marker;
    }

    /// <summary>Takes a free marker, in a column where nobody stands if there is such a one.</summary>
    public PVPEnemyTriggerMarker? FindMeAMarker(Usage usage)
    {
        var free = Free(usage).ToList();
        var apart =
            free.FindAll(one => !Markers.Any(other => other.Col == one.Col && other.Status == MarkerStatus.Used));
        var choice = apart.Count > 0 ? apart : free;
        if (choice.Count == 0)
            return null;

        var marker = choice[Rng.Range(0, choice.Count)];
        SetStatus(marker, MarkerStatus.Used);
        return marker;
    }

    public void ReleaseMyMarker(PVPEnemyTriggerMarker marker) => SetStatus(marker, MarkerStatus.Available);

    /// <summary>A kind of enemy that needs no marker can always come.</summary>
    public bool CheckForAvailablePVPTrigger(string kind) =>
        !PvpAIToUsage.TryGetValue(kind, out var usage) || Free(usage).Any();

    /// <summary>A picture of the row, for the log.</summary>
    public string GetRowString(int row) => $"{row} " + string.Concat(
        Markers.Where(marker => marker.Row == row).Select(marker => marker.Status == MarkerStatus.Available
            ? "[.]"
            : $"{{{"O.Xx-"[(int)marker.Status + 1]}}}"));

    bool Holds(PVPEnemyTriggerMarker marker) => (uint)marker.Row < Rows && (uint)marker.Col < Cols;

    IEnumerable<PVPEnemyTriggerMarker> Free(Usage usage) => Markers.Where(marker =>
        marker != null && marker.Status == MarkerStatus.Available
        && (marker.Serves == usage || (usage, marker.Serves) is (Usage.Normal, Usage.MidRange)));

    /// <summary>Seen from the side of entry, whatever lies behind a used marker or an obstacle is closed.</summary>
    void SetStatus(PVPEnemyTriggerMarker changed, MarkerStatus status)
    {
        changed.Status = status;
        var blocked = false;
        for (var i = 0; i < Cols && Holds(changed); i++)
        {
            if (markerList[changed.Row, changed.Entry == EntryDirection.FromRight ? Cols - 1 - i : i].Alive
                is not { } marker)
                continue;
            if (marker.Entry != changed.Entry)
                return;

            blocked |= marker.Status is MarkerStatus.Used or MarkerStatus.Obstacle;
            if (marker.Status is MarkerStatus.Available or MarkerStatus.Unavailable)
                marker.Status = blocked ? MarkerStatus.Unavailable : MarkerStatus.Available;
        }
    }
}
