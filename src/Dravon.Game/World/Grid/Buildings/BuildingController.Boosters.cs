/*
 * Works out which buffs the boosters grant to each standing building, and which of them are of use
 * to it. A forced refresh or the end of an overload sets a static flag; RefreshBoostersIfDue then
 * has RefreshAllBoosters refill the Buffs of the standing buildings, and the flag stays set until
 * that succeeds. GetActiveBuffs filters the result when asked, by condition and by kind of
 * building. The flag and both times are shared by all buildings and go back to their first values
 * when the game loop resets.
 */
namespace Dravon;

public sealed partial class BuildingController
{
    static bool refreshAllBoosters;
    /// <summary>
    /// The time of the last attempt, whether it succeeded or not.
    /// </summary>
    static double refreshBoosterTime = -1;

    /// <summary>When the first overload runs out, by the server's time.</summary>
    static DateTime overloadEnd = DateTime.MaxValue;

    static BuildingController() => GameLoop.OnReset(() =>
        (refreshAllBoosters, refreshBoosterTime, overloadEnd) = (false, -1, DateTime.MaxValue));

    /// <summary>What boosters grant it, each buff for as long as its booster stands.</summary>
    public List<EquippedBuff> Buffs { get; } = [];

    /// <summary>Has all buildings find their boosters anew, once, at the end of the step.</summary>
    public static void ForceRefreshAllBoosters() => refreshAllBoosters = true;

    /// <returns>False if the island is not ready and it has to be tried again.</returns>
    public static bool RefreshAllBoosters(IslandCards? islandCards)
    {
        if (islandCards == null || Builder.GetGrid.Alive is not { } grid)
            return false;

        // Gathered first, since the boosters have to be found among all the cards before any
        // building can get its share.
        List<(MetaCard Card, BuildingController Building)> standing = [];
        foreach (var cell in grid.AllCells)
        {
            // A destroyed building is left out both as a booster and as a receiver.
            if (cell.BuildingController.Alive is { Destroyed: false } building
                && islandCards.Card(building.BuildingCardMetaID) is { } card)
                standing.Add((card, building));
        }

        var boosters = islandCards.BoostersAmong(standing.Select(entry => entry.Card));
        overloadEnd = boosters.OverloadEnd;
        foreach (var (card, building) in standing)
        {
            building.Buffs.Clear();
            building.Buffs.AddRange(boosters.BuffsOf(card, WhileItStands));
            // Stopping halfway does no harm: the next attempt clears and refills each list from
            // the start.
            if (!building.RefreshBoosterEffects())
                return false;
        }

        return true;

        // For row 3, column 12 this gives BoosterActive=$003x012. IsBoosterActive reads the part
        // after the dollar sign.
        static string WhileItStands(MetaCard booster) =>
            $"BoosterActive=${booster.Location.Row:000}x{booster.Location.Column:000}";
    }

    /// <summary>Whether the booster that a buff's condition names still stands.</summary>
    public static bool IsBoosterActive(string key)
    {
        // The key has to be row, x, column, such as 003x012; the leading zeros do not matter to
        // the parser.
        var split = key.IndexOf('x');
        var location = new GridLocation(int.Parse(key.AsSpan(0, split)), int.Parse(key.AsSpan(split + 1)));
        // A booster with no health left no longer counts, even if it is not yet marked as
        // destroyed.
        return Builder.GetGridCell(location).Alive?.BuildingController.Alive is { Destroyed: false } booster
            && booster.GetCurrentHealth() > 0;
    }

    /// <summary>The granted buffs that are of use to this building now.</summary>
    public List<EquippedBuff> GetActiveBuffs()
    {
        if (Buffs.Count == 0 || GetBuildingCardDefinition() is not { } definition)
            return [];

        var colour = GetBuildingColour();
        var receiver = DefenceFigures.Receiver(colour, definition);
        return Buffs.FindAll(buff => Holds(buff, receiver) && Suits(buff, definition, colour));
    }

    /// <summary>
    /// Each list is sorted by its text, so equal sets of buffs are logged in the same order.
    /// </summary>
    public void LogBuffs()
    {
        Write("BC", Buffs);
        Write("MC", BuildingCardMetaID == null ? [] : ActiveCards?.BuildingBuffs(BuildingCardMetaID) ?? []);

        static void Write(string owner, IEnumerable<EquippedBuff> buffs)
        {
            Log.Error($"[BUFFS] - {owner} Buffs");
            foreach (var text in buffs.Select(buff => buff.ToString()).Order())
                Log.Error($"[BUFFS] {text}");
        }
    }

    static bool IsOverloaded(MetaCard? booster) => booster?.TimeStampIsValidAndInTheFuture(0) == true;

    static float Buffed(
        float value, int stat, DamageReceiver? receiver, bool forceOwnBuffs, BuildingController? owner) =>
        BuffManager.Instance.ModifyStat(value, stat, receiver, forceOwnBuffs, owner);

    /// <summary>The first building of a step does it for all.</summary>
    static void RefreshBoostersIfDue()
    {
        // The end is cleared first, so that this fires once; the refresh below sets the next one.
        if (ProfileManager.Instance.GetServerTime() >= overloadEnd)
        {
            overloadEnd = DateTime.MaxValue;
            refreshAllBoosters = ProfileManager.Instance.CardsDirty = true; // the figures in the dialogs fall back too
        }

        // Later buildings in the same step see the same time and stop here. After a failed attempt
        // the flag is still set, and the next step tries again.
        if (!refreshAllBoosters || Clock.Now <= refreshBoosterTime)
            return;

        refreshAllBoosters = !RefreshAllBoosters(ActiveCards);
        refreshBoosterTime = Clock.Now;
    }

    /// <summary>
    /// A buff without conditions holds; of several conditions, one is enough.
    /// </summary>
    static bool Holds(EquippedBuff buff, DamageReceiver receiver) =>
        buff.ConditionSub.Length == 0
        || buff.ConditionSub.Any(condition => BuffManager.Instance.CheckStatCondition(condition, receiver));

    /// <summary>
    /// Judged by the first stat alone. A buff without a known stat is kept.
    /// </summary>
    static bool Suits(EquippedBuff buff, BuildingCardDefinition definition, DamageElement colour)
    {
        if (buff.Def is not { StatHashes: [var stat, ..] } def)
            return true;

        if (stat == BuffManager.BuildingATKHash)
        {
            // The target is the text before the first percent sign: ALL%10 suits a building of any
            // colour. An effect without the sign suits none.
            return def.Effect is [var effect, ..] && effect.Split('%') is [var target, _, ..]
                && (target == "ALL" || target.Equals(colour.ColourName, StringComparison.OrdinalIgnoreCase));
        }

        if (stat == BuffManager.BoostTroopHash || stat == BuffManager.BoostTroopRateHash)
            return definition.CanGetMoreGuards();
        if (stat == BuffManager.MechATKHash || stat == BuffManager.MechHPHash)
            return definition.IsHeadquarters;
        // Vehicle buffs are for vehicle bunkers only; any stat not named above suits every
        // building.
        return (stat != BuffManager.VehicleATKHash && stat != BuffManager.VehicleHPHash)
            || definition.IsVehicleBunker();
    }
}
