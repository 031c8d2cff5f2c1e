/*
 * Turns a building card into the lines of figures that describe it now, or that compare it with
 * its next level. Both entry points first resolve the card to its definition, then join the rows
 * common to buildings with those of its building type. Rows pass through Row, which pairs a sort
 * number, a label, an icon, a value and an optional change; in upgrade rows the change is mostly
 * the next level's figure minus the present one. Figures come from the definition, from the
 * island's cards or from the player's rules, so the managers behind these must be ready before a
 * call.
 */
using static Dravon.Cards.BuildingCardDefinition;
using static Dravon.MenuMode_Helpers;

namespace Dravon;

// The lines of figures that the info dialog and the upgrade dialog show.
public static partial class BuildingDefinitionExtensions
{
    const string HitPointsKey = "INFODIALOG_HitPoints", DamageKey = "INFODIALOG_DamagePerSecond";
    /// <summary>
    /// StorageKey is used whole for economy buildings, but as a prefix for support buildings, where
    /// an underscore and the goods' id follow it. Each kind of stored goods thus needs a text of
    /// its own.
    /// </summary>
    const string StorageKey = "INFODIALOG_Storage", HousingKey = "TROOPS_Info_Stat_HousingCost";
    const string ReachKey = "INFODIALOG_IslandsInReach", HoursSavedKey = "INFODIALOG_HoursSaved";
    const string MessHall = "buildingTroop", BoosterPrefix = "buildingBoost";
    const string TroopBoost = "buffBoostTroop", TroopBoostRate = Boost.GuardInterval;

    /// <summary>In a base that the player holds, nothing is stored, hired or rearmed.</summary>
    static bool IsAtHome => !RBaseManager.Instance.EnteredRBase;

    extension(BuildingCardDefinition)
    {
        /// <returns>Null if the card is no building. The lines are not sorted yet.</returns>
        public static List<VariableDecorator>? GetInfoVariables(MetaCard card)
        {
            if (Definition(card) is not { } building)
                return null;

            // The common rows and those of the type share these cards, so hit points and damage in
            // one dialog rest on the same state. An island must be there when this is called.
            var island = MissionManager.GetIslandCards()!;
            var own = building.BuildingType switch
            {
                BuildingTypeDefence => GetInfoVariables_Defence(card, building, island),
                BuildingTypeEconomy => GetInfoVariables_Economy(building),
                BuildingTypeSupport => GetInfoVariables_Support(card, building, island),
                _ => [],
            };
            // The spreads run the lazy iterators here and now. The caller gets a finished list,
            // and what the rows ask of the managers is read during this call and not when a line
            // is drawn.
            return [.. GetInfoVariables_Building(card, building, island), .. own];
        }

        /// <returns>Null if the card is no building. The lines are not sorted yet.</returns>
        public static List<VariableDecorator>? GetUpgradeVariables(MetaCard card)
        {
            if (Definition(card) is not { } building)
                return null;

            // Without a next level no pattern with a next definition matches, so the rows of the
            // type are left out. The common rows below are still added, and they deal with a
            // missing next level themselves.
            var own = (building.BuildingType, building.NextLevelDefinition()) switch
            {
                (BuildingTypeDefence, { } next) => GetUpgradeVariables_Defence(card, building, next),
                (BuildingTypeEconomy, { } next) => GetUpgradeVariables_Economy(building, next),
                (BuildingTypeSupport, { } next) => GetUpgradeVariables_Support(building, next),
                _ => [],
            };
            return [.. GetUpgradeVariables_Building(card, building), .. own];
        }
    }

    static IEnumerable<VariableDecorator> GetInfoVariables_Building(
        MetaCard card, BuildingCardDefinition building, IslandCards island)
    {
        // A headquarters gets a hit point row for each mech assigned to it, and none if it has no
        // mech. Any other building gets exactly one row, for its own hit points.
        var healths = building.IsHeadquarters
            ? Loaded(card).Where(loaded => loaded.FriendlyID.HasPrefix(AttributeCardDefinition.Mech))
                .Select(mech => island.MachineHP(card, mech))
            : [island.CalculateBuildingHP(card)];
        return healths.Select(health => Row(0, HitPointsKey, "Icon_HP", health))
            .Concat(IsAtHome && card.BuildingIsPartialReloadType() ? card.ScaledReloadCostDecorators(full: true) : []);
    }

