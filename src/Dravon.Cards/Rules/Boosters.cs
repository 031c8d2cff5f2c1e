namespace Dravon.Cards;

/// <summary>The boosters of an island, and what each building has from them. A booster also strengthens itself.</summary>
public sealed class Boosters
{
    readonly RuleContext island;
    readonly float efficiency;
    readonly List<(MetaCard Card, BuildingCardDefinition Kind, List<GridLocation> Cells)> boosters = [];

    /// <param name="standing">All that stand on the island; what is no booster is passed over.</param>
    /// <param name="efficiency">By the skills of the island's owner.</param>
    public Boosters(IEnumerable<MetaCard> standing, RuleContext island, float efficiency = 1)
    {
        (this.island, this.efficiency) = (island, efficiency);
        foreach (var card in standing)
        {
            if (island.Building(card) is { IsBooster: true } kind)
                boosters.Add((card, kind, kind.Footprint(card.Location, card.GridA)));
        }
    }

    /// <summary>When the first overload runs out, and with it what they give.</summary>
    public DateTime OverloadEnd => boosters
        .Where(booster => IsOverloaded(booster.Card))
        .Select(booster => booster.Card.TimeStamps![0]!.Time)
        .DefaultIfEmpty(DateTime.MaxValue)
        .Min();

    /// <summary>Each buff once from each booster that is near enough, by their nearest cells.</summary>
    /// <param name="condition">What must hold for the buffs of a booster; null if they always count.</param>
    public IEnumerable<EquippedBuff> BuffsOf(MetaCard building, Func<MetaCard, string>? condition = null)
    {
        if (island.Building(building) is not { BuildingType: not BuildingCardDefinition.BuildingTypeDecoration } kind)
            yield break;

        foreach (var (booster, boosting, cells) in boosters)
        {
            if (!cells.Exists(cell => kind.HasCellBetween(building, cell, 0, boosting.Range)))
                continue;

            var overloaded = IsOverloaded(booster);
            foreach (var (id, value) in boosting.GetBoosts(booster).DistinctBy(boost => boost.Buff))
            {
                if (value is { } plain)
                    yield return new EquippedBuff(
                        id, island.BuffDefinitions.Find(id), [efficiency * Boost.Granted(id, plain, overloaded)],
                        condition?.Invoke(booster), EquippedBuff.SourceType.BoosterBuilding, overloaded);
            }
        }
    }

    bool IsOverloaded(MetaCard booster) => booster.TimeStampIsValidAndInTheFuture(0, island);
}
