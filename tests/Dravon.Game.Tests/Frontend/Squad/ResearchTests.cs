using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>The dialogs of the boot camp, the tinker yard and the blocker.</summary>
public sealed class ResearchTests
{
    const string Elixir = Commodities.Elixir, Gem = Commodities.Gem;

    [Fact]
    public void Research_runs_on_a_timer_and_its_dialog_closes_when_the_time_is_up()
    {
        using var game = At("buildingBootCamp_2", player => player.Owns("attributeTroopRunner_2"));
        var elixir = game.Player.Commodity(Elixir);

        game.Run("""
            tap "Button:Research"
            wait for "Troop: attributeTroopRunner"
            wait 1
            screenshot research-list.png
            tap "Troop: attributeTroopBomber"
            wait 1.5
            screenshot research-locked.png
            back
            wait 0.6
            tap "Troop: attributeTroopRunner"
            wait 1.5
            screenshot research-troop.png
            tap "Button:Upgrade"
            wait 2
            screenshot research-running.png
            tap "Troop: attributeTroopRunner"
            wait 1.5
            screenshot research-timer.png
            """);
        Assert.Equal((elixir - 1300, true), (game.Player.Commodity(Elixir), Runner().UnderConstruction()));

        game.Run("skip 6m\nwait 2\nscreenshot research-done.png");
        Assert.False(ModalUpgradeDialogBase.FetchDialog()!.Showing);
        var tile = ModalTroopUpgradeDialog.FetchDialog()!.Host.Need("Troop: attributeTroopRunner");
        Assert.Equal("3", tile.Need<UITextBlock>("TextBlock: Rank").Text);
        game.Restart();
        Assert.Equal("attributeTroopRunner_3", Runner().FID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Other_research_is_finished_first_and_gems_buy_a_level_at_once_for_the_price_shown()
    {
        using var game = At("buildingWarFactory_2", player => player
            .Owns("attributeVehBuggy_1", upgradeLeft: TimeSpan.FromMinutes(30)).Owns("attributeHQMechCrab_0"));

        game.Run("""
            tap "Button:Research"
            wait for "Troop: attributeHQMechCrab"
            wait 1
            screenshot research-machines.png
            tap "Troop: attributeHQMechCrab"
            wait 1.5
            screenshot research-machine.png
            tap "Button:Upgrade"
            wait 0.6
            screenshot research-busy.png
            back
            wait 0.6
            """);
        Assert.Equal(500, game.Player.Commodity(Gem));
        Buy(game, "tap \"Button:Upgrade\"\nwait 0.6\ntap \"Button: Purchase\"");
        Assert.True(game.Profile.HasCard("attributeVehBuggy_2"));
        Assert.True(AttributeCardDefinition.GetCard("attributeHQMechCrab")!.UnderConstruction());

        game.Run("tap \"Troop: attributeVehBuggy\"\nwait 1\nscreenshot research-vehicle.png");
        var price = ModalUpgradeDialogBase.FetchDialog()!.Host.Need("Grid:Immediate").AllBelow<UICommodityAmount>()[^1].Commodity;
        var gems = game.Player.Commodity(Gem);
        Buy(game, "tap \"Button:Immediate\"");

        Assert.Equal(
            (true, gems - price.Amount), (game.Profile.HasCard("attributeVehBuggy_3"), game.Player.Commodity(Gem)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Research_that_began_behind_a_prompt_is_finished_only_by_the_button_that_shows_the_gems()
    {
        using var game = At("buildingWarFactory_2", player => player
            .Owns("attributeVehBuggy_1", upgradeLeft: TimeSpan.FromMinutes(30)).Owns("attributeHQMechCrab_0")
            .Holds(Elixir, 50_000));
        game.Run("""
            tap "Button:Research"
            wait for "Troop: attributeHQMechCrab"
            wait 1
            tap "Troop: attributeHQMechCrab"
            wait 1.5
            tap "Button:Upgrade"
            wait 0.6
            """);

        game.Profile.RequestFinishLevelUp(AttributeCardDefinition.GetCard("attributeVehBuggy")!.IID, _ => { });
        game.Profile.RequestLevelUp(Crab().IID, 1, immediate: false, _ => { });
        game.WaitUntil(() => Crab().UnderConstruction(), "the research to begin", 5);
        var gems = game.Player.Commodity(Gem);
        Buy(game, "tap \"Button: Purchase\"");
        Assert.Equal((true, gems), (Crab().UnderConstruction(), game.Player.Commodity(Gem)));

        game.Run("back\nwait 0.6\ntap \"Troop: attributeHQMechCrab\"\nwait 1");
        Buy(game, "tap \"Button:Immediate\"");
        Assert.Equal(("attributeHQMechCrab_1", false), (Crab().FID, ModalUpgradeDialogBase.FetchDialog()!.Showing));
        Assert.Empty(game.Problems);

        static MetaCard Crab() => AttributeCardDefinition.GetCard("attributeHQMechCrab")!;
    }

    [Fact]
    public void A_blocker_is_given_a_member_and_relieved_of_it()
    {
        using var game = At("buildingBlocker_1", player => player.Owns("squad0005_1_1").Owns("squad0006_1_1"));

        Pick(column: 2);
        Assert.Single(UIGame.SelectedCard!.AssignedIIDs!);
        Pick(column: 0);
        Assert.Empty(UIGame.SelectedCard.AssignedIIDs ?? []);
        Assert.Empty(game.Problems);

        void Pick(int column)
        {
            game.Run("tap \"UI Small Squad Card\"\nwait 1.5\nscreenshot pick-member.png");
            var tile = ModalPickSquadMemberDialog.FetchDialog()!.Host.Need("Grid: Items").AllBelow<UIButton>()
                .First(tile => tile.Column == column);
            tile.Host.Name = "Chosen";
            game.Run("tap \"Chosen\"\nwait 1.5");
        }
    }

    static MetaCard Runner() => AttributeCardDefinition.GetCard("attributeTroopRunner")!;

    static PlayedGame At(string building, Action<PlayerProfile> prepare)
    {
        var game = PlayedGame.Start(
            player =>
            {
                HomeScreen.Build(player.Holds(Gem, 500).Holds(Elixir, 5000), building, 8, 11);
                prepare(player);
            },
            pictures: true);
        game.Run("wait 1");
        UIGame.Instance.ShowSelection(LevelBuilder.Instance.GetGridCell(game.Profile.FindCard(building)!)!);
        game.Run("wait 1");
        return game;
    }

    static void Buy(PlayedGame game, string taps)
    {
        game.Run($"{taps}\nwait 1");
        if (ModalPurchaseConfirmationDialog.IsShowing())
            game.Run("tap \"Button: Purchase\"\nwait 1");
    }
}