    static IEnumerable<VariableDecorator> GetInfoVariables_Defence(
        MetaCard card, BuildingCardDefinition building, IslandCards island)
    {
        // The result carries its element as well as its amount: the element picks the icon, and
        // the whole value is turned into the text of the row.
        var damage = island.CalculateBuildingDPS(card);
        return
        [
            Row(10, DamageKeyOf(building), DamageIcon(damage.Element), damage),
            .. MineBlast(building, () => island.MineBlast(card)),
        ];
    }

    static IEnumerable<VariableDecorator> GetInfoVariables_Economy(BuildingCardDefinition building)
    {
        if (IsAtHome && building.BuildingSubType == BuildingSubTypeStorage)
        {
            var plain = building.GetStorageCapacity(buffed: false);
            var bonus = building.GetStorageCapacity(buffed: true) - plain;
            var mark = MetaConstsManager.MetaConsts.BuildingInfoAttributeColour;
            // The bonus is shown apart from the plain capacity, after the colour mark. With 500
            // plain and 600 buffed, the text is 500, the mark, then +100; without a bonus it is
            // just 500.
            yield return Row(10, StorageKey, StoredGoods(building), bonus > 0 ? $"{plain}{mark} +{bonus}" : $"{plain}");
        }

        if (building.BuildingSubType != BuildingSubTypeProduction)
            yield break;

        yield return Row(11, "INFODIALOG_MakesPerHour", building.ProduceFID, building.GetProductionRateAsString());
        // A cap of 0 gives no capacity row, as does a base that the player has entered, while the
        // hourly rate above is shown in both cases.
        if (IsAtHome && building.ProduceCap != 0)
            yield return Row(12, "INFODIALOG_Capacity", building.ProduceFID, building.ProduceCap);
    }

    static IEnumerable<VariableDecorator> GetInfoVariables_Support(
        MetaCard card, BuildingCardDefinition building, IslandCards island)
    {
        if (building is { Storage.Length: > 0, BaseID: Headquarters })
        {
            foreach (var row in HeadquartersDamageRows(card, island))
                yield return row;
            // This ends the whole iterator and not just the block, so a headquarters away from
            // home shows its damage rows and nothing from further down, such as storage.
            if (!IsAtHome)
                yield break;

            yield return Row(9, HousingKey, "Icon_HousingSpace", building.TroopSlots);
            if (HoursSaved > 0)
                yield return Row(11, HoursSavedKey, "Icon_Time", HoursSaved);
        }

        foreach (var (goods, capacity) in building.GetStorageCapacities())
            yield return Row(10, $"{StorageKey}_{goods}", goods, capacity);

        foreach (var (kind, amount) in TroopBoosts(building))
            yield return TroopBoostRow(kind, amount, change: null);

        if (building.BaseID?.HasPrefix(BoosterPrefix) == true)
        {
            // Granted takes into account whether the card's first time stamp is still running, so
            // this strength depends on the card's state. The upgrade rows use Strength instead,
            // which leaves that out and compares the bare levels. A level without a boost counts
            // as 0.
            var boosts = building.GetBoost(int.MaxValue)?.Granted(card.TimeStampIsValidAndInTheFuture(0));
            yield return Row(9, "INFODIALOG_BoostStrength", "Icon_Booster2", FormatPercentage(boosts?.Strength ?? 0));
            yield return Row(10, "INFODIALOG_NumBoosts", "Icon_Booster2", building.GetNumAvailableBoosts());
            // A new draw is only priced where there is more than one boost to draw from. Of
            // several prices only the first is shown, here and for the overload.
            if (building is { BoostShuffleCost: [var (shuffleGoods, shufflePrice), ..], OfferedBoosts.Count: > 1 })
                yield return Row(11, "INFODIALOG_NewBoost", shuffleGoods, shufflePrice);
            if (building.OverloadCost is [var (overloadGoods, overloadPrice), ..])
                yield return Row(12, "INFODIALOG_Overload", overloadGoods, overloadPrice);
        }

        if (building.BuildingSubType == BuildingSubTypeSearchplane)
            yield return Row(10, ReachKey, "Icon_Flag", IslandsInReach(building));

        if (building.BaseID?.HasPrefix(Blocker) == true)
            yield return Row(13, "INFODIALOG_MaxRarity", "SquadCard_Arrow", BlockerRarity(building));
    }

