namespace Dravon;

public sealed partial class BuildingController
{
    const int NoDistance = 99999;

    /// <summary>The location keys of the boosters that stand.</summary>
    static readonly List<string> ActiveBoosterIDs = [];
    static bool refreshAllBoosters;
    static double refreshBoosterTime = -1;

    /// <summary>When the first overload runs out, by the server's time.</summary>
    static DateTime overloadEnd = DateTime.MaxValue;

    static BuildingController() => GameLoop.OnReset(() =>
    {
        ActiveBoosterIDs.Clear();
        (refreshAllBoosters, refreshBoosterTime, overloadEnd) = (false, -1, DateTime.MaxValue);
    });

    /// <summary>What boosters grant it, by their locations.</summary>
    public Dictionary<GridLocation, List<EquippedBuff>> Buffs { get; } = [];

    /// <summary>Has all buildings find their boosters anew, once, at the end of the step.</summary>
    public static void ForceRefreshAllBoosters() => refreshAllBoosters = true;

    /// <returns>False if the island is not ready and it has to be tried again.</returns>
    public static bool RefreshAllBoosters(IslandCards? islandCards)
    {
        if (islandCards == null || Builder.GetGrid.Alive is not { } grid)
            return false;

        var ownIsland = islandCards.CreateContext is not ("Remote Profile" or "PVE Mission");
        var efficiency = Buffed(1, BuffManager.BoosterEfficiencyHash, null, ownIsland, null);

        List<(GridLocation Location, BuildingController Building)> standing = [];
        foreach (var cell in grid.AllCells)
        {
            if (cell.BuildingController.Alive is { Destroyed: false } building)
                standing.Add((cell.Location, building));
        }

        var boosters = standing.FindAll(entry => entry.Building.BuildingSubType
            is BuildingCardDefinition.BuildingSubTypeBooster or BuildingCardDefinition.BuildingSubTypeTroopBooster);
        ActiveBoosterIDs.Clear();
        ActiveBoosterIDs.AddRange(boosters.Select(booster => LocationKey(booster.Location)));
        overloadEnd = boosters
            .Select(booster => islandCards.Card(booster.Building.BuildingCardMetaID))
            .Where(IsOverloaded)
            .Select(card => card!.TimeStamps![0]!.Time)
            .DefaultIfEmpty(DateTime.MaxValue)
            .Min();

        foreach (var (_, building) in standing)
        {
            building.ClearBoosters();
            if (building.GetBuildingCardDefinition()?.BuildingType == BuildingCardDefinition.BuildingTypeDecoration)
                continue;

            foreach (var (location, booster) in boosters)
                building.TakeBoosts(booster, location, efficiency, islandCards);
            if (!building.RefreshBoosterEffects())
                return false;
        }

        return true;
    }

    /// <summary>Whether the booster that a buff's condition names still stands.</summary>
    public static bool IsBoosterActive(string key)
    {
        if (!ActiveBoosterIDs.Contains(key))
            return false;

        var split = key.IndexOf('x');
        var location = new GridLocation(int.Parse(key.AsSpan(0, split)), int.Parse(key.AsSpan(split + 1)));
        return Builder.GetGridCell(location).Alive?.BuildingController.Alive?.GetCurrentHealth() > 0;
    }

    /// <summary>Between the nearest cells of two buildings, taken as unturned.</summary>
    public static int MinHexDistanceBetweenBuildings(
        GridLocation location1, BuildingCardDefinition? definition1, GridLocation location2,
        BuildingCardDefinition? definition2)
    {
        if (definition1 == null || definition2 == null)
            return NoDistance;

        var others = definition2.Footprint(location2, rotation: 0);
        return definition1.Footprint(location1, rotation: 0).Min(cell => others.Min(other => cell.DistanceTo(other)));
    }

    public void ClearBoosters() => Buffs.Clear();

    /// <summary>A booster grants each buff once, and twice as strong while it is overloaded.</summary>
    public void AddBooster(GridLocation boosterLocation, string? buffID, float value, bool overload)
    {
        if (buffID == null)
            return;

        if (!Buffs.TryGetValue(boosterLocation, out var granted))
            Buffs[boosterLocation] = granted = [];
        if (granted.Exists(buff => buff.FriendlyID == buffID))
            return;

        granted.Add(new EquippedBuff(
            buffID, BuffManager.Instance.GetGeneralBuff(buffID), [Boost.Granted(buffID, value, overload)],
            $"BoosterActive=${LocationKey(boosterLocation)}", EquippedBuff.SourceType.BoosterBuilding, overload));
    }

