namespace Dravon.Server;

/// <summary>A captain's home island: one of the model bases, made their own. It changes only when they grow.</summary>
static class RivalIsland
{
    const int PlainLookPercent = 60, LaggingPercent = 25;

    const int TopSkillRank = 10;

    /// <summary>The captain and their island, as a visitor sees them.</summary>
    public static MetaProfilePeek Peek(Captain captain, PlayerProfile player)
    {
        var peek = new MetaProfilePeek { Name = new MetaUTF8String(captain.Name), Rank = MetaCartelRank.Unknown };
        peek.Show(player.MembershipOf(captain));
        (peek.Troops, peek.TroopCount) = MetaTroops.Count(captain.Island.Troops);
        peek.PackCards(Cards(captain, player));
        return peek;
    }

    public static void Show(this MetaProfilePeek peek, Membership? membership)
    {
        if (membership is var (id, name, icon, rank))
            (peek.CartelUID, peek.CartelName, peek.Icon, peek.Rank) = (id, new MetaUTF8String(name), icon, rank);
    }

    public static List<MetaCard> Cards(Captain captain, PlayerProfile player)
    {
        var (data, land, model) = (player.Data, captain.Base.Land, captain.Island);
        var chance = captain.ChanceFor("island", captain.Strength);
        var island = new MetaCard(data.Starter.Cards.First(card => card.TypeIn(data.Definitions) == CardTypes.Island));
        var centre = player.Context.Definition<IslandCardDefinition>(island)!.Center;

        // Land opens in one order and piers are counted along it, so only a whole island can be turned.
        var turn = land.Length == Hex.Directions ? chance.RandomInt(Hex.Directions) : 0;
        var buildings = model.BuildingCards();
        Vary(buildings, chance, player.Context);
        foreach (var building in buildings)
        {
            var place = Turned(building.Location);
            (building.X, building.Y, building.A) = ([place.Column], [place.Row], [(building.GridA + turn) % Hex.Directions]);
        }

        var paths = new PierPaths(player.Context);
        foreach (var pier in land)
            paths.SetGridLocations(0, (pier + turn) % Hex.Directions, model.WayFrom(pier).ConvertAll(Turned));
        var pathCard = new MetaCard { FID = PierPaths.CardID };
        paths.EncodeToCard(pathCard);

        Dress(island, chance, data.Tunables);
        var skill = SkillRank(captain.Level);
        var hutGuns = buildings.SelectMany(card => card.AF ?? []).Count(id => id.HasPrefix("attributeTur"));
        List<MetaCard> cards =
        [
            island,
            new() { FID = $"heroHero_1_{captain.Level}" },
            new() { FID = Commodities.Trophy, Value = captain.Trophies },
            new() { FID = Commodities.VIP, Value = captain.VIPPoints },
            new() { FID = MiscCards.League, Value = captain.League },
            new() { FID = $"attributeHQTurrets_{Math.Max(hutGuns - 1, 0)}" },
            new() { FID = $"{AttributeCardDefinition.Walls}_{skill}" },
            new() { FID = $"{AttributeCardDefinition.Powder}_{skill}" },
            pathCard,
            .. land.Except([HomeLand.FirstSegment]).Select(n => new MetaCard { FID = HomeLand.DeedOf(n) }),
            .. buildings,
        ];
        foreach (var (index, card) in cards.Index())
        {
            card.IID = $"r{index}";
            card.ValidateAttributesCard([], data.Definitions);
        }

        return cards;

        GridLocation Turned(GridLocation cell) =>
            (centre.ToHex() + (cell.ToHex() - centre.ToHex()).Turned(turn)).ToGridLocation();
    }

    /// <summary>
    /// The rank of a captain's skills for health and attack. Both together cost most of the points that levels bring.
    /// </summary>
    public static int SkillRank(int level) => Math.Min(level / 4, TopSkillRank);

    /// <summary>Buildings of one kind and shape change places, and some are a level behind.</summary>
    static void Vary(MetaCard[] buildings, Rand.RandClass chance, RuleContext rules)
    {
        var kinds = buildings.GroupBy(card => rules.Building(card)! is var building
            ? (building.BuildingSubType, string.Join(',', building.Layout ?? []))
            : default);
        foreach (var alike in kinds.Select(kind => kind.ToArray()))
        {
            for (var i = alike.Length - 1; i > 0; i--)
            {
                var (a, b) = (alike[i], alike[chance.RandomInt(i + 1)]);
                (a.X, a.Y, a.A, b.X, b.Y, b.A) = (b.X, b.Y, b.A, a.X, a.Y, a.A);
            }
        }

        foreach (var card in buildings)
        {
            if (rules.Building(card) is { IsHeadquarters: false, Level: > 1 and var level }
                && chance.RandomInt(100) < LaggingPercent)
                card.FID = $"{FriendlyIDs.Base(card.FID)}_{level - 1}";
        }
    }

    static void Dress(MetaCard island, Rand.RandClass chance, MetaConsts tunables)
    {
        island.GSA = ForEachLayout(tunables.ValidThemesPVP);
        island.GSA2 = ForEachLayout(tunables.WeatherAttributeMap.ConvertAll(Pairs.Value));

        string[] ForEachLayout(List<string> looks)
        {
            var look = looks[chance.RandomInt(100) < PlainLookPercent ? 0 : chance.RandomInt(looks.Count)];
            return [look, look, look, look];
        }
    }
}
