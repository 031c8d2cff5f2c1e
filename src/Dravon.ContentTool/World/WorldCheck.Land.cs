namespace Dravon.ContentTool;

public sealed partial class WorldCheck
{
    const string Home = "islandHome";

    /// <summary>The rest of the open land is needed for ways.</summary>
    const float MostLandBuiltOn = 0.86f;

    /// <summary>Where the client puts the reward temple and the carrier.</summary>
    static readonly GridLocation[] FixedSites =
        [new(9, -4), new(9, -3), new(10, -3), new(18, 1), new(18, 2), new(19, 2)];

    /// <summary>Cards whose mere presence says that something has happened.</summary>
    static readonly string[] NotAtTheStart =
    [
        StoreRule.Receipts, Commodities.GemClip, Commodities.XPClip, Commodities.CooldownClip, Commodities.LootClip,
        Commodities.SpeedUpClip, Commodities.SearchClip, MiscCards.TempleGift, DailyGiftRule.Calendar, MiscCards.StarChest,
        AttributeCardDefinition.Carrier,
    ];

    IEnumerable<BuildingCardDefinition> BuildingKinds =>
        cards.CardDefinitions<BuildingCardDefinition>().Where(building => building.BaseID == null);

    void CheckLand()
    {
        var pieces = Read("GroundKitPieceDefs.JSON", Json.Read<GroundKitPieceDef[]>);
        HashSet<string> grounds = [.. pieces.Select(ground => ground.ShortID)];
        foreach (var island in cards.CardDefinitions<IslandCardDefinition>())
        {
            Expect(
                island.Heights.Count == island.Map?.Length,
                island,
                "a cell of its map is unreadable or stands twice");
            Expect(island.PierLocations().TrueForAll(island.Heights.ContainsKey), island, "a pier is not on its land");
            var codes = (island.Map ?? []).Select(cell => cell.Split(':')[^1]).Distinct();
            ExpectKnown(codes.SelectMany(code => (string[])[code, $"{code}V"]), grounds.Contains, island, "ground");
        }

        foreach (var mission in missions.Missions)
        {
            foreach (var (index, stage) in mission.Stages.Index())
                CheckRaidIsland(stage, $"{mission.Hash} stage {index + 1}");
        }

        ExpectCards([Home], CardCatalog.FileName);
        if (cards.CardDefinition<IslandCardDefinition>(Home) is not { } home)
            return;

        CheckHome(home);
        CheckStarter(home);
        CheckObstacles(home);
        foreach (var opponent in Read(Opponent.FileName, Json.Read<Opponent[]>))
        {
            foreach (var (index, island) in opponent.Islands.Index())
                CheckOpponent(opponent, island, $"opponent of strength {opponent.Strength}, island {index + 1}", home);
        }
    }

    static MetaCard Placed(string id, int column, int row, int angle) =>
        new() { FID = id, X = [column], Y = [row], A = [angle] };

    static bool HasWay(GridLocation from, GridLocation to, Func<GridLocation, bool> isOpen)
    {
        HashSet<GridLocation> seen = [from];
        var edge = new Stack<GridLocation>(seen);
        while (edge.TryPop(out var cell))
        {
            var around = Enumerable.Range(0, Hex.Directions).Select(cell.GetNeighbour);
            foreach (var next in around.Where(isOpen).Where(seen.Add))
                edge.Push(next);
        }

        return seen.Contains(to);
    }

    StoredPlayer Player(params MetaCard[] owned) => new(cards, buffs, tunables, owned, DateTime.UnixEpoch);

    /// <summary>One segment from the start, and one more for each deed that the headquarters has given.</summary>
    int[] SegmentsAt(int hqLevel) =>
    [
        .. HomeLand.OpeningOrder.Take(1 + cards.CardDefinitions<BuildingCardDefinition>()
            .Where(level => level.IsHeadquarters && level.Level < hqLevel)
            .Sum(level => CommodityLists.MergeCommoditiesMap(level.LevelUpReward)
                .GetValueOrDefault(Commodities.LandDeed))),
    ];

    void CheckHome(IslandCardDefinition home)
    {
        Expect(!FixedSites.Any(home.Heights.ContainsKey), home, "it covers the place of the carrier or the temple");
        Expect(home.PierLocations().Count == Hex.Directions, home, "it needs six piers");
        foreach (var (segment, pier) in home.PierLocations().Index())
        {
            var straightOut = home.Center.ToHex() + Hex.Scale(Hex.Direction(segment), home.Center.DistanceTo(pier));
            Expect(
                pier.ToHex() == straightOut && !home.Heights.ContainsKey(pier.GetNeighbour(segment)),
                home,
                $"pier {segment} is not on the rim, straight out");
            Expect(
                HasWay(pier, home.Center, new HomeLand(home, [segment]).IsOpen),
                home,
                $"no way leads from pier {segment} to the centre");
        }

        // Above that, only raid islands have headquarters.
        var topLevel = cards.CardDefinitions<BuildingCardDefinition>()
            .Where(level => level is { IsHeadquarters: true, LevelUpID: not null })
            .Max(level => level.Level + 1);
        Expect(
            SegmentsAt(topLevel).Length == Hex.Directions,
            home,
            "the headquarters gives too few deeds for all its land");
        for (var level = 1; level <= topLevel; level++)
        {
            var open = home.Heights.Keys.Count(new HomeLand(home, SegmentsAt(level)).IsOpen);
            var needed = BuildingKinds.Where(kind => kind.BuildingType != BuildingCardDefinition.BuildingTypeDecoration)
                .Sum(kind => kind.NumTiles() * LimitOf(kind, level));
            Expect(
                needed <= open * MostLandBuiltOn,
                home,
                $"level {level} allows buildings on {needed} of {open} cells");
            ExpectRoomForSavings(level);
        }
    }

