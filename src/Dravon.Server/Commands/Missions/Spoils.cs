namespace Dravon.Server;

/// <summary>Pays out what a raid has won, and keeps the sums for the result screen.</summary>
sealed class Spoils(PlayerProfile profile, PlayerProfile.Source source)
{
    const int WeakestGuardHealth = 30;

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

    /// <summary>What the prizes that are members or packs came to.</summary>
    readonly List<string> drawn = [];

    /// <summary>By place in that list.</summary>
    readonly List<string> doubles = [];

    readonly float boost = LootBoost.Take(profile, source);

    /// <summary>By commodity.</summary>
    public IReadOnlyDictionary<string, int> Paid => paid;

    /// <summary>For the end of a raid that never began, whose results must not show the last one's loot.</summary>
    public static void Refuse(Reply reply)
    {
        reply.Refuse("no raid running");
        reply.Send(MetaMessageResponseID.ResponseRawRewards, new MetaRawRewards { Raw = [] });
    }

    /// <summary>A stage's loot: of the way by how much of it fell, of the headquarters all.</summary>
    public void Stage(MetaEndMissionData end, MetaStageData stage)
    {
        var (cards, garrison, percentDestroyed) = (profile.Data.Definitions, new Garrison(profile.Context), 0);
        var hits = (end.X ?? []).Zip(end.Y ?? [], end.P ?? []).ToList();
        foreach (var placed in stage.Placements)
        {
            if (cards.CardDefinition<BuildingCardDefinition>(placed.CardFID) is not { } building)
                continue;

            var (_, _, percent) = hits.Find(hit => new GridLocation(hit.Second, hit.First) == placed.Location);
            garrison.Add(new() { FID = placed.CardFID }, stage.Attributes
                .Where(attribute => building.Footprint(placed.Location, placed.Xya[2]).Contains(attribute.Location))
                .Select(attribute => attribute.CardFID));
            percentDestroyed += building.IsHeadquarters ? 0 : Math.Clamp(percent, 0, 100);
        }

        var sharers = stage.NumPathBuildings(end.I);
        var share = sharers == 0 ? 1 : MathF.Min(percentDestroyed / (100f * sharers), 1);
        Loot(
        [
            .. (stage.PathRewards(end.I) ?? []).Select(goods => new CommodityAmount(goods.Commodity, (int)(goods.Amount * share))),
            .. stage.HQRewards(end.I) ?? [],
        ]);
        Tallies(end, garrison);
    }

    /// <summary>With the player's boost, as far as the stores have room.</summary>
    public void Loot(IEnumerable<CommodityAmount> goods)
    {
        foreach (var (commodity, amount) in CommodityLists.MergeCommoditiesMap(goods))
            Note(commodity, profile.StowLoot(commodity, (int)MathF.Round(amount * boost), source));
    }

    /// <param name="island">The mission that shows whom its pack can hold.</param>
    public void Prizes(IEnumerable<string>? rewards, string? island = null)
    {
        foreach (var reward in rewards ?? [])
        {
            var member = profile.Data.Rules.FindPack(reward)?.Draw(profile.Data.Definitions, profile.NewChance(), island);
            List<string> twins = [];
            var granted = profile.Grant([member?.FriendlyID ?? profile.WithExperienceBoost(reward)], twins, source);
            if (!Commodities.IsCommodity(reward))
            {
                drawn.AddRange(granted);
                doubles.AddRange(twins);
            }

            foreach (var (commodity, amount) in CommodityAmount.Parse(granted))
                Note(commodity, amount);
        }
    }

    /// <summary>The medals and kills that the client counted, up to what the island could have yielded.</summary>
    public void Tallies(MetaEndMissionData end, Garrison garrison)
    {
        foreach (var (index, (colour, killCounter)) in Colours.Index())
        {
            var (medal, health) = (Commodities.Medal(colour), garrison.HealthOf(colour));
            Note(medal, profile.Stow(medal, Take(end.M, index, profile.Data.Tunables.MostMedals(health)), source));
            profile.Give(killCounter, Take(end.Kt, index, health / WeakestGuardHealth), source);
        }
    }

    /// <summary>Every end of a raid needs the line of sums, also when nothing was won.</summary>
    public void Report(Reply reply)
    {
        reply.Send(MetaMessageResponseID.ResponseRawRewards, new MetaRawRewards { Raw = paid });
        if (drawn.Count > 0)
            reply.Reveal(drawn, doubles);
    }

    static int Take(long[]? claimed, int index, long most) =>
        (int)Math.Clamp(claimed?.ElementAtOrDefault(index) ?? 0, 0, most);

    void Note(string commodity, int amount)
    {
        if (amount > 0)
            paid[commodity] = paid.GetValueOrDefault(commodity) + amount;
    }
}
