namespace Dravon;

/// <summary>Decides at which of a building's locators the next defender appears.</summary>
public sealed class SpawnGroupController : Script
{
    const int Unbounded = -1;

    /// <summary>
    /// Keys of groups, parted by commas. "B:2" is B twice, "C|D:3" chooses three times, "(C|D):3" once for all three.
    /// The building's card may have its own.
    /// </summary>
    public string SpawnGroupOrderString = "";

    /// <summary>The same, taken apart; if given, it holds.</summary>
    public List<string> SpawnGroupOrder = [];

    public bool RandomiseGroupOrder = true;

    readonly Stack<ParsedSpawnGroupEntry?> parsedSpawnGroupLockStack = [];
    List<ParsedSpawnGroupEntry> parsedSpawnGroupOrder = [];
    ILookup<string, SpawnLocator>? spatialGroupMap;

    /// <summary>The locators of each key that have not had their turn in this round.</summary>
    Dictionary<string, List<SpawnLocator>> spatialGroupMapConsume = [];

    ParsedSpawnGroupEntry? lockedSpawnGroup;
    int groupKeyIndex;
    int lockedGroupBoundsLo = Unbounded, lockedGroupBoundsHi = Unbounded;

    public void AttachToBuilding(BuildingController building)
    {
        if (building.GetBuildingCardDefinition()?.SpawnSet() is { Length: > 0 } order)
            SpawnGroupOrderString = order;
        BuildOrder();

        foreach (var proxy in building.Host.AllBelow<EnemyProxySpawn>())
            proxy.AttachSpawnGroup(this);
        foreach (var (index, proxy) in Host.AllBelow<EnemyProxySpawn>().Index())
            proxy.SpawnTime = 0.2f + 0.5f * index;
    }

    /// <summary>Gathers the locators and settles the order of their groups.</summary>
    public void BuildOrder()
    {
        if (SpawnGroupOrder.Count == 0 && SpawnGroupOrderString.Length > 0)
            SpawnGroupOrder.AddRange(SpawnGroupOrderString.Split(','));
        if (SpawnGroupOrder.Count == 0)
        {
            SpawnGroupOrder.Add("A");
            Log.Error($"SpawnGroupController : {Name} has no trigger order set up!");
        }

        spatialGroupMap = Host.AllBelow<SpawnGroupSpatial>()
            .SelectMany(group => group.EnumerateSpawnLocators(), (group, locator) => (group.GroupKey, locator))
            .ToLookup(pair => pair.GroupKey, pair => pair.locator);
        spatialGroupMapConsume = spatialGroupMap.ToDictionary(group => group.Key, group => group.ToList());
        if (RandomiseGroupOrder)
            SpawnGroupOrder = [.. SpawnGroupOrder.OrderBy(_ => Rng.Value)];
        parsedSpawnGroupOrder = ParseGroupKeys(SpawnGroupOrder).FindAll(entry => spatialGroupMap.Contains(entry.SpawnID));
    }

    /// <returns>Null if the group whose turn it is has no free one; the turn passes on even so.</returns>
    public SpawnLocator? NextLocator()
    {
        if (parsedSpawnGroupOrder.Count == 0)
            return null;

        var hi = lockedGroupBoundsHi == Unbounded ? parsedSpawnGroupOrder.Count : lockedGroupBoundsHi;
        var lo = Math.Max(lockedGroupBoundsLo, 0);
        var place = groupKeyIndex < hi ? groupKeyIndex : lo;
        groupKeyIndex = place + 1 < hi ? place + 1 : lo;

        var entry = parsedSpawnGroupOrder[place % parsedSpawnGroupOrder.Count];
        var waiting = spatialGroupMapConsume[entry.SpawnID];
        var start = waiting.Count > 1 ? Rand.RandomInt(0, waiting.Count - 1) : 0;
        for (var i = 0; i < waiting.Count; i++)
        {
            var locator = waiting[(start + i) % waiting.Count];
            if (locator.Locked())
                continue;

            waiting.Remove(locator);
            locator.SetSpawnGroupEntry(entry);
            if (waiting.Count == 0)
                waiting.AddRange(spatialGroupMap![entry.SpawnID]);
            return locator;
        }

        return null;
    }

    /// <summary>Until the matching pop, only the entry's block takes turns.</summary>
    public void PushLockToSpawnGroup(ParsedSpawnGroupEntry? entry)
    {
        parsedSpawnGroupLockStack.Push(lockedSpawnGroup);
        LockToSpawnGroup(lockedSpawnGroup = entry);
    }

    public void PopLockToSpawnGroup()
    {
        parsedSpawnGroupLockStack.TryPop(out lockedSpawnGroup);
        LockToSpawnGroup(lockedSpawnGroup);
    }

    public void LockToSpawnGroup(ParsedSpawnGroupEntry? entry) => (lockedGroupBoundsLo, lockedGroupBoundsHi) =
        entry == null ? (Unbounded, Unbounded) : (entry.IndexStart, entry.IndexEnd + 1);

    static string OneOf(string[] choices) => choices[Rng.Range(0, choices.Length)];

    List<ParsedSpawnGroupEntry> ParseGroupKeys(List<string> keys)
    {
        List<ParsedSpawnGroupEntry> entries = [];
        var start = Unbounded;
        foreach (var key in keys)
        {
            switch (key.Split(':'))
            {
                case [_]:
                    entries.Add(new(entries.Count, start, entries.Count, key));
                    break;
                case [var choice, var number] when int.TryParse(number, out var count):
                    var candidates = choice.Contains('(') && choice.Contains(')')
                        ? [OneOf(choice.Replace("(", "").Replace(")", "").Split('|'))]
                        : choice.Split('|');
                    start = entries.Count;
                    for (var i = 0; i < count; i++)
                        entries.Add(new(entries.Count, start, start + count, OneOf(candidates)));
                    break;
                case [_, _]:
                    Log.Error($"SpawnGroupController : {Name} has no whole number in \"{key}\"");
                    break;
            }
        }

        return entries;
    }

    /// <summary>One turn of the order, with the bounds of the block that it belongs to.</summary>
    public sealed record ParsedSpawnGroupEntry(int IndexThis, int IndexStart, int IndexEnd, string SpawnID);
}
