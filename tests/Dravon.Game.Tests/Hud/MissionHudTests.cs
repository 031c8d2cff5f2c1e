/*
 * Plays missions in a full game and compares the HUD's texts and states with the game's own
 * numbers. PlayedGame drives each run: a test starts a mission, waits for a state and then sends
 * scripted input. The HUD is reached through static instances that come and go with the level, so
 * a wait has to come before the first read. The last test needs no game and checks only how pay is
 * divided.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class MissionHudTests
{
    static HUD_UI2D Hud => HUD_UI2D.Registered!;

    static SceneObject Result => HUD_MissionComplete.Instance!.Host;

    static string? TextOf(SceneObject screen, string name) => screen.Need<UITextBlock>(name).Text;

    static void WaitForResult(PlayedGame game) =>
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");

    [Fact]
    public void A_raid_is_followed_by_the_HUD_and_its_result_shows_what_the_profile_gained()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        // Taken before the mission starts, because the result screen is checked against the
        // difference in the profile.
        var goldBefore = game.Player.Commodity("commodityGold");
        game.StartMission("isle01");
        game.WaitUntil(() => Hud.Host.Need<UIGrid>("Grid:Stage").GetIsVisibleInHierarchy(), "the banner");
        game.Run("wait 1\nscreenshot hud-stage.png");
        Assert.StartsWith("1/", TextOf(Hud.Host, "TextBlock:StageValue"));

        var building = game.WaitForFight();
        game.Run("wait 1");
        HUDManager.Show("HUD_HitEffect", bShow: true, bForceShow: true);
        game.Run("wait 0.1\nscreenshot hud-fight.png");
        Assert.InRange(int.Parse(TextOf(Hud.Host, "TextBlock:EnemyLeft")!), 1, building.Defenders.Left);

        game.Run("press 0.5 0.15\nwait 0.3\nrelease");
        game.WaitUntil(() => Clock.Scale == 0.05f, "slow motion");
        game.Run("screenshot hud-swap.png");
        var card = Hud.Host.Need("Grid:Card_2").Need<UIButton>("UI Small Squad Card");
        // Scripts find a control by its name, so this card gets one that the next script can
        // press.
        card.Name = "Second Card";
        game.Run("press \"Second Card\"\nwait 0.3");
        Assert.True(card.Host.ActiveInHierarchy);
        game.Run("release\nwait 0.1");
        Assert.Equal(1, SquadController.Instance.SquadIndexActive());
        // The finger stays down from here through all the fights; the release is sent only once
        // the result is showing.
        game.Run("press 0.5 0.15");

        // WinFight runs in the condition, once for each pass, so the home base has been won when
        // the loop ends.
        while (game.WinFight().BuildingSubType != Cards.BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.Run("wait 1");
        WaitForResult(game);
        game.Run("release\nwait 3.6\nscreenshot result-damage.png\nwait 2.8\nscreenshot result-count.png\nwait 6");
        game.Run("screenshot result-victory.png");
        var gained = game.Player.Commodity("commodityGold") - goldBefore;
        Assert.True(gained > 0);
        Assert.Equal(MenuMode_Helpers.FormatNumber(gained), TextOf(Result, "TextBlock:ItemAmount"));
        Assert.Equal(
            MenuMode_Helpers.FormatNumber(goldBefore + gained),
            TextOf(HUD_MissionComplete.Instance!.Totals_commodityGold, "TextBlock:Amount"));
        var chest = Result.Need("HUD_RewardsChest_Standard");
        Assert.True(chest.ActiveInHierarchy && chest.Layer == (int)Layers.User_UI3D, "the loot's chest is seen");

        game.Run("back");
        game.TapThroughReveal();
        game.WaitForFrontEnd();
    }

    [Fact]
    public void The_result_of_a_time_out_is_skipped_by_one_click_and_then_leaves_by_itself()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();
        // Leaves a tenth of a second on the level's clock, so the mission ends by time and not by
        // the fight.
        MissionManager.SetLevelTime(0.1f, pVe: false);

        WaitForResult(game);
        game.Run("wait 1\nback\nwait 0.2");
        Assert.Equal("Out of time", TextOf(Result, "TextBlock: Lose"));
        Assert.Equal("Show", HUD_MissionComplete.Instance!.TimelineBlueButton.ActiveRange?.Identifier);

        // No input is sent during this wait: the game has to return to the front end by itself,
        // with SequenceComplete still false.
        game.Run("wait 40");
        Assert.False(HUD_MissionComplete.Instance.SequenceComplete);
        game.WaitForFrontEnd();
        Assert.Equal(1, Clock.Scale);
        Assert.True(HUDManager.Instance == null);
    }

    [Fact]
    public void A_hit_flashes_at_both_edges_of_the_window_also_once_it_has_another_shape()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();
        // 540 comes twice, so that the edges must also move back inwards after the wide window.
        foreach (var width in (int[])[540, 1600, 540])
        {
            game.Loop.Resize(width, 960);
            HUDManager.Show("HUD_HitEffect", bShow: true, bForceShow: true);
            game.Run("wait 0.1");

            Assert.Equal(0, EdgeAt("Left"), 0.5f);
            Assert.Equal(width, EdgeAt("Right"), 0.5f);
            game.Run("wait 1");
        }

        static float EdgeAt(string side) => HUD_3DHUDPositioner.GetHUDCamera()!.WorldToScreen(
            HUDManager.Instance!.Host.Need("HUD_HitEffect").Need(side).Transform.Position).X;
    }

    /// <summary>
    /// The league's gold comes off first; the boost is then taken out of what exceeds the prize.
    /// For 1500 with a prize of 600 and a factor of 1.5, 900 / 1.5 = 600 is unboosted, which makes
    /// 1200 with the prize and leaves 300 for the boost. The boost is listed as Vip if it comes by
    /// rank, otherwise as Resource, and not at all when it adds nothing. With 200 gold and 300 from
    /// the league, the mission's share stops at 0.
    /// </summary>
    [Theory]
    [InlineData(1500, 0, 0, 1, false, "Mission 1500")]
    [InlineData(1500, 0, 0, 1.5, false, "Mission 1000, Resource 500")]
    [InlineData(1500, 0, 0, 2, true, "Mission 750, Vip 750")]
    [InlineData(1500, 600, 0, 1.5, false, "Mission 1200, Resource 300")] // a clip adds nothing to the prize
    [InlineData(1000, 0, 300, 1, false, "League 300, Mission 700")]
    [InlineData(200, 0, 300, 1.5, false, "League 300, Mission 0")]
    public void The_pay_is_split_by_where_it_came_from(
        int gold, int prize, int leagueGold, float factor, bool byRank, string parts)
    {
        var mission = new MissionInstance { LootBoost = (factor, byRank) };

        var rewards = MissionRewards.Split(
            mission, [(Commodities.Gold, gold)], new Dictionary<string, int> { [Commodities.Gold] = prize },
            new() { WinGold = leagueGold }, 0);

        Assert.Equal(parts, string.Join(", ", rewards.Entries.Select(entry => $"{entry.Context} {entry.Amount}")));
    }
}
