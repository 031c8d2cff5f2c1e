namespace Dravon.Server;

/// <summary>Pays out what a raid has won, and keeps the sums for the result screen.</summary>
sealed class Spoils(PlayerProfile profile, PlayerProfile.Source source)
{
    /// <summary>Boosters, machines and hired guards put more on an island than its buildings' own health.</summary>
    const int MostHealthPerHitPoint = 6;

    const int WeakestGuardHealth = 10;

    /// <summary>The order of the arrays by colour in the record of a raid's end.</summary>
    static readonly (DamageElement Colour, string KillCounter)[] Colours =
    [
        (DamageElement.RED, "commodityKilTroopRed"),
        (DamageElement.GREEN, "commodityKilTroopGrn"),
        (DamageElement.BLUE, "commodityKilTroopBlu"),
        (DamageElement.YELLOW, "commodityKilTroopYel"),
        (DamageElement.PURPLE, "commodityKilTroopPur"),
    ];

    readonly Dictionary<string, int> paid = [];
    readonly float boost = LootBoost.Take(profile, source);

    /// <summary>For the end of a raid that never began, whose results must not show the last one's loot.</summary>
    public static void Refuse(Reply reply)
    {
        reply.Refuse("no raid running");
        reply.Send(MetaMessageResponseID.ResponseRawRewards, new MetaRawRewards { Raw = [] });
    }

    /// <summary>A stage's loot: of the way by how much of it fell, of the headquarters all.</summary>
    public void Stage(MetaEndMissionData end, MetaStageData stage)
    {
        var (hitPoints, percentDestroyed) = (0, 0);
        var hits = (end.X ?? []).Zip(end.Y ?? [], end.P ?? []).ToList();
        foreach (var placed in stage.Placements)
        {
            if (profile.Data.Definitions.CardDefinition<BuildingCardDefinition>(placed.CardFID) is not { } building)
                continue;

            var (_, _, percent) = hits.Find(hit => new GridLocation(hit.Second, hit.First) == placed.Location);
            hitPoints += building.HitPoints;
            percentDestroyed += building.IsHeadquarters ? 0 : Math.Clamp(percent, 0, 100);
        }

        var sharers = stage.NumPathBuildings(end.I);
        Loot(stage.PathRewards(end.I), sharers == 0 ? 1 : MathF.Min(percentDestroyed / (100f * sharers), 1));
        Loot(stage.HQRewards(end.I));
        Tallies(end, hitPoints);
    }

    /// <summary>A share of the goods, with the player's boost, as far as the stores have room.</summary>
    public void Loot(IEnumerable<string>? goods, float share = 1)
    {
        foreach (var (commodity, amount) in CommodityLists.Merge(goods))
            Note(commodity, profile.Stow(commodity, (int)MathF.Round((int)(amount * share) * boost), source));
    }

    public void Prizes(IEnumerable<string>? rewards)
    {
        foreach (var (commodity, amount) in CommodityAmount.Parse(profile.Grant(rewards, source)))
            Note(commodity, amount);
    }

    /// <summary>The medals and kills that the client counted, up to what the island could have yielded.</summary>
    /// <param name="islandHitPoints">Of all its buildings together.</param>
    public void Tallies(MetaEndMissionData end, int islandHitPoints)
    {
        var health = (long)islandHitPoints * MostHealthPerHitPoint;
        var healthPerMedal = Pairs.Numbers(profile.Data.Tunables.HitPointsToMedals)
            .Select(kind => kind.Number)
            .DefaultIfEmpty()
            .Min();
        var (medalsLeft, killsLeft) = (health / Math.Max(healthPerMedal, 1), health / WeakestGuardHealth);
        foreach (var (index, (colour, killCounter)) in Colours.Index())
        {
            var medal = Commodities.Medal(colour);
            Note(medal, profile.Stow(medal, Take(end.M, index, ref medalsLeft), source));
            profile.Give(killCounter, Take(end.Kt, index, ref killsLeft), source);
        }
    }

    /// <summary>Every end of a raid needs this line, also when nothing was won.</summary>
    public void Report(Reply reply) =>
        reply.Send(MetaMessageResponseID.ResponseRawRewards, new MetaRawRewards { Raw = paid });

    static int Take(long[]? claimed, int index, ref long left)
    {
        var taken = Math.Clamp(claimed?.ElementAtOrDefault(index) ?? 0, 0, left);
        left -= taken;
        return (int)taken;
    }

    void Note(string commodity, int amount)
    {
        if (amount > 0)
            paid[commodity] = paid.GetValueOrDefault(commodity) + amount;
    }
}