    /// <summary>The granted buffs that are of use to this building now.</summary>
    public List<EquippedBuff> GetActiveBuffs()
    {
        if (Buffs.Count == 0 || GetBuildingCardDefinition() is not { } definition)
            return [];

        var colour = GetBuildingColour();
        var receiver = DefenceFigures.Receiver(colour, $"{SubTypeOf(definition)}_ON {TypeOf(definition)}_ON");
        var granted = Buffs.Values.SelectMany(buffs => buffs);
        return [.. granted.Where(buff => Holds(buff, receiver) && Suits(buff, definition, colour))];
    }

    public void LogBuffs()
    {
        Write("BC", Buffs.Values.SelectMany(granted => granted));
        Write("MC", BuildingCardMetaID == null ? [] : ActiveCards?.BuildingBuffs(BuildingCardMetaID) ?? []);

        static void Write(string owner, IEnumerable<EquippedBuff> buffs)
        {
            Log.Error($"[BUFFS] - {owner} Buffs");
            foreach (var text in buffs.Select(buff => buff.ToString()).Order())
                Log.Error($"[BUFFS] {text}");
        }
    }

    internal static string TypeOf(BuildingCardDefinition definition) =>
        FriendlyIDs.Or(definition.BuildingType, definition.BaseDefinition().BuildingType) ?? "";

    internal static string SubTypeOf(BuildingCardDefinition definition) =>
        FriendlyIDs.Or(definition.BuildingSubType, definition.BaseDefinition().BuildingSubType) ?? "";

    static bool IsOverloaded(MetaCard? booster) => booster?.TimeStampIsValidAndInTheFuture(0) == true;

    static string LocationKey(GridLocation location) => $"{location.Row:000}x{location.Column:000}";

    static float Buffed(
        float value, int stat, DamageReceiver? receiver, bool forceOwnBuffs, BuildingController? owner) =>
        BuffManager.Instance.ModifyStat(value, stat, receiver, forceOwnBuffs, owner);

    /// <summary>The first building of a step does it for all.</summary>
    static void RefreshBoostersIfDue()
    {
        if (ProfileManager.Instance.GetServerTime() >= overloadEnd)
        {
            overloadEnd = DateTime.MaxValue;
            refreshAllBoosters = ProfileManager.Instance.CardsDirty = true; // the figures in the dialogs fall back too
        }

        if (!refreshAllBoosters || Clock.Now <= refreshBoosterTime)
            return;

        refreshAllBoosters = !RefreshAllBoosters(ActiveCards);
        refreshBoosterTime = Clock.Now;
    }

    static bool Holds(EquippedBuff buff, DamageReceiver receiver) =>
        buff.ConditionSub.Length == 0
        || buff.ConditionSub.Any(condition => BuffManager.Instance.CheckStatCondition(condition, receiver));

    static bool Suits(EquippedBuff buff, BuildingCardDefinition definition, DamageElement colour)
    {
        if (buff.Def is not { StatHashes: [var stat, ..] } def)
            return true;

        if (stat == BuffManager.BuildingATKHash)
        {
            return def.Effect is [var effect, ..] && effect.Split('%') is [var target, _, ..]
                && (target == "ALL" || target.Equals(colour.ColourName, StringComparison.OrdinalIgnoreCase));
        }

        if (stat == BuffManager.BoostTroopHash || stat == BuffManager.BoostTroopRateHash)
            return definition.CanGetMoreGuards();
        if (stat == BuffManager.MechATKHash || stat == BuffManager.MechHPHash)
            return definition.IsHeadquarters;
        return (stat != BuffManager.VehicleATKHash && stat != BuffManager.VehicleHPHash)
            || definition.IsVehicleBunker();
    }

    void TakeBoosts(BuildingController booster, GridLocation boosterCell, float efficiency, IslandCards islandCards)
    {
        GetLocationInfo(out var location, out var definition, islandCards);
        booster.GetLocationInfo(out var source, out var boosting, islandCards);
        if (boosting == null || MinHexDistanceBetweenBuildings(location, definition, source, boosting) > boosting.Range)
            return;

        var card = islandCards.Card(booster.BuildingCardMetaID);
        foreach (var boost in boosting.GetBoosts(card))
        {
            if (boost is (var buffID, { } value))
                AddBooster(boosterCell, buffID, efficiency * value, IsOverloaded(card));
        }
    }
}
