using Dravon.Server;
using static Dravon.Game.Tests.RivalSteps;
using static Dravon.Game.Tests.SeaMapSteps;

namespace Dravon.Game.Tests;

/// <summary>Barges, chests and mines in the water of the home island.</summary>
public sealed class HarbourTests
{
    static void Poor(PlayerProfile player)
    {
        PreparedPlayers.Captain(player);
        player.Holds(Commodities.Gold, 0).Holds(Commodities.Oil, 0);
    }

    static bool Says(string key) =>
        SceneObject.All<UITextBlock>(inactive: false).Any(label => label.Text == TextManager.Msg(key));

    [Theory]
    [InlineData("miscBarge_3_12", true, 3, 12)]
    [InlineData("miscRBaseDrop", true, -1, -1)]
    [InlineData("miscBarge_3", false, 0, 0)]
    [InlineData("miscBarge_x_1", false, 0, 0)]
    [InlineData("miscBarge_1_1_1", false, 0, 0)]
    public void A_barge_is_read_from_its_id(string id, bool readable, int rating, int level)
    {
        Assert.Equal(readable, UIRewardBarge.GetBargeInfoFromCard(new MetaCard { FID = id }, out var a, out var b));
        Assert.True(!readable || (a, b) == (rating, level));
    }

    [Theory]
    [InlineData("miscPierReward_23", 3)]
    [InlineData("miscPierReward_2", 0)]
    [InlineData("miscPierReward_27", null)]
    [InlineData("miscPierReward_9", null)]
    [InlineData("miscPierReward_", null)]
    public void So_is_the_place_of_a_chest(string id, int? place) => Assert.Equal(
        place is { } known ? (HomeLand.OpeningOrder[2], known) : null, LevelBuilder.PlaceOfPierChest(id));

