using Dravon.Server;
using static Dravon.Game.Tests.RivalSteps;
using static Dravon.Game.Tests.SeaMapSteps;

namespace Dravon.Game.Tests;

public sealed class BattleLogTests
{
    static string TrophyButton => HomeScreen.Find<UIButton>("PF_Currency:commodityTrophy", "Button:Add")
        .Host.Below<UIBorder>()!.AtlasSprite!;

    [Theory]
    [InlineData(100, 5, 0, 1)]
    [InlineData(100, 2, 1, 5)]
    [InlineData(100, 0, 0, 6)]
    [InlineData(100, 0, 9, 6)]
    [InlineData(99, 0, 0, 0)]
    public void Stars_go_by_the_pier_if_the_headquarters_fell(int hqWin, int maxPier, int pier, int halves) =>
        Assert.Equal(halves, new MetaBattleLog { HQWin = hqWin, MaxPier = maxPier, PierAttacked = pier }.HalfStars);

    [Fact]
    public void Eight_hours_away_bring_a_roundup_an_entry_and_a_revenge_on_the_same_captain()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        var trophies = game.Player.Commodity(Commodities.Trophy);
        game.Restart(TimeSpan.FromHours(8.1), wait: false);
        game.Driver.WaitFor("Button: BattleLog");
        var raider = $"{Assert.Single(BattleLogs.Entries(attacks: false)).Name}";
        Assert.Equal(game.Player.Commodity(Commodities.Trophy) - trophies, int.Parse(TextOf("TextBlock: Total")));

        game.Answer("Button: BattleLog");
        game.Driver.Back(); // too late: the first choice stands
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Revenge();
        game.WaitForIsland();
        game.Driver.Back(); // to have looked at the island is no revenge yet
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Revenge();
        game.WaitForIsland();
        Assert.Equal(raider, $"{Rival.Name}");

        game.Driver.Tap("Button: Attack");
        game.WinRaid();
        game.LeaveResults();
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Equal(1, game.Player.Commodity("commodityWinRevenge"));
        Assert.False(ModalPVPBattleLogRoundupDialog.GetHasRecentAttacks());

        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);
        Assert.False(SceneObject.Named("Button: Revenge")!.Get<XUIButtonHelper>()!.IsEnabled);
        game.Driver.Tap("Button: Tab Attack");
        Assert.Equal(TextManager.Msg("BATTLELOG_Item_AttackWon"), TextOf("TextBlock: Result"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Raids_that_fall_while_the_game_is_minimised_are_told_of_when_it_is_restored()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        game.Run("minimise\nskip 10h\nrestore");
        game.Succeed(game.Profile.RequestPvPHeartBeat);
        game.Answer("Button: Close");

        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 5");
        Assert.False(UIRoot.IsModalActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Raids_that_fall_while_the_log_is_open_are_entered_into_it()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.WaitForScreen(MenuModes.MainMenu);
        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);
        Assert.True(game.Driver.Sees("Grid: Empty"));

        game.Run("minimise\nskip 10h\nrestore");
        game.Succeed(game.Profile.RequestPvPHeartBeat);
        game.Driver.Wait(0.5f);

        game.Revenge();
        game.WaitForIsland();
        Assert.Equal($"{BattleLogs.Entries(attacks: false)[0].Name}", $"{Rival.Name}");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_level_earned_while_away_waits_for_the_greetings_and_for_the_way_back_from_the_log()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        var level = game.Player.GetHeroXPLevel();
        game.Server.Edit(game.Profile.GetUID(), player => player.Give(Commodities.XP, 5000));
        game.Restart(TimeSpan.FromHours(9), wait: false);

        game.Answer("Button: BattleLog");
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Driver.Wait(2);
        Assert.Equal(level, game.Player.GetHeroXPLevel());

        game.Driver.Back();
        game.Driver.WaitFor("Button: Continue");
    }

    [Fact]
    public void A_roundup_comes_once_and_the_trophies_remind_of_it_until_the_log_is_read()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.Restart(TimeSpan.FromHours(9), wait: false);
        game.Answer("Button: Close");
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Equal("Button_RoundRed", TrophyButton);

        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Driver.Tap("Button: Menu");
        game.Driver.Wait(0.5f);
        game.Tap(ModalPopupMenuDialog.FetchDialog()!.Host.AllBelow<UIButton>(inactive: false)
            .First(option => option.Host.Below<UITextBlock>().Alive?.Text == TextManager.Msg("CHAT_PopUpMenu_ViewBase")));
        game.WaitForIsland();
        game.Driver.Back();
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Driver.Back();
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Equal("Button_RoundBlue", TrophyButton);

        game.Restart(wait: false);
        game.Driver.WaitFor("Building:HQ");
        Assert.False(ModalPVPBattleLogRoundupDialog.GetHasRecentAttacks());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Each_page_of_the_log_begins_at_its_top()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            foreach (var captain in player.World.Captains.Take(8))
            {
                Rivalry.Log(captain, attack: false, player.Now.AddHours(-9), player);
                Rivalry.Log(captain, attack: true, player.Now.AddHours(-9), player);
            }
        });
        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);
        var list = MenuController.GetSceneRootNode("MenuScene_PVPBattleLog")!.Need<UIScrollViewer>("ScrollViewer");
        game.Driver.Wheel(-5);
        game.Driver.Wait(1);
        Assert.True(list.ScrollPosition.Y < -100);

        game.Driver.Tap("Button: Tab Attack");
        game.Driver.Wait(0.5f);

        Assert.Equal(0, list.ScrollPosition.Y);
    }

    [Fact]
    public void A_raider_who_is_now_in_the_players_cartel_is_left_in_peace()
    {
        using var game = PlayedGame.Start(player =>
        {
            CartelSteps.Member(player);
            Rivalry.Log(player.World.Cartels[0].Members[0], attack: false, player.Now.AddHours(-9), player);
        });
        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);

        game.Revenge();
        game.WaitUntil(() => CartelSteps.Message == TextManager.Msg("BATTLELOG_RevengeIsInCartel_Title"), "the refusal", 5);

        Assert.False(PVPManager.Instance.PVPSessionOpen || UIHelper.WaitDialogIsActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_is_sent_from_a_revenge_to_man_the_boat_finds_the_members_on_their_stages()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            Rivalry.Log(player.World.Captains[7], attack: false, player.Now.AddHours(-9), player);
            Array.ForEach(player.Context.Cards(CardTypes.Barrack), boat => boat.AssignedIIDs = []);
        });
        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Driver.Tap("Button: Revenge");
        game.Answer("Button: Action");
        game.WaitForScreen(MenuModes.Squad);

        Assert.True(MemberStage.ShowsMember(game));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_revenge_on_a_shielded_captain_counts_that_shield_down()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            var rival = player.World.Captains[7];
            Rivalry.Log(rival, attack: false, player.Now.AddHours(-9), player);
            Rivalry.Log(rival, attack: true, player.Now.AddHours(-8).AddMinutes(2), player);
        });
        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);

        game.Revenge();
        game.Answer("Button: Action");
        Assert.False(PVPManager.Instance.PVPSessionOpen);
        Assert.Matches(@"^1m \d+s$", SceneObject.Named("Button: Revenge")!.Below<UITextBlock>()!.Text);

        game.Driver.Wait(120);
        game.Revenge();
        game.WaitForIsland();
        game.Driver.Back();
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Driver.Back();
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Empty(game.Problems);
    }
}