    /// <summary>One line for each element that its guns and mech fire. Only the first has a label.</summary>
    static IEnumerable<VariableDecorator> HeadquartersDamageRows(MetaCard card, IslandCards island)
    {
        var label = TextManager.Msg(DamageKey);
        // Elements without damage are skipped before the label is used up, so the label goes to
        // the first row that is really shown. With sums of 0, 40 and 25, the second element gets
        // the label and the third an empty one.
        foreach (var ofElement in Loaded(card).GroupBy(attribute => attribute.GetAttackType()))
        {
            if (ofElement.Sum(attribute => attribute.GetDamagePerSecond(card)) is not (> 0 and var damage))
                continue;

            // The damage is summed by element first, and the island then works on the sum. The
            // variable belongs to one turn of the loop, so each row's delegate keeps its own
            // total.
            var total = island.HeadquartersDamage(card, ofElement.Key, damage);
            yield return VariableDecorator.Create(9, label, DamageIcon(ofElement.Key), total.ToString);
            label = "";
        }
    }

    /// <summary>
    /// No assigned ids count as an empty list. OfType drops ids that lead to no definition along
    /// with definitions of another class, so callers need no null checks.
    /// </summary>
    static IEnumerable<AttributeCardDefinition> Loaded(MetaCard card) =>
        (card.AssignedFIDs ?? []).Select(DefenceChoice.Definition).OfType<AttributeCardDefinition>();

    static IEnumerable<VariableDecorator> GetUpgradeVariables_Building(MetaCard card, BuildingCardDefinition building)
    {
        // Vehicle bunkers are left to the block below, where the machine's health counts and not
        // the building's. A headquarters gets no hit point row here at all.
        if (!building.IsVehicleBunker() && !building.IsHeadquarters)
            yield return Row(0, HitPointsKey, "Icon_HP", building.GetHitPointsAsString(), building.GetHitPointsUpgradeAsString());

        if (building.IsVehicleBunker() && building.NextLevelDefinition() is { } next)
        {
            if (DefenceChoice.Definition(card.GetAssignedVehicleAttribute()) is { } machine)
            {
                var health = machine.GetHitPoints(card);
                // The machine's health depends on the card that holds it, so the next level is
                // tried out on a copy with the next level's id. The player's own card must not be
                // changed for a preview. With 1200 now and 1500 then, the row shows 1200 and a
                // change of 300.
                var better = machine.GetHitPoints(new MetaCard(card) { FID = next.FriendlyID });
                yield return Row(0, HitPointsKey, "Icon_HP", health, better - health);
            }
            else
            {
                // With no machine inside there is no health to show, only what the garage gives to
                // any machine. Bonuses of 10 now and 15 next are shown as 110 per cent and a
                // change of 5.
                var (now, then) = (MachineBonus(building), MachineBonus(next));
                yield return Row(0, "INFODIALOG_MachineHealth", "Icon_HP", FormatPercentage(100 + now), FormatPercentage(then - now));
            }
        }

        // The null value leaves the row with only a change, since experience is gained by the
        // upgrade and has no present figure.
        yield return Row(99, "INFODIALOG_Experience", Commodities.XP, null, building.GetExperienceGainedUpgradeAsString());
        foreach (var row in card.BuildingIsPartialReloadType() ? card.ReloadCostDecoratorsUpgrade() : [])
            yield return row;
    }

    static IEnumerable<VariableDecorator> GetUpgradeVariables_Defence(
        MetaCard card, BuildingCardDefinition building, BuildingCardDefinition next)
    {
        var (load, better) = card.LoadsNowAndNext();
        // Each level is measured with the ammunition that goes with it, so the change covers
        // better ammunition as well as the better building. No load means the figure without
        // ammunition.
        var (now, then) =
            (building.GetDamagePerSecond(load?.FriendlyID), next.GetDamagePerSecond(better?.FriendlyID));
        // If the next level deals no damage, neither the damage row nor the mine blast is shown.
        return then > 0
            ? [
                Row(10, DamageKeyOf(building), DamageIcon(card.Element()), now, then - now),
                .. MineBlast(building, () => building.AttackPoints, next.AttackPoints - building.AttackPoints),
            ]
            : [];
    }

