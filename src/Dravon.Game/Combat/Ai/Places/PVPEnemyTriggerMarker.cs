namespace Dravon;

/// <summary>One place in a grid at which one enemy at a time can come into the picture.</summary>
public sealed class PVPEnemyTriggerMarker : Script
{
    public enum Usage
    {
        Normal,
        Melee,
        Ranged,
        MidRange,
    }

    public enum EntryDirection
    {
        CalculateFromColumn,
        FromLeft,
        FromRight,
        PopUp,
    }

    public enum MarkerStatus
    {
        Obstacle = -1,
        Available,
        Used,

        /// <summary>The way to it leads through a marker that is used, or through an obstacle.</summary>
        Unavailable,

        NotVisible,
    }

    public const int Cols = 7;

    const float OnScreenTolerance = 0.1f, NearScreenEdgeTolerance = 0.2f;

    public int Row = -1, Col = -1;
    [AlsoNamed("usage")] public Usage Serves;
    [AlsoNamed("entryDirection")] public EntryDirection Entry;
    public MarkerStatus Status;

    public bool NearScreenEdge { get; private set; }

    public void InitialiseMarker(Camera camera)
    {
        var across = Playfield.ShareOf(camera.WorldToScreen(Transform.Position)).X;
        NearScreenEdge = across is < NearScreenEdgeTolerance or > 1 - NearScreenEdgeTolerance;
        if (across is < OnScreenTolerance or > 1 - OnScreenTolerance)
            Status = MarkerStatus.NotVisible;
        if (Entry == EntryDirection.CalculateFromColumn)
            Entry = Col < Cols / 2 ? EntryDirection.FromLeft : EntryDirection.FromRight;
        PVPEnemyTriggerMarkerManager.Instance.AddMarker(this);
    }
}

/// <summary>The grid of the trigger markers below it.</summary>
public sealed class PVPEnemyTriggerMarkerGroup : Script
{
    public int Rows = 15, Cols = PVPEnemyTriggerMarker.Cols;

    /// <summary>Markers that this camera does not see are never used.</summary>
    public Camera? ViewCamera;

    protected override void OnStarted() => InitialiseMarkerGroup();

    protected override void OnDisabled()
    {
        if (PVPEnemyTriggerMarkerManager.ValidInstance)
            PVPEnemyTriggerMarkerManager.Instance.CleanUp();
    }

    public void InitialiseMarkerGroup()
    {
        PVPEnemyTriggerMarkerManager.Instance.InitialiseList(Rows, Cols);
        if (ViewCamera == null)
        {
            Log.Error($"{Host.Path}: the trigger markers have no viewCamera");
            return;
        }

        var authored = ViewCamera.FieldOfView;
        ViewCamera.FieldOfView = CameraManager.Instance.CalculateAspectCorrectedVFOV(authored, Playfield.Aspect);
        foreach (var marker in Host.AllBelow<PVPEnemyTriggerMarker>())
            marker.InitialiseMarker(ViewCamera);
        ViewCamera.FieldOfView = authored;
    }
}
