namespace Dravon;

// The map as it stands in its scene: the grid, and the models that its plots are made of.
public sealed partial class ArchipelagoManager
{
    static readonly Vector3 GridPosition = new(31.84f, 0.01f, -21.325f);

    readonly List<AssetRef> plotAssets = [], buildingAssets = [];
    ArchGrid? grid;

    /// <summary>By plot type; null for a type without a template.</summary>
    public SceneObject?[] PlotPrefabs { get; private set; } = [];

    /// <summary>By commodity: the heap that stands on a plot which yields it.</summary>
    public Dictionary<string, SceneObject?> CommodityToBuildingGOMap { get; } = [];

    /// <summary>Must have ended before <see cref="CreateGrid"/>.</summary>
    public Steps LoadPlotPrefabs()
    {
        UnloadPlotPrefabs();
        foreach (var type in PlotPrefabStrings)
            yield return Wait.For(Packaged.ReadAhead(type.PrefabPathNew, Packaged.Room));

        var loads = PlotPrefabStrings.Select(type => Load(type.PrefabPathNew, plotAssets)).ToList();
        yield return Wait.While(() => plotAssets.Exists(asset => !asset.Loaded));
        PlotPrefabs = [.. loads.Select(asset => asset?.GetAsset<SceneObject>())];
    }

    public Steps LoadBuildingPrefabs()
    {
        UnloadBuildingPrefabs();
        var models = CardDefinitionManager.Instance.CardDefinitions<CommodityCardDefinition>()
            .Where(commodity => !string.IsNullOrEmpty(commodity.BuildingModel))
            .ToDictionary(commodity => commodity.FriendlyID, commodity => commodity.BuildingModel + ".prefab");
        foreach (var path in models.Values)
            yield return Wait.For(Packaged.ReadAhead(path, Packaged.Room));

        var loads = models.ToDictionary(model => model.Key, model => Load(model.Value, buildingAssets));
        yield return Wait.While(() => buildingAssets.Exists(asset => !asset.Loaded));
        foreach (var (commodity, asset) in loads)
            CommodityToBuildingGOMap[commodity] = asset?.GetAsset<SceneObject>();
    }

    public void UnloadPlotPrefabs()
    {
        PlotPrefabs = [];
        Unload(plotAssets);
    }

    public void UnloadBuildingPrefabs()
    {
        CommodityToBuildingGOMap.Clear();
        Unload(buildingAssets);
    }

    public Steps CreateGrid(ArchGrid gridRoot)
    {
        grid = gridRoot;
        grid.Destroy(); // the screen may have been left while it was being made
        grid.Transform.Position = GridPosition;
        yield return Wait.For(grid.Create(Rows, Columns));
        yield return Wait.For(grid.AttachPlots());
    }

    public void UpdateGrid() => grid.Alive?.SetCellAvailability(GridRadarLevels, GridRevealCosts);

    public void AttachChests() => grid.Alive?.AttachChests();

    public void DestroyGrid()
    {
        grid.Alive?.Destroy();
        grid = null;
    }

    static AssetRef? Load(string path, List<AssetRef> held)
    {
        if (path.Length == 0)
            return null;

        held.Add(AssetManager.LoadAsset(path));
        return held[^1];
    }

    static void Unload(List<AssetRef> held)
    {
        held.ForEach(asset => AssetManager.UnloadAsset(asset));
        held.Clear();
    }
}