    static IEnumerable<VariableDecorator> GetUpgradeVariables_Economy(
        BuildingCardDefinition building, BuildingCardDefinition next)
    {
        if (building.BuildingSubType == BuildingSubTypeStorage)
        {
            // Both sides are taken with buffs, so that the change is what the player really gains:
            // 600 now and 720 next give 600 and 120.
            var room = building.GetStorageCapacity(buffed: true);
            yield return Row(10, StorageKey, StoredGoods(building), room, next.GetStorageCapacity(buffed: true) - room);
        }

        if (building.BuildingSubType != BuildingSubTypeProduction)
            yield break;

        var goods = building.ProduceFID;
        yield return Row(
            11, "INFODIALOG_MakesPerHour", goods, building.GetProductionRateAsString(), building.GetProductionRateUpgradeAsString());
        // A cap of 0 gets no row in the info dialog either, so a change is only worked out where
        // both levels have a cap.
        if (building.ProduceCap != 0 && next.ProduceCap != 0)
            yield return Row(12, "INFODIALOG_Capacity", goods, building.ProduceCap, next.ProduceCap - building.ProduceCap);
    }

    static IEnumerable<VariableDecorator> GetUpgradeVariables_Support(
        BuildingCardDefinition building, BuildingCardDefinition next)
    {
        if (building is { Storage.Length: > 0, BaseID: Headquarters })
        {
            yield return Row(9, HousingKey, "Icon_HousingSpace", building.TroopSlots, next.TroopSlots - building.TroopSlots);
            // The row appears only if levelling up hands out a scaffold. The present figure comes
            // from the player's rules and the next from that scaffold's definition: 2 now and a
            // scaffold of 3 give 2 and a change of 1.
            if (Array.Find(building.LevelUpReward ?? [], reward => reward.HasPrefix(AttributeCardDefinition.Scaffold)) is { } scaffold)
            {
                var (saved, then) = (HoursSaved, Catalog.CardDefinition<AttributeCardDefinition>(scaffold)!.AttributeMod);
                yield return Row(11, HoursSavedKey, "Icon_Time", saved, then - saved);
            }
        }

        var following = next.GetStorageCapacities();
        foreach (var (goods, capacity) in building.GetStorageCapacities())
        {
            // Goods that only one of the two levels stores get no row, as there is nothing to
            // compare.
            if (following.TryGetValue(goods, out var larger))
                yield return Row(10, $"{StorageKey}_{goods}", "Icon_PKG", capacity, larger - capacity);
        }

        foreach (var (kind, amount) in TroopBoosts(building))
        {
            // Both levels must have a strength for this buff. The change is formatted here because
            // subtraction can leave a tail: 0.29999995 is printed as 0.3 in either format.
            if (amount is { } now && TroopBoosts(next).FirstOrDefault(boost => boost.Buff == kind)?.Strength is { } then)
                yield return TroopBoostRow(kind, amount, (then - now).ToString(kind == TroopBoost ? "G7" : "0.##"));
        }

        if (building.BaseID?.HasPrefix(BoosterPrefix) == true)
        {
            var (now, then) = (Strength(building), Strength(next));
            yield return Row(100, "INFODIALOG_BoostStrength", "Icon_Booster2", FormatPercentage(now), FormatPercentage(then - now));
            var boosts = building.GetNumAvailableBoosts();
            yield return Row(101, "INFODIALOG_NumBoosts", "Icon_Booster2", boosts, next.GetNumAvailableBoosts() - boosts);
            if (building.OfferedBoosts.Count > 1
                && PriceRow(102, "INFODIALOG_NewBoost", building.BoostShuffleCost, next.BoostShuffleCost) is { } shuffle)
                yield return shuffle;
            if (PriceRow(103, "INFODIALOG_Overload", building.OverloadCost, next.OverloadCost) is { } overload)
                yield return overload;
        }

        if (building.BuildingSubType == BuildingSubTypeSearchplane)
        {
            var islands = IslandsInReach(building);
            yield return Row(10, ReachKey, "Icon_Flag", islands, IslandsInReach(next) - islands);
        }

        if (building.BaseID?.HasPrefix(Blocker) == true)
        {
            // Rarities are names and can't be subtracted, so the change holds the next name in
            // full, or an empty text if the rarity stays the same.
            var (now, then) = (BlockerRarity(building), BlockerRarity(next));
            yield return Row(104, "INFODIALOG_MaxRarity", "SquadCard_Arrow", now, then == now ? "" : then);
        }
    }

