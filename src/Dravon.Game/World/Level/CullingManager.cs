/*
 * Shows the grid cells in the current list and hides those that have left it, late in each step.
 * RegisterBuildings must come first: it fills cellStates, hides the cells and works out a list for
 * each route building from its camera settings. ForceUpdate then takes the list that cullingKey
 * names, or tests the cells against the live camera while the key is "dynamic", and hands it to
 * Show. Lists hold indices into cellStates, so they are valid only for the table they were made
 * from.
 */
namespace Dravon;

/// <summary>Hides the cells of a mission's island that the camera cannot see.</summary>
public sealed class CullingManager : MonoSingleton<CullingManager>
{
    struct CellState
    {
        public GridCell GridCell;

        /// <summary>The stamp under which it was last shown; 0 while it is hidden.</summary>
        public int CullingFrame;

        public Vector3 TestPosition;

        /// <summary>How far its rock reaches down.</summary>
        public float CellHeight;

        /// <summary>The other cells of its building.</summary>
        public List<int>? ExtraCellIndices;
    }

    const string DynamicListKey = "dynamic", DebugListKey = "debug";
    const float NearPlane = 0.2f, FarPlane = 1000;

    readonly Dictionary<string, List<int>> visibleCellsMap = [];
    readonly Dictionary<GridLocation, int> cellIndexMap = [];
    readonly List<int> dynamicVisible0 = [], dynamicVisible1 = [];
    List<int> previousVisible = [];
    CellState[] cellStates = [];

    /// <summary>They fire at the landing from outside the picture, which a hidden cell could not.</summary>
    List<int> flakCells = [];

    List<SceneObject> extraRootNodes = [];
    List<BuildingController> routeBuildings = [];
    IslandCards? islandCards;
    float cellRadius, listedAspect;
    int globalFrameShow = 1;
    /// <summary>
    /// DebugEnable goes back to debugPreviousCullingKey. LockBuilding and ReleaseBuilding set both
    /// keys, which also ends the debug view.
    /// </summary>
    string cullingKey = DynamicListKey, debugPreviousCullingKey = DynamicListKey;
    bool cullingActive;

    static bool CullingEnabled => DebugGlobal.CachedInstance.Alive?.EnableCulling ?? true;

    static float Aspect => (float)Window.Width / Window.Height;

    protected override void OnLateStep() => ForceUpdate();

    public bool IsCullingActive() => cullingActive && CullingEnabled;

    /// <summary>Starts culling, and takes the colliders off the land that the squad will not reach.</summary>
    public void RegisterBuildings(
        List<BuildingController> buildings, List<GridLocation> routeLocations, IslandCards cards)
    {
        if (!CullingEnabled || LevelBuilder.Instance.GetGrid.Alive is not { } grid)
            return;

        (routeBuildings, islandCards, previousVisible) = (buildings, cards, []);
        // In a regular hexagon that measures CellHeight across its flats, this is the way from the
        // centre to a corner: 3 gives about 1.73. IsInside uses it as its margin.
        cellRadius = grid.Info.CellHeight / MathF.Sqrt(3);
        RegisterCells(grid);

        HashSet<GridLocation> reached = [.. routeLocations];
        foreach (var building in buildings.Where(building => building != null))
        {
            var footprint = cards.CardFromMetaID(CardTypes.Building, building.BuildingCardMetaID)?.GridLocations()
                ?? [];
            reached.UnionWith(footprint);
            var indices = IndicesOf(footprint);
            foreach (var index in indices)
                cellStates[index].ExtraCellIndices = indices.FindAll(other => other != index);
        }

        // Runs after the loop, since footprints count as reached too. The colliders are destroyed,
        // so showing a cell later does not bring them back.
        foreach (var cell in grid.AllCells.Where(cell => !reached.Contains(cell.Location)))
            Array.ForEach(cell.Host.AllBelow<MeshCollider>(), collider => Destroy(collider));

        flakCells = IndicesOf(
            grid.AllCells.Where(cell => cell.BuildingController.Alive is { IsFlakCannon: true }).Select(cell => cell.Location));
        ListBuildingViews();
        cullingActive = true;
    }