    [Fact]
    public void The_wood_of_an_empty_quay_tells_whose_barges_dock_there()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true);
        game.WaitForScreen(MenuModes.MainMenu);
        foreach (var quay in SceneObject.All<HarbourController>(inactive: false))
        {
            var deck = quay.Transform.Position + Vector3.Up;
            game.LookAt(deck);
            game.Driver.Tap(HomeScreen.OnScreen(deck).X, HomeScreen.OnScreen(deck).Y);
            game.Driver.Wait(0.5f);
            game.Driver.Screenshot($"quay-{quay.ID}.png");
            Assert.True(Says(
                quay.ID == HarbourController.HarbourID.Pvp ? "HARBOURINFO_Tooltip" : "HARBOURINFO_TooltipRbase"));
            game.Driver.Back();
        }
    }

    [Fact]
    public void A_barge_that_comes_while_the_island_is_open_is_seen_until_a_press_which_reaches_only_the_barge()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);

        game.Edit(player => AddBarge(player, "0_0", 2, "commodityGold:1200"));

        game.WaitUntil(() => Harbour.GetBargeSailingIn() == 2, "the barge");
        var view = UIGame.Instance;
        LookAtBarge();
        HomeScreen.TapCell(game, game.Building("buildingHQ").Location);
        game.Driver.Wait(0.5f);
        Assert.Equal((UIGame.InputMode.Inactive, false), (view.Mode, view.IsAnythingSelected()));

        LookAtBarge();
        game.Driver.Wait(1);
        Assert.Equal(UIGame.InputMode.TrackRewardShip, view.Mode);
        game.Driver.Tap("Barge:Pvp:2");
        game.Driver.WaitFor("Button:StartUnlock");
        Assert.Empty(game.Problems);

        void LookAtBarge()
        {
            view.SetCheckForTrackRewardShip(cameraCut: false);
            game.WaitUntil(() => view.Mode == UIGame.InputMode.TrackRewardShip, "the camera on the barge");
        }
    }

    [Fact]
    public void A_barge_sails_in_once_is_unlocked_on_its_timer_emptied_and_leaves()
    {
        using var game = PlayedGame.Start(player =>
        {
            Poor(player);
            AddBarge(player, "0_0", 2, "commodityGold:1200", "commodityOil:300");
        });
        Assert.Equal(2, Harbour.GetBargeSailingIn());
        game.LookAtHarbour();
        Assert.True(Says("HARBOURINFO_Tap"));

        game.Driver.Tap("Barge:Pvp:2");
        game.Answer("Button:StartUnlock");
        game.Driver.Wait(1);
        Assert.True(Says("HARBOURINFO_InProgress"));

        game.Restart(TimeSpan.FromMinutes(2));
        Assert.Equal(UIRewardBarge.Mode.Docked, Harbour.GetRewardBarge(2)!.GetMode());
        game.LookAtHarbour();
        game.Driver.Tap("Harbour:Pvp");
        game.Driver.WaitFor("Button:FinishUnlock");
        game.Driver.WaitFor("Button:Claim", seconds: 70);
        game.Driver.Tap("Button:Claim");
        Assert.Equal(2, game.TapThroughReveal());

        Assert.Equal((1200, 300), (game.Player.Commodity(Commodities.Gold), game.Player.Commodity(Commodities.Oil)));
        game.WaitUntil(() => Harbour.GetShip(2) == null, "the empty dock");
        Assert.False(Says("HARBOURINFO_Collect"));
        game.LookAtHarbour();
        game.Driver.Tap("Harbour:Pvp");
        game.WaitUntil(() => ModalToolTipDialog.FetchDialog()!.IsOpen, "the word on barges");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_second_barge_is_begun_by_finishing_the_first_for_gems()
    {
        using var game = PlayedGame.Start(player =>
        {
            Poor(player);
            AddBarge(player, "4_0", 0, "commodityGold:500").LevelUpTime = new(player.Now.AddMinutes(25));
            AddBarge(player, "2_0", 1, "squad0001_1_1", "squad0014_1_1:2");
        });
        var gems = game.Player.Commodity(Commodities.Gem);
        game.LookAtHarbour();

        game.Driver.Tap("Barge:Pvp:1");
        game.Answer("Button:StartUnlock");
        Assert.True(game.Driver.Sees("Button: Purchase"));
        Assert.Equal("2 squad cards aboard: Rare", TextOf("TextBlock:SquadCard"));
        game.Answer("Button: Purchase");
        game.ConfirmIfAsked();
        game.TapThroughReveal();

        Assert.Equal(500, game.Player.Commodity(Commodities.Gold));
        Assert.True(game.Player.Commodity(Commodities.Gem) < gems);
        Assert.Equal("miscBarge_2_0", ModalShipLootDialog.GetUpgradingMiscBargeCard()!.FID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void What_a_resource_base_sends_keeps_its_dock_and_is_taken_with_one_tap()
    {
        using var game = PlayedGame.Start(player =>
        {
            Poor(player);
            player.Add(
                new MetaCard { FID = MiscCards.BaseDrop, Rewards = ["commodityGold:100", "commodityGold:50"] });
            player.Add(new MetaCard { FID = MiscCards.BaseDrop, Rewards = ["commodityOil:70"] });
            player.Holds(Commodities.Oil, 10_000_000);
        });
        game.WaitUntil(() => Quay().GetBargeSailingIn() < 0, "the barges");
        game.LookAt(Quay().Transform.Position);
        game.Driver.Tap("Barge:Rbase:0");
        game.WaitUntil(() => Quay().GetRewardBarge(0)!.GetMode() == UIRewardBarge.Mode.SailOut, "its leaving");

        game.Restart();
        Assert.Equal(150, game.Player.Commodity(Commodities.Gold));
        Assert.Equal((1, 0), (Quay().FindBargeByRewardResourceCommodity(Commodities.Oil), Quay().FindFreeDock()));
        game.WaitUntil(
            () => Quay().GetRewardBarge(1)!.Get<ResourceItem>()!.CanCollect(), "the oil that no tank has room for");
        Assert.Equal(HarbourController.NoDock, Quay().GetBargeSailingIn());
        Assert.Empty(game.Problems);

        static HarbourController Quay() => LevelBuilder.Instance.GetHarbourController(HarbourController.HarbourID.Rbase)!;
    }

    [Fact]
    public void A_chest_falls_floats_and_is_sold_and_comes_back_if_the_server_keeps_it()
    {
        using var game = PlayedGame.Start(Poor);
        game.Edit(player => player.Add("miscPierReward_00"));
        for (var drop = 0; drop < 2; drop++)
            MapEditor.PierLootDrop(HomeLand.OpeningOrder[0], -1, UIGame.Instance.Camera3D!.Transform.Position);

        var chest = Assert.Single(SceneObject.All<UIPierChest>(inactive: false));
        game.Driver.Wait(2.9f);
        Assert.False(chest.CanInvoke());
        game.LookAt(chest.Transform.Position);

        // The server does not sell a locked barge.
        var card = game.Player.FindCard("miscPierReward_00")!;
        game.Server.Edit(game.Profile.GetUID(), player => player.Find(card.IID)!.FID = "miscBarge_0_0");
        chest.Invoke();
        game.WaitUntil(() => chest.Host.Active, "its return");
        game.Edit(player => player.Find(card.IID)!.FID = "miscPierReward_00");

        game.Driver.Wait(2);
        game.Tap(SceneObject.All<UIImage>(inactive: false)
            .Last(image => image.Name == "Image:Commodity" && image.GetIsVisibleInHierarchy()));
        game.WaitUntil(() => chest == null, "its end");
        Assert.Equal(500, game.Player.Commodity(Commodities.Gold));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_restart_during_a_sale_leaves_the_other_barges_usable()
    {
        using var game = PlayedGame.Start(player =>
        {
            Poor(player);
            AddBarge(player, "0_1", 0, "commodityGold:500");
            AddBarge(player, "0_1", 1, "commodityGold:500");
        });
        var menu = MenuController.Instance;
        game.StopServer();
        Harbour.GetRewardBarge(0)!.Invoke();
        Assert.False(Harbour.GetRewardBarge(1)!.CanInvoke());

        game.WaitUntil(() => Window.Asking, "the offer to try again");
        game.Driver.Tap("Restart");
        game.StartServer();
        game.WaitUntil(() => menu == null, "the exit");
        game.WaitForFrontEnd();

        Assert.True(Harbour.GetRewardBarge(1)!.CanInvoke());
    }

    [Fact]
    public void Mines_are_sold_one_at_a_time()
    {
        const string Drop = MiscCards.SeaCrate;
        using var game = PlayedGame.Start(player =>
        {
            Poor(player);
            for (var i = 0; i < 2; i++)
                player.Add(new MetaCard { FID = Drop, Rewards = ["commodityGold:40", "commodityOil:10"] });
        });
        var mines = game.Profile.Cards(CardTypes.Misc).Where(card => card.FID == Drop).Select(card =>
        {
            var mine = new SceneObject("Mine").Add<UISeaMine>();
            mine.LinkToCard(card);
            return mine;
        }).ToList();

        mines.ForEach(mine => mine.Invoke());
        game.WaitUntil(() => mines[0] == null, "the first mine's end");

        Assert.True(mines[1].Host.Active && mines[1].CanInvoke());
        Assert.Equal((40, 10), (game.Player.Commodity(Commodities.Gold), game.Player.Commodity(Commodities.Oil)));
    }
}
