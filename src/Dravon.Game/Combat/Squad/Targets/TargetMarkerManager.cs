using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon;

/// <summary>Knows all target markers, and which of them can be engaged from where the squad stands.</summary>
public sealed class TargetMarkerManager : MonoSingletonAuto<TargetMarkerManager>
{
    public enum TargetMarkerState
    {
        NotFound = -1,
        Inactive,
        Active,
    }

    /// <summary>From the camera.</summary>
    const float Reach = 75;

    readonly List<TargetMarker> matching = [];

    /// <summary>In the order of their coming, which decides between equal targets. Only to be read.</summary>
    public List<TargetMarker> MarkerList { get; } = [];

    /// <summary>Renewed once a step; a new marker is in it until then. Only to be read.</summary>
    public List<TargetMarker> ListActiveTM { get; } = [];

    /// <summary>The active markers of these types. For ALL it is the live list, otherwise a new one.</summary>
    public static List<TargetMarker> GetTargetMarkerList(TargetType mask) =>
        mask == TargetType.ALL ? Instance.ListActiveTM : GetTargetMarkerList(mask, []);

    /// <summary>The same for those who ask in every step: empties and fills their list.</summary>
    public static List<TargetMarker> GetTargetMarkerList(TargetType mask, List<TargetMarker> into)
    {
        into.Clear();
        foreach (var marker in Instance.ListActiveTM)
        {
            if (mask == TargetType.ALL || marker.Matches(mask))
                into.Add(marker);
        }

        return into;
    }

    public static TargetMarker? GetRandomTarget(TargetType mask) =>
        GetTargetMarkerList(mask, Instance.matching) is { Count: > 0 } found ? found[Rng.Range(0, found.Count)] : null;

    public static TargetMarkerState GetTargetMarkerState(TargetMarker marker) =>
        Instance.ListActiveTM.Contains(marker) ? TargetMarkerState.Active
        : Instance.MarkerList.Contains(marker) ? TargetMarkerState.Inactive
        : TargetMarkerState.NotFound;

    protected override void OnCreate() => EventManager.AddListener("OnLevelExit", (_, _) => OnLevelExit());

    protected override void OnStep() => EnemyTargetManager.Instance.EvaluateEnemyTargetGroups();

    public void AddMarker(TargetMarker marker)
    {
        MarkerList.AddUnique(marker);
        ListActiveTM.AddUnique(marker);
        marker.InActiveList = true;
    }

    public void RemoveMarker(TargetMarker marker)
    {
        MarkerList.Remove(marker);
        ListActiveTM.Remove(marker);
    }

    public void OnLevelExit()
    {
        MarkerList.Clear();
        ListActiveTM.Clear();
        matching.Clear();
    }

    public TargetMarker? GetActiveTargetMarker(CharController? character)
    {
        foreach (var marker in ListActiveTM)
        {
            if (marker.OwnerChar == character)
                return marker;
        }

        return null;
    }

    public bool ObjectHasActiveTargetMarker(SceneObject on) => ListActiveTM.Exists(marker => marker.Host == on);

    /// <param name="camera">Without one, all markers are active.</param>
    public void ProcessCoverPointActiveMarkers(Camera? camera)
    {
        ListActiveTM.Clear();
        if (camera == null)
        {
            ListActiveTM.AddRange(MarkerList);
            return;
        }

        var building = DravonGameController.Instance.GetActiveBuilding(false);
        foreach (var marker in MarkerList)
        {
            marker.Project(camera);
            marker.InActiveList = marker.ForceIntoActiveList || CanBeEngaged(marker, camera.Transform, building);
            if (marker.InActiveList)
                ListActiveTM.Add(marker);
        }
    }

    static bool CanBeEngaged(TargetMarker marker, Transform eye, BuildingController? building)
    {
        if (!Playfield.Contains(marker.VScreenPos) || !marker.ActiveAndEnabled)
            return false;

        if (marker.BuildingOwner == null)
            marker.UpdateBuildingOwner();
        var away = marker.VWorldPos - eye.Position;
        return marker.BuildingOwner.Alive == building.Alive
            && away.LengthSquared() <= Reach * Reach
            && Vector3.Dot(away.Flat, eye.Forward) >= 0;
    }
}
