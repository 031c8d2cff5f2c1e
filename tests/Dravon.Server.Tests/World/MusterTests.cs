namespace Dravon.Server.Tests;

public sealed class MusterTests
{
    /// <summary>Raiders of higher levels expect loaded guns, studies and a cartel's guards.</summary>
    const int LastPlainLevel = 6;

    /// <summary>Straight to the Town Hut, which stands on its end.</summary>
    static readonly List<GridLocation> Way =
        Hex.Line(new GridLocation(16, 6).ToHex(), new GridLocation(10, 6).ToHex())
            .ConvertAll(hex => hex.ToGridLocation());

    /// <summary>All that can be studied is loaded somewhere, at its first level.</summary>
    static readonly MetaCard[] Defences =
    [
        Building("buildingHQ_5", Way[^1], "attributeTurRed_1", "attributeHQMechCrab_1", "attributeHQMechHeron_1"),
        Building("buildingBunkerVcle_1", Way[2], "attributeVehBuggy_1"),
        Building("buildingBunkerVcle_1", Way[2], "attributeVehTank_1"),
        Building("buildingBunkerVcle_1", Way[2], "attributeVehGyro_1"),
        .. Data.Definitions.CardDefinitions<BuildingCardDefinition>()
            .Where(card => card.Level == 1 && card.FriendlyID.HasPrefix("buildingGun"))
            .Select(gun => Building(gun.FriendlyID, Way[1])),
        Building("buildingGuardWave_1", Way[1]),
    ];

    static readonly string[] Studies =
        ["attributeTur", "attributeVeh", "attributeHQMech", "attributeBsWalls", "attributeBsPowder"];

    static GameData Data => TestServer.Data;

    [Fact]
    public void Captains_go_raiding_as_strong_as_their_islands_are()
    {
        Assert.Equal(Data.Opponents.Length, Data.Tunables.PvpRaiderStrength.Length);
        foreach (var (model, raider) in Data.Opponents.Zip(Data.Tunables.PvpRaiderStrength))
        {
            var expected = RaiderShare(model.Strength);
            foreach (var island in model.Islands)
            {
                var cards = WithoutHeadquartersArms(island);
                foreach (var (number, card) in cards.Index())
                    card.IID = $"b{number}";
                var muster = MusterOf(cards, []);
                var share = raider / model.Land.Average(pier => muster.Along(island.WayFrom(pier)));
                Assert.InRange(share, expected * 0.93, expected * 1.07);
            }
        }

        // Of their own island's mean way; what defends the Town Hut stays at home. The last levels are not built so soon,
        // but no other follows the very last, and its island is built to the end.
        static double RaiderShare(int level) =>
            Math.Clamp(0.5 + (0.05 * (level - LastPlainLevel)), 0.5, 0.75)
            * Math.Pow(0.925, Math.Max((level < Data.Opponents.Length ? level : level - 2) - 12, 0));
    }

    [Fact]
    public void The_more_is_built_the_more_raids_are_held()
    {
        foreach (var (level, model) in Data.Opponents.Index().Take(LastPlainLevel).Skip(Data.Tunables.PvpRaidsFromHQ - 1))
        {
            var island = model.Islands[0];
            var cards = WithoutHeadquartersArms(island);
            var kinds = cards.ToLookup(card => Kind(card).BuildingType == BuildingCardDefinition.BuildingTypeDefence);
            var (defences, others) = (kinds[true], kinds[false]);
            var headquarters = others.Single(card => Kind(card).IsHeadquarters);
            double Held(IEnumerable<MetaCard> cards, params string[] troops)
            {
                var muster = MusterOf([.. cards], troops);
                return Math.Round(model.Land.Average(pier =>
                    Muster.HoldPercent(muster.Along(island.WayFrom(pier)), level + 1, Data.Tunables)));
            }

            Assert.InRange(Held([headquarters]), 5, 12);
            Assert.InRange(Held(others), 7, 21);
            var halves = defences.Index().ToLookup(card => card.Index % 2, card => card.Item);
            Assert.InRange(halves.Average(half => Held(others.Concat(half))), 51, 58);
            Assert.InRange(Held(cards), 74, 77);
            MetaCard[] skills = [new() { FID = "attributeBsWalls_3" }, new() { FID = "attributeBsPowder_3" }];
            Assert.InRange(Held(cards.Concat(skills)), 80, 85);

            // Cartel mates send guards of half their own level, and a gun more fits on every second Town Hut.
            var rank = (level + 2) / 2;
            Assert.InRange(
                Held(cards, [.. Enumerable.Repeat($"attributeTroopRunner_{rank}", Kind(headquarters).TroopSlots)]), 80, 85);
            headquarters.AF = [.. Enumerable.Repeat($"attributeTurRed_{Math.Min(rank, 5)}", Math.Min(level / 2, 4))];
            headquarters.AA = Array.ConvertAll(headquarters.AF, _ => BuildingAmmo.Full);
            Assert.InRange(Held(cards), 80, 85);
        }

        static BuildingCardDefinition Kind(MetaCard card) =>
            Data.Definitions.CardDefinition<BuildingCardDefinition>(card.FID)!;
    }