    /// <summary>Nobody can save up for a price that is higher than what their stores hold.</summary>
    void ExpectRoomForSavings(int hqLevel)
    {
        Dictionary<string, long> room = [];
        List<BuildingCardDefinition> steps = [];
        foreach (var kind in BuildingKinds.Where(kind => LimitOf(kind, hqLevel) > 0))
        {
            List<BuildingCardDefinition> open = [.. cards.Chain(cards.CardDefinition<BuildingCardDefinition>($"{kind}_0"))
                .TakeWhile(step => kind.IsHeadquarters
                    ? step.Level <= hqLevel
                    : step.GetRequirementValue(BuildingCardDefinition.Headquarters) <= hqLevel)];
            steps.AddRange(open);
            var top = kind.IsHeadquarters ? open[^1] : open[^1].NextLevelDefinition() ?? open[^1];
            foreach (var (goods, capacity) in top.Storage)
                room[goods] = room.GetValueOrDefault(goods) + (long)capacity * LimitOf(kind, hqLevel);
        }

        foreach (var step in steps)
        {
            foreach (var (goods, price) in step.LevelUpCost)
                Expect(price <= room.GetValueOrDefault(goods, price), step, $"no store of level {hqLevel} holds {price} {goods}");
        }
    }

    /// <summary>
    /// A building that the level does not allow at all has no limit of its own yet, only a requirement.
    /// </summary>
    int LimitOf(BuildingCardDefinition kind, int hqLevel) =>
        cards.CardDefinition<BuildingCardDefinition>($"{kind}_0")?.GetRequirementValue(
            BuildingCardDefinition.Headquarters) > hqLevel
            ? 0
            : kind.BuildingLimit(hqLevel, Player());

    void CheckRaidIsland(MetaStageData stage, string where)
    {
        ExpectCards(
            [stage.IslandCardFID, .. stage.Placements.Concat(stage.Attributes).Select(placed => placed.CardFID)],
            where);
        if (stage.Placements.Length == 0
            || cards.CardDefinition<IslandCardDefinition>(stage.IslandCardFID) is not { } island)
            return;

        var standing = Array.ConvertAll(
            stage.Placements,
            placed => Placed(placed.CardFID, placed.Xya[0], placed.Xya[1], placed.Xya[2]));
        ExpectRoom(standing, island, new HomeLand(island, HomeLand.OpeningOrder), where);
        var buildings = standing.ToLookup(card => Player().Building(card)?.IsHeadquarters);
        Expect(buildings[true].Count() == 1, where, "it needs exactly one headquarters");

        foreach (var (index, pier) in island.PierLocations().Index())
        {
            var way = island.WayFrom(index);
            Expect(
                way.Count > 1 && way[0] == pier && way[^1] == buildings[true].FirstOrDefault()?.Location,
                where,
                $"way {index} must lead from its pier to the headquarters");
            Expect(
                way.TrueForAll(island.Heights.ContainsKey) && way.Distinct().Count() == way.Count,
                where,
                $"way {index} leaves the land or crosses itself");
            var passed = buildings[false].Count(card => HomeLand.CellsOf(card, cards).Exists(way.Contains));
            Expect(
                passed > 0 && passed == stage.NumPathBuildings(index),
                where,
                $"way {index} passes {passed} buildings, and numPathBuildings shares its loot among {stage.NumPathBuildings(index)}");
            var outward = way.LastOrDefault().GetSegmentForLocation(pier);
            var water = pier.GetNeighbour(outward);
            Expect(!island.Heights.ContainsKey(water), where, $"pier {index} has no water behind it");
            Expect(
                !island.Heights.ContainsKey(water.GetNeighbour((outward + Hex.Directions - 1) % Hex.Directions)),
                where,
                $"land hides the boat that comes to pier {index}");
            Expect(
                stage.PathRewards(index) != null && (stage.HQRewards(index) != null || stage.ThereAreBosses),
                where,
                $"pier {index} has no rewards");
            ExpectAmounts([.. stage.PathRewards(index) ?? [], .. stage.HQRewards(index) ?? []], where);
        }
    }

