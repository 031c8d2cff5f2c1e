namespace Dravon;

/// <summary>Lets the other scripts of its object run only while one of its filters is active.</summary>
public sealed class SpawnFilter : Script
{
    public static readonly string[] FilterNames =
        ["CIVA", "CIVB", "CIVC", "GRUNTA", "GRUNTB", "HEAVYA", "HEAVYB", "BOSSA", "BOSSB"];

    static readonly List<string> ActiveFilters = [];
    static int activeFilterValidate;

    public List<string> EnableFilters = [];

    int localFilterValidate = -1;

    static SpawnFilter() => GameLoop.OnReset(ClearActiveFilters);

    protected override void OnEnabled()
    {
        if (!TestFilters())
            SwitchOthers(false);
    }

    protected override void OnStep()
    {
        if (localFilterValidate == activeFilterValidate)
            return;

        SwitchOthers(TestFilters());
        localFilterValidate = activeFilterValidate;
    }

    public static IReadOnlyList<string> GetActiveFilters() => ActiveFilters;

    /// <summary>Nothing is switched until a filter is added or removed.</summary>
    public static void ClearActiveFilters() => ActiveFilters.Clear();

    public static void AddActiveFilter(string name)
    {
        if (ActiveFilters.Contains(name))
            return;

        ActiveFilters.Add(name);
        activeFilterValidate++;
    }

    public static void RemoveActiveFilter(string name)
    {
        if (ActiveFilters.Remove(name))
            activeFilterValidate++;
    }

    /// <summary>Gives an object without a filter a copy of the source, switched off.</summary>
    public static void AddFilter(SceneObject go, SpawnFilter source)
    {
        if (go.Get<SpawnFilter>() != null)
            return;

        // A new filter has no names yet, and so switches everything off as it comes.
        var running = go.GetAll<Script>().Where(script => script.Enabled).ToList();
        var filter = go.Add<SpawnFilter>();
        (filter.EnableFilters, filter.Enabled) = ([.. source.EnableFilters], false);
        running.ForEach(script => script.Enabled = true);
    }

    public bool TestFilters() => EnableFilters.Exists(ActiveFilters.Contains);

    void SwitchOthers(bool on)
    {
        foreach (var script in Host.GetAll<Script>())
        {
            if (script != this)
                script.Enabled = on;
        }
    }
}