    [Fact]
    public void Each_level_of_all_that_defends_makes_its_way_stronger()
    {
        foreach (var site in Data.Definitions.CardDefinitions<BuildingCardDefinition>())
        {
            if (site is { Level: 0, BaseID: not null, BuildingType: not BuildingCardDefinition.BuildingTypeDecoration }
                && site.Attackable() != Attackable.None)
                Rises(site, level => Strength([.. Defences, Blocking(Building(level, Way[3]))]));
        }

        foreach (var study in Data.Definitions.CardDefinitions<AttributeCardDefinition>())
        {
            if (study.Level == 1 && study.FriendlyID.HasPrefix("attributeTroop"))
                Rises(study, level => Strength(Defences, level));
            else if (study.Level == 1 && Array.Exists(Studies, study.FriendlyID.HasPrefix))
                Rises(study, level => Strength([.. Defences, new() { FID = level }]));
        }

        static void Rises(CardDefinition first, Func<string, double> strengthAt)
        {
            var before = 0.0;
            foreach (var level in Data.Definitions.Chain(first))
            {
                var strength = strengthAt(level.FriendlyID);
                Assert.True(strength > before, level.FriendlyID);
                before = strength;
            }
        }

        static MetaCard Blocking(MetaCard card)
        {
            card.AssignedIIDs = ["member"];
            return card;
        }
    }

    [Theory]
    [InlineData("buildingBoostGuard_2")]
    [InlineData("buildingBoostShort_2")]
    [InlineData("buildingTroop_2")]
    public void A_booster_helps_from_beside_the_way_and_more_while_overloaded(string id)
    {
        var booster = Building(id, Way[1].GetNeighbour(1));
        var (without, with) = (Strength(Defences), Strength([.. Defences, booster]));
        booster.TimeStamps = [new ServerTime(DateTime.UnixEpoch.AddHours(1))];

        Assert.DoesNotContain(booster.Location, Way);
        Assert.True(without < with && with < Strength([.. Defences, booster]));
    }

    [Fact]
    public void What_the_way_passes_counts_most_and_guns_need_ammunition()
    {
        var alone = Strength(Defences);
        var far = new GridLocation(4, 0);
        foreach (var id in (string[])["buildingGunAnchor_3", "buildingGuardKiln_3", "buildingWall_3"])
        {
            var helping = Strength([.. Defences, Building(id, far)]) - alone;
            Assert.True(helping > 0);
            Assert.True(Strength([.. Defences, Building(id, Way[3])]) - alone >= 2 * helping);
        }

        var gun = Building("buildingGunAnchor_3", Way[3], "attributeTurGreen_1");
        var loaded = Strength([.. Defences, gun]);
        gun.AA = [0];
        Assert.InRange(Strength([.. Defences, gun]), alone, loaded);
    }

    [Fact]
    public void Raiders_take_the_way_that_the_game_has_laid()
    {
        var paths = new PierPaths(Island([]));
        paths.SetGridLocations(0, 0, Way);
        var laid = new MetaCard { FID = PierPaths.CardID };
        paths.EncodeToCard(laid);

        Assert.Equal(Way, MusterOf([.. Defences, laid], []).WayFrom(0));
        Assert.NotEqual(Way, MusterOf(Defences, []).WayFrom(0));
    }

    [Fact]
    public void A_resource_base_holds_better_or_worse_as_it_is_arranged()
    {
        var player = Island([]);
        foreach (var mission in Data.Missions.Missions.Where(mission => mission.Hash.HasPrefix("rb")))
        {
            var stage = mission.Stages[0];
            var land = Data.Definitions.CardDefinition<IslandCardDefinition>(stage.IslandCardFID)!;
            var cards = stage.BuildIsland();
            var gun = cards.Find(card => card.FID.HasPrefix("buildingGun"))!;
            var found = Muster.BaseHoldPercent(cards, stage, player);

            List<double> elsewhere = [];
            foreach (var cell in land.Heights.Keys)
            {
                (gun.X, gun.Y) = ([cell.Column], [cell.Row]);
                if (new HomeLand(land, [.. Enumerable.Range(0, Hex.Directions)]).Fits(gun, cards))
                    elsewhere.Add(Muster.BaseHoldPercent(cards, stage, player));
            }

            Assert.InRange(found, elsewhere.Min() + 15, elsewhere.Max() - 2);
        }
    }

    static MetaCard[] WithoutHeadquartersArms(OpponentIsland island)
    {
        var cards = island.BuildingCards();
        Array.Find(cards, card => card.FID.HasPrefix("buildingHQ"))!.AF = [];
        return cards;
    }

    static MetaCard Building(string id, GridLocation place, params string[] loaded) => new()
    {
        FID = id,
        IID = $"{id}{place}{string.Join(',', loaded)}",
        X = [place.Column],
        Y = [place.Row],
        A = [0],
        G = [0],
        AF = loaded.Length == 0 ? null : loaded,
        AA = loaded.Length == 0 ? null : Array.ConvertAll(loaded, _ => 100),
    };

    static double Strength(IReadOnlyList<MetaCard> cards, params string[] troops) => MusterOf(cards, troops).Along(Way);

    static Muster MusterOf(IReadOnlyList<MetaCard> cards, string[] troops)
    {
        var (kinds, count) = MetaTroops.Count(troops);
        return new(Island(cards), new MetaTroops { Troops = kinds, TroopCount = count });
    }

    static StoredPlayer Island(IReadOnlyList<MetaCard> cards) =>
        new(Data.Definitions, Data.Buffs, Data.Tunables, cards, DateTime.UnixEpoch);
}
