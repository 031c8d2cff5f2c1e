namespace Dravon.Game.Tests;

public sealed class OwnedCardsTests : IDisposable
{
    readonly ConnectedGame game = new();

    ProfileManager Profile => game.Profile;

    public void Dispose() => game.Dispose();

    [Fact]
    public void What_the_client_shows_is_what_the_server_takes_and_both_finish_without_a_word()
    {
        game.Edit(stored => stored.Grant(["attributeBsThrift_3", "attributeBsHammer_7", "commodityGold:2000"]));
        var hq = Profile.FindCard("buildingHQ_1")!;
        var (price, time) = (
            hq.GetUpgradeCost(immediate: false)[0].Amount,
            BuildingCardDefinition.Definition(hq)!.GetBuffedLevelUpTime());
        Assert.Equal((2350, ResourceErrorType.None), (price, hq.CanUpgrade(immediate: false)));

        game.Succeed(done => Profile.RequestLevelUp(hq.IID, 1, false, done));
        game.Restart(away: time - TimeSpan.FromSeconds(10));
        Assert.Equal((3000 - price, 0, 1), (Profile.Gold, Profile.BuildersAvailable(), Profile.GetHQLevel()));

        game.Pass(TimeSpan.FromSeconds(10));
        Assert.Equal((2, true), (Profile.GetHQLevel(), Profile.EvaluateExpressionBool("hqLevel==2")));
        game.Succeed(done => Profile.RequestCollectRewards([hq.IID], done));
        Assert.Equal((30, null), (Profile.XP, Profile.FindCard(hq.IID)!.Rewards));
    }

    [Fact]
    public void Look_ups_keep_their_answers_until_a_card_changes_and_allocate_nothing()
    {
        var buildings = Profile.BuildingCards;
        var hq = buildings[0];
        string[] criteria = ["commodityGold:1000", "buildingGoldVaultCount:1", "`buildingGoldVault_1"];
        List<string>? failed = null;
        Assert.False(Profile.EvaluateExpressionBool(criteria, ref failed));
        Assert.Equal(criteria[1..], failed);

        var allocated = 0L;
        for (var pass = 0; pass < 2; pass++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            _ = (Profile.FindCard(hq.IID), Profile.Gems, Profile.HasCard("nothing"), Profile.BuildersInUse(), hq.Type);
            _ = (Profile.GetHQLevel(), Profile.EvaluateExpressionBool("hqLevel==1"), hq.GetFinishCost());
            allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        Assert.Equal(0, allocated);
        Assert.Same(buildings, Profile.BuildingCards);

        game.Edit(stored => stored.Add("buildingGoldVault_1"));
        Assert.Equal("buildingGoldVault_1", Profile.BuildingCards[^1].FID);
        Assert.True(Profile.EvaluateExpressionBool(criteria));

        Profile.ClearCards();
        Assert.Empty(Profile.BuildingCards);
    }

    [Fact]
    public void Spending_shows_before_the_server_has_confirmed_it()
    {
        Profile.PushLaggedCommodity([new(Commodities.Gem, 30), new(Commodities.Gold, 1200)]);
        Assert.Equal(
            (-200, 120, 1000, 1),
            (Profile.LaggedCommodity(Commodities.Gold), Profile.LaggedCommodity(Commodities.Gem), Profile.Gold,
                ProfileManager.LaggedCommoditiesVersion));

        Profile.PopLaggedCommodity();
        Assert.Equal(1000, Profile.LaggedCommodity(Commodities.Gold));
        Assert.Throws<ArgumentOutOfRangeException>(Profile.PopLaggedCommodity);
    }

    [Fact]
    public void What_is_missing_is_told_in_words()
    {
        var catalog = CardDefinitionManager.Instance;
        game.Edit(stored => stored.Add("buildingBootCamp_1"));

        Assert.Equal(
            "Needs Town Hut level 3.",
            Plain(catalog.CardDefinition<BuildingCardDefinition>("buildingGoldMine_2")!.GetMissingDependenciesAsText()));
        Assert.Equal("Needs Boot Camp level 3.", Alert("attributeTroopPorter_0"));
        Assert.Equal("Raise your Boot Camp to level 2 to go further.", Alert("attributeTroopRunner_2"));
        Assert.Equal(["commodityGem:50"], Profile.CheckCriteria(["commodityGem:200", "commodityGold:5"]));

        string Alert(string id) =>
            Plain(catalog.CardDefinition<AttributeCardDefinition>(id)!.UpgradeAlertText("buildingBootCamp_", held: false));

        static string Plain(string text) => text.Replace('\u00a0', ' ');
    }
}
