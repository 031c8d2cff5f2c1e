using System.Text.Json;

namespace Dravon;

/// <summary>The map of the archipelago: what lies on each of its cells, and which missions are on it.</summary>
public sealed partial class ArchipelagoManager : MonoSingletonAuto<ArchipelagoManager>
{
    public const string PlotType_none = "none", PlotType_home = "home", PlotType_rbase = "rbase";
    public const string PlotType_PVP = "PVP", PlotType_PVE = "PVE";

    bool archipelagoChanged;

    public int Rows { get; private set; }

    public int Columns { get; private set; }

    /// <summary>The number by which missions and resource bases name the plot. All grids are [row, column].</summary>
    public int[,] GridPlotIndices { get; private set; } = { };

    /// <summary>An index into <see cref="PlotPrefabStrings"/>; 0 for open sea.</summary>
    public int[,] GridPlotTypes { get; private set; } = { };

    /// <summary>The type that a plot takes once its missions are won; 0 for none.</summary>
    public int[,] GridPlotRBaseOverrides { get; private set; } = { };

    /// <summary>
    /// The level of the search plane that uncovers the cell; 0 for open from the start, -1 for never.
    /// </summary>
    public int[,] GridRadarLevels { get; private set; } = { };

    /// <summary>In gold, before buffs.</summary>
    public int[,] GridRevealCosts { get; private set; } = { };

    public IReadOnlyList<PlotPrefab> PlotPrefabStrings { get; private set; } = [];

    public int EnumerateData() => 2;

    public void LoadData()
    {
        var files = ServerDataManager.Instance;
        files.RequestRecords<ListGridDef>("ArchipelagoMaps.JSON", LoadGrids);
        files.RequestRecords<ListPlotPrefab>("ArchipelagoTypes.JSON", file => PlotPrefabStrings = file.Data);
    }

    public PlotPrefab? GetPlotDefinition(int idx) => PlotPrefabStrings.ElementAtOrDefault(idx);

    public string? PlotTheme(int plotType) => GetPlotDefinition(plotType)?.ThemeID;

    /// <param name="islandIndex">That of a mission's stage.</param>
    /// <returns>Null if the island is not on the map.</returns>
    public string? ThemeOfIsland(int islandIndex) => GridPlotIndices.Cast<int>().Index()
        .Where(cell => islandIndex != 0 && cell.Item == islandIndex)
        .Select(cell => PlotTheme(GridPlotTypes[cell.Index / Columns, cell.Index % Columns]))
        .FirstOrDefault();

    /// <summary>An island whose ladder of missions is won turns into a resource base.</summary>
    public (int Type, int Index) GetPlotTypeAndIndex(int row, int column)
    {
        var (type, index) = (GridPlotTypes[row, column], GridPlotIndices[row, column]);
        var rBaseType = GridPlotRBaseOverrides[row, column];
        return (rBaseType != 0 && (type == 0 || IsLadderWon(index)) ? rBaseType : type, index);
    }

    /// <summary>The islands and resource bases that a search plane of this level can uncover, and those in open sight.</summary>
    public int CountIslands(int planeLevel)
    {
        var count = 0;
        for (var row = 0; row < Rows; row++)
        {
            for (var column = 0; column < Columns; column++)
            {
                if (GridRadarLevels[row, column] is var level && level >= 0 && level <= planeLevel
                    && GetPlotDefinition(GetPlotTypeAndIndex(row, column).Type)?.TypeName is PlotType_PVE or PlotType_rbase)
                    count++;
            }
        }

        return count;
    }

    public void OnArchipelagoChanged() => archipelagoChanged = true;

    /// <summary>True once for each change.</summary>
    public bool ArchipelagoChanged()
    {
        var changed = archipelagoChanged;
        archipelagoChanged = false;
        return changed;
    }

    /// <summary>The first record gives the size. A grid that is missing is all 0.</summary>
    void LoadGrids(ListGridDef file)
    {
        if (file.Data is not [{ HexGridSize: [> 0 and var rows, > 0 and var columns] }, ..])
            throw new JsonException("The first grid has no size.");

        var grids = file.LastBy(grid => grid.FriendlyID);
        (Rows, Columns, GridPlotIndices, GridPlotTypes, GridPlotRBaseOverrides, GridRadarLevels, GridRevealCosts) = (
            rows, columns, Fill("archipelago_plot_indices"), Fill("archipelago_plot_types_new"),
            Fill("archipelago_rbase_plots"), Fill("archipelago_radar"), Fill("archipelago_cost"));

        int[,] Fill(string id)
        {
            var cells = new int[rows, columns];
            if (!grids.TryGetValue(id, out var grid))
                return cells;
            if (!grid.HexGridSize.SequenceEqual([rows, columns]) || grid.HexGridDef.Length != cells.Length)
                throw new JsonException($"{id} is not {rows} by {columns} cells.");

            for (var i = 0; i < cells.Length; i++)
                cells[i / columns, i % columns] = grid.HexGridDef[i];
            return cells;
        }
    }

    /// <summary>One number for each cell of the map.</summary>
    public sealed class GridDef
    {
        public string FriendlyID = "";

        /// <summary>Rows and columns.</summary>
        public int[] HexGridSize = [];

        /// <summary>Row by row.</summary>
        public int[] HexGridDef = [];
    }

    /// <summary>One type of plot.</summary>
    public sealed class PlotPrefab
    {
        public string FriendlyID = "";
        public string? ThemeID;

        /// <summary>The template of its marker; empty for none.</summary>
        public string PrefabPathNew = "";

        public string? TypeName;
    }

    sealed class ListGridDef : DataList<GridDef>;

    sealed class ListPlotPrefab : DataList<PlotPrefab>;
}