    public void RegisterExtraRoots(List<SceneObject> roots) => extraRootNodes = roots;

    /// <summary>The camera has come to rest on this building.</summary>
    public void LockBuilding(MetaCard card, CameraManager.ShooterCamMode mode)
    {
        // The key must match the BuildingCardMetaID under which ListBuildingViews stored the list.
        // If there is none, ForceUpdate finds null and leaves the cells as they are.
        cullingKey = debugPreviousCullingKey = card.IID;
        if (mode is CameraManager.ShooterCamMode.TopDown or CameraManager.ShooterCamMode.TopDown1HEX)
            ShowExtraRoots(false);
    }

    public void ReleaseBuilding()
    {
        cullingKey = debugPreviousCullingKey = DynamicListKey;
        ShowExtraRoots(true);
    }

    /// <summary>Shows every cell.</summary>
    public void DebugDisable()
    {
        // A second call must not save "debug" as the key to go back to, or DebugEnable could not
        // leave the debug view.
        if (cullingKey != DebugListKey)
            (debugPreviousCullingKey, cullingKey) = (cullingKey, DebugListKey);
    }

    public void DebugEnable() => cullingKey = debugPreviousCullingKey;

    public void ForceUpdate()
    {
        if (!IsCullingActive())
            return;

        // The side planes depend on the aspect, so the lists hold for one window shape. Rebuilding
        // makes new lists, and previousVisible still names the cells on show.
        if (listedAspect != Aspect)
            ListBuildingViews();
        if ((cullingKey == DynamicListKey ? SeenByCamera() : visibleCellsMap.GetValueOrDefault(cullingKey))
            is { } currentVisible)
            Show(currentVisible);
    }

    void RegisterCells(Grid grid)
    {
        cellStates =
        [
            .. grid.AllCells.Select(cell => new CellState
            {
                GridCell = cell,
                TestPosition = cell.Transform.Position,
                CellHeight = cell.GetGroundHeight() * grid.Info.HeightStep,
            }),
        ];
        cellIndexMap.Clear();
        foreach (var (index, cell) in grid.AllCells.Index())
        {
            // Both passes follow the order of AllCells, so this index is also the cell's place in
            // cellStates. Hiding the cell matches the CullingFrame of 0 that its state starts
            // with.
            cellIndexMap[cell.Location] = index;
            cell.Show(false);
        }

        visibleCellsMap[DebugListKey] = [.. cellIndexMap.Values];
    }

    /// <summary>
    /// Locations off the grid are dropped, so the neighbours of a cell at the edge need no check.
    /// </summary>
    List<int> IndicesOf(IEnumerable<GridLocation> locations) =>
        [.. locations.Where(cellIndexMap.ContainsKey).Select(location => cellIndexMap[location]).Distinct()];

    /// <summary>
    /// What is seen while each building is fought: the camera's view, its neighbours, and the guns that reach it.
    /// </summary>
    void ListBuildingViews()
    {
        listedAspect = Aspect;
        var turrets = islandCards!.BuildingCards(BuildingCardDefinition.BuildingSubTypeTurret);
        foreach (var building in routeBuildings)
        {
            if (building == null || building.GetGridCell(islandCards).Alive is not { } cell
                || !CameraManager.Instance.GetBuildingCameraSettings(building, out var settings))
                continue;

            List<int> seen = [];
            AddCellsInside(Frustum(settings), seen);
            var near = Enumerable.Range(0, Hex.Directions).Select(n => cell.Location.GetNeighbour(n));
            var guns = building.GetAttackingCells(turrets, islandCards);
            visibleCellsMap[building.BuildingCardMetaID!] =
                [.. seen.Union(IndicesOf([cell.Location, .. near, .. guns]))];
        }
    }