    void ExpectRoom(MetaCard[] standing, IslandCardDefinition island, HomeLand land, string where)
    {
        foreach (var card in standing)
        {
            var covered = HomeLand.CellsOf(card, cards);
            Expect(
                land.Fits(card, standing) && !covered.Exists(island.PierLocations().Contains),
                where,
                $"{card.FID} at {card.GridX},{card.GridY} is off the open land, on a pier or on another; it covers "
                + string.Join(' ', covered.Select(cell => $"{cell.Column},{cell.Row}")));
        }
    }

    void ExpectLimits(RuleContext player, string where)
    {
        foreach (var kind in BuildingKinds)
        {
            var count = player.CountResources($"{kind}_0", includeInProgress: true, includeBaseID: true);
            Expect(count <= LimitOf(kind, player.GetHQLevel()), where, $"it has too many of {kind}");
        }
    }

    void CheckStarter(IslandCardDefinition home)
    {
        const string Where = "StarterProfile.JSON";
        var owned = Read(Where, Json.Read<Starter>).Cards;
        var player = Player(owned);
        ExpectCards(owned.Select(card => card.FID), Where);
        ExpectUnique(owned.Select(card => card.IID.ToString()), Where);
        ExpectRoom(Array.FindAll(owned, card => card.ValidPosition), home, new HomeLand(home, SegmentsAt(1)), Where);
        ExpectLimits(player, Where);

        var seated = owned.SelectMany(card => card.AssignedIIDs ?? []).Where(id => id.Valid);
        Expect(
            seated.All(id => player.Definition<SquadCardDefinition>(player.FindCard(id)) != null),
            Where,
            "a boat holds somebody whom the player lacks");
        Expect(
            player.GetHeroXPLevel() == 1 && player.GetHQLevel() == 1 && player.FindCard(Home) != null,
            Where,
            "it needs captain, island and headquarters");
        Expect(
            player.Cards(CardTypes.Squad).Length >= BarrackCardDefinition.CardsPerBank,
            Where,
            "it needs four squad members");
        Expect(tunables.OnboardingSquadSelection.Length >= 4, "onboardingSquadSelection", "it needs four or more");
        foreach (var id in NotAtTheStart.Concat(tunables.OnboardingSquadSelection))
            Expect(player.FindCard(id) == null, Where, $"a new player must not own {id}");

        var secondBuilder = cards.CardDefinition($"{AttributeCardDefinition.Builders}_0")?.LevelUpCost;
        Expect(player.CanAfford(secondBuilder ?? []), Where, "the tutorial's second builder cannot be paid");
    }

    /// <summary>No building can stand in their place, as long as they come to land that was locked until then.</summary>
    void CheckObstacles(IslandCardDefinition home)
    {
        const string Where = RulesFile;
        foreach (var (segment, standing) in rules.LandObstacles)
        {
            ExpectCards(standing.Select(card => card.FID), Where);
            ExpectRoom(standing, home, new HomeLand(home, [segment]), Where);

            var before = new HomeLand(home, [.. HomeLand.OpeningOrder.TakeWhile(open => open != segment)]);
            var way = Hex.Line(home.PierLocations()[segment].ToHex(), home.Center.ToHex()).ToHashSet();
            foreach (var card in standing)
            {
                Expect(
                    !before.IsOpen(card.Location) && !way.Contains(card.Location.ToHex()),
                    Where,
                    $"{card.FID} at {card.GridX},{card.GridY} is on the way from the pier, or on land that is open before");
            }
        }
    }

    void CheckOpponent(Opponent opponent, OpponentIsland island, string where, IslandCardDefinition home)
    {
        var land = new HomeLand(home, opponent.Land);
        var standing = island.BuildingCards();
        Expect(opponent.Land.SequenceEqual(SegmentsAt(opponent.HqLevel)), where, "its land is not that of its level");
        ExpectCards(standing.SelectMany(card => (string[])[card.FID, .. card.AF ?? []]), where);
        ExpectRoom(standing, home, land, where);
        ExpectLimits(Player(standing), where);

        foreach (var segment in opponent.Land)
        {
            var way = island.WayFrom(segment);
            var isWhole = way.Count > 1 && way[0] == home.PierLocations().ElementAtOrDefault(segment)
                && way[^1] == home.Center
                && way.Zip(way.Skip(1)).All(step => step.First.DistanceTo(step.Second) == 1);
            Expect(
                isWhole && way.All(land.IsOpen),
                where,
                $"way {segment} must run from pier to headquarters over open land");
            Expect(
                Array.Exists(standing, card => card.Location != home.Center && way.Contains(card.Location)),
                where,
                $"way {segment} passes no building");
        }
    }

    /// <summary>The server's own records are out of this tool's reach.</summary>
    sealed record Starter(MetaCard[] Cards);

    sealed record Rules(Dictionary<int, MetaCard[]> LandObstacles, PackOdds[] PackOdds);

    /// <summary>A pack without colour and group draws from all five colours.</summary>
    sealed record PackOdds(string Name, string? Colour, string? Group)
    {
        public string? DrawsFrom => Colour ?? Group;
    }
}