    /// <summary>
    /// A null value or change gives no delegate at all, while an empty text gives one that returns
    /// it. The value is fixed when the row is made; only its formatting waits until the delegate is
    /// called.
    /// </summary>
    static VariableDecorator Row(int order, string key, string? icon, object? value, object? change = null) =>
        VariableDecorator.Create(
            order, TextManager.Msg(key), icon ?? "", value == null ? null : () => $"{value}",
            change == null ? null : () => $"{change}");

    static VariableDecorator TroopBoostRow(string kind, float? amount, string? change) => kind == TroopBoost
        ? Row(50, "INFODIALOG_TroopBoost", "Icon_TroopBoost", amount, change)
        : Row(51, "INFODIALOG_TroopBoostRate", "Icon_Time", amount, change);

    /// <summary>
    /// Gives null unless both levels have a price, so callers must test the result. Only first
    /// entries count, under the goods of the present level: 50 now and 80 next give 50 and a change
    /// of 30.
    /// </summary>
    static VariableDecorator? PriceRow(int order, string key, CommodityAmount[] now, CommodityAmount[] then) =>
        now is [var (goods, price), ..] && then is [var (_, nextPrice), ..]
            ? Row(order, key, goods, price, nextPrice - price) with { IsPrice = true }
            : null;

    /// <summary>
    /// The test of the base id sits in the filter, so buildings other than the mess hall give an
    /// empty sequence and the callers need no check of their own.
    /// </summary>
    static IEnumerable<Boost> TroopBoosts(BuildingCardDefinition building) =>
        building.Boosts.Where(boost => building.BaseID == MessHall && boost.Buff is (TroopBoost or TroopBoostRate));

    static float Strength(BuildingCardDefinition booster) => booster.GetBoost(int.MaxValue)?.Strength ?? 0;

    /// <summary>How much longer a machine lasts in a garage of this level, in per cent.</summary>
    static float MachineBonus(BuildingCardDefinition garage) =>
        garage.EnemyDeckBuffs() is [var first, ..] ? new EnemyBuffCard(first).HPMax : 0;

    static float HoursSaved => AttributeCardDefinition.GetModValue(AttributeCardDefinition.Scaffold, Rules);

    static int IslandsInReach(BuildingCardDefinition searchPlane) =>
        ArchipelagoManager.Instance.CountIslands(searchPlane.Level);

    static string StoredGoods(BuildingCardDefinition building) =>
        building.Storage is [var first, ..] ? first.Commodity : "";

    static string BlockerRarity(BuildingCardDefinition building) =>
        GetRarityName(building.GetMaxBlockerRarity());

    /// <summary>Where guards fight, each of them does what the line says.</summary>
    static string DamageKeyOf(BuildingCardDefinition building) =>
        building.BuildingSubType is BuildingSubTypeBunker or BuildingSubTypeWall && !building.IsVehicleBunker()
            ? "INFODIALOG_GuardDamage"
            : DamageKey;

    /// <summary>
    /// The blast comes as a delegate so that it is worked out only for a minefield. The change is a
    /// plain argument, which the caller computes for any building.
    /// </summary>
    static IEnumerable<VariableDecorator> MineBlast(
        BuildingCardDefinition building, Func<object> blast, object? change = null) =>
        building.BaseID == Minefield
            ? [Row(11, "INFODIALOG_MineBlast", DamageIcon(building.GetDamageElement()), blast(), change)]
            : [];

    static string DamageIcon(DamageElement element)
    {
        GetDamageSpriteAndColour(element, out var sprite, out _);
        return sprite;
    }
}