    static Plane[] Frustum(CameraManager.CameraSettings settings)
    {
        // Half the picture's height and width at a distance of 1. A Fov of 60 and an aspect of 2
        // give about 0.58 and 1.15, so the first plane keeps points where x + 1.15z is at least 0.
        var high = MathF.Tan(settings.Fov / 2 * Maths.DegToRad);
        var wide = high * Aspect;
        return
        [
            Facing(new(1, 0, wide)), Facing(new(-1, 0, wide)), Facing(new(0, 1, high)), Facing(new(0, -1, high)),
            Facing(Vector3.Forward, -NearPlane), Facing(Vector3.Back, FarPlane),
        ];

        Plane Facing(Vector3 inward, float offset = 0)
        {
            // The plane's distance for a point is its offset from Pos along the normal, plus the
            // offset given, and is positive inside. The near plane thus keeps what lies over 0.2
            // ahead.
            var normal = settings.Rot * inward.Normalized;
            return new Plane(normal, offset - Vector3.Dot(normal, settings.Pos));
        }
    }

    List<int>? SeenByCamera()
    {
        if (CameraManager.Instance.LevelCamera_gameView.Alive is not { } camera)
            return null;

        // The last step's list is still needed, to hide what has left the view.
        var seen = previousVisible == dynamicVisible0 ? dynamicVisible1 : dynamicVisible0;
        Span<Plane> frustum = stackalloc Plane[6];
        camera.Frustum(frustum);
        seen.Clear();
        AddCellsInside(frustum, seen);
        if (CameraManager.GetMode() == CameraManager.CameraMode.Proxy)
            seen.AddRange(flakCells);
        return seen;
    }

    /// <summary>A cell that passes brings the rest of its building along.</summary>
    void AddCellsInside(ReadOnlySpan<Plane> frustum, List<int> seen)
    {
        for (var index = 0; index < cellStates.Length; index++)
        {
            ref readonly var state = ref cellStates[index];
            if (!IsInside(frustum, state))
                continue;

            seen.Add(index);
            // This may list an index twice. Show copes, as a second stamp with the same number
            // changes nothing.
            if (state.ExtraCellIndices != null)
                seen.AddRange(state.ExtraCellIndices);
        }
    }

    bool IsInside(ReadOnlySpan<Plane> frustum, in CellState state)
    {
        foreach (var plane in frustum)
        {
            // A cell is out only if its top and its foot, CellHeight lower, both lie more than
            // cellRadius beyond the same plane. With a radius of 2, a height of 4 and a plane
            // facing straight down, a top at -5 has its foot at -1, so the cell stays.
            var top = Plane.DotCoordinate(plane, state.TestPosition);
            if (top < -cellRadius && top - (plane.Normal.Y * state.CellHeight) < -cellRadius)
                return false;
        }

        return true;
    }

    void Show(List<int> currentVisible)
    {
        // The new list is stamped first, so that an old cell with another stamp is known to have
        // left. If cells 1 and 2 were shown under 7 and the list is now 2 and 3, those get 8, and
        // cell 1, still at 7, is hidden.
        foreach (var index in currentVisible)
            Stamp(ref cellStates[index], globalFrameShow);
        foreach (var index in previousVisible)
        {
            if (cellStates[index].CullingFrame != globalFrameShow)
                Stamp(ref cellStates[index], 0);
        }

        previousVisible = currentVisible;
        // 0 stands for hidden, so the count must skip it: in unchecked arithmetic it wraps from
        // the largest int to the smallest, climbs to -1 and goes on at 1.
        globalFrameShow = globalFrameShow == -1 ? 1 : globalFrameShow + 1;
    }

    static void Stamp(ref CellState state, int frame)
    {
        // Show is called only when the cell changes between hidden and shown; one that stays in
        // view just gets the newer stamp.
        if ((state.CullingFrame == 0) != (frame == 0))
            state.GridCell.Alive?.Show(frame != 0);
        state.CullingFrame = frame;
    }

    void ShowExtraRoots(bool show)
    {
        foreach (var root in extraRootNodes)
            root.Alive?.Active = show;
    }
}
