namespace Dravon;

/// <summary>The live grids, by the names of their objects.</summary>
public sealed class GridManager : MonoSingletonAuto<GridManager>
{
    readonly Dictionary<string, Grid> grids = [];

    /// <summary>The first grid of a name stays.</summary>
    public void Register(string name, Grid grid) => grids.TryAdd(name, grid);

    public void DeRegister(string name) => grids.Remove(name);

    public void DeRegister(Grid grid)
    {
        foreach (var (name, registered) in grids)
        {
            if (registered == grid)
                grids.Remove(name);
        }
    }

    public Grid? Get(string name) => grids.GetValueOrDefault(name).Alive;
}
