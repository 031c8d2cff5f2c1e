namespace Dravon.Server.Tests;

public sealed class PopulationTests : IDisposable
{
    readonly TestPlayer player = new();

    Population World => player.Read(profile => profile.World);

    public void Dispose() => player.Dispose();

    [Fact]
    public void Captains_keep_their_names_and_cartels_and_all_strengths_stay_manned_as_years_pass()
    {
        var first = World;
        player.Clock.Advance(TimeSpan.FromDays(1000));
        var later = World;

        Assert.Equal(first.Captains.Count, first.Captains.DistinctBy(captain => captain.Name).Count());
        Assert.Equal(first.Cartels.Count, first.Cartels.DistinctBy(cartel => cartel.Name).Count());
        Assert.Equal(first.Captains.Select(Who), later.Captains.Select(Who));
        Assert.True(later.Captains.Sum(captain => captain.Trophies) > first.Captains.Sum(captain => captain.Trophies));
        Assert.All([first, later], world =>
        {
            Assert.Equal(120, world.Cartels.Count);
            Assert.Equal(
                TestServer.Data.Opponents.Length,
                world.Captains.CountBy(captain => captain.Strength).Count(kind => kind.Value > 20));
            Assert.All(world.Captains, captain => Assert.Same(captain, world.Find(captain.ID)));
        });

        static (string, string?, MetaCartelRank) Who(Captain captain) => (captain.Name, captain.Cartel?.Name, captain.Rank);
    }

    [Fact]
    public void Every_island_has_room_for_its_buildings_and_ways_from_its_piers_and_few_are_alike()
    {
        HashSet<string> plans = [];
        var visited = World.Captains.Where(captain => captain.Number % 40 == 39).ToList();
        foreach (var captain in visited)
        {
            var peek = player.Send("ProfilePeek", ids: [captain.ID]).Answer<MetaProfilePeek>();
            peek.UnpackCards();
            var data = player.Read(profile => profile.Data);
            var owner = new StoredPlayer(data.Definitions, data.Buffs, data.Tunables, peek.Cards!, DateTime.UnixEpoch);
            var (land, buildings) = (HomeLand.Of(owner)!, owner.Cards(CardTypes.Building));
            var island = owner.Definition<IslandCardDefinition>(owner.Cards(CardTypes.Island)[0])!;
            var paths = new PierPaths(owner);
            paths.DecodeFromCard(owner.FindCard(PierPaths.CardID)!);

            Assert.Equal(captain.Name, $"{peek.Name}");
            Assert.All(peek.Cards!, card => Assert.NotNull(data.Definitions.CardDefinition(card.FID)));
            Assert.All(buildings, building => Assert.True(land.Fits(building, buildings)));
            Assert.Equal(island.PierLocations()[HomeLand.FirstSegment], paths.GetGridLocations(0, HomeLand.FirstSegment)![0]);
            plans.Add(string.Join(' ', buildings.Select(building => $"{building.FID}@{building.Location}")));
        }

        Assert.True(plans.Count > visited.Count * 2 / 3);
    }

    [Fact]
    public void Captains_of_the_last_strength_defend_their_huts_in_several_ways_and_each_keeps_to_one()
    {
        var last = TestServer.Data.Opponents[^1];
        var captains = World.Captains.Where(captain => captain.Strength == last.Strength).Take(20).ToList();
        var arms = captains.ConvertAll(ArmsOf);
        Assert.Equal(last.Islands.Length, arms.Distinct().Count());

        player.Clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal(arms, captains.ConvertAll(ArmsOf));

        string ArmsOf(Captain captain)
        {
            var peek = player.Send("ProfilePeek", ids: [captain.ID]).Answer<MetaProfilePeek>();
            peek.UnpackCards();
            return string.Join(' ', peek.Cards!.Single(card => card.FID.HasPrefix("buildingHQ")).AF!);
        }
    }
}
