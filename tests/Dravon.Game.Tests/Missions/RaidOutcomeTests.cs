/*
 * Plays one raid per case up to the result screen and checks that everything showing its end
 * agrees: title and reason, stars, loot, balances, trophies, battle log and mission record. Attack
 * brings the squad ashore, the test wins the fights up to the headquarters, and EndAtHeadquarters
 * forces the wanted end. Balances and the promised loot are read while the raid still runs and
 * compared once the result shows. A second test closes the window in mid-fight and looks at what
 * is left after a restart.
 */
using Dravon.Server;
using static Dravon.MissionRewards.Context;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

/// <summary>A raid is won for the screen, the stars, the loot, the trophies and the record alike, or for none of them.</summary>
public sealed class RaidOutcomeTests
{
    /// <summary>
    /// No mission id: Attack takes this target through the search for a captain's island, the
    /// others straight through StartMission.
    /// </summary>
    const string Captain = "captain";

    /// <summary>
    /// The order counts: balances, promised amounts and reward sums are arrays in this order,
    /// compared index by index.
    /// </summary>
    static readonly string[] Goods = MissionRewards.Shown[..3];

    static SceneObject Hud => HUD_UI2D.Registered!.Host;

    static SceneObject Result => HUD_MissionComplete.Instance!.Host;

    /// <summary>
    /// Where no reason is given, the default empty string is itself checked: the screen must then
    /// show none.
    /// </summary>
    [Theory]
    [InlineData("isle01", Reason.MissionComplete, "Victory!")]
    [InlineData("isle01", Reason.MissionFail_squadDead, "Defeat", "You called the raid off.")]
    [InlineData("isle01", Reason.MissionFail_timeOut, "Out of time")]
    [InlineData(Captain, Reason.MissionComplete, "Victory!")]
    [InlineData(Captain, Reason.MissionFail_squadDead, "Defeat", "You called the raid off.")]
    [InlineData(Captain, Reason.MissionFail_timeOut, "Out of time")]
    [InlineData("boss1", Reason.MissionFail_squadDead, "The boss is hurt!", "Your squad was sent home.")]
    public void What_was_promised_is_paid_for_a_victory_and_nothing_for_a_defeat(string target, Reason end, string title, string why = "")
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.CartelUID = target == "boss1" ? "cartel" : null;
            player.EarnByClip(Commodities.LootClip);
            foreach (var goods in Goods)
                player.Holds(goods, 3000); // of which the search for a captain takes some
        });
        // Read before the attack, because trophies and won raids are checked as differences from
        // here.
        var (trophies, raids) = (game.Player.Commodity(Commodities.Trophy), game.Player.Commodity(Leaderboards.WonRaids));
        Attack(game, target);
        // Promised parses these texts, and an empty one would throw.
        game.WaitUntil(() => !string.IsNullOrEmpty(Counter(Goods[0])), "the counters"); // guns without shells soon fall
        // Taken after the attack began, so that the price of the search does not count against the
        // loot.
        var before = Array.ConvertAll(Goods, game.Player.Commodity);
        var island = MissionManager.GetIslandCards()!;
        var (pier, promised) = (LevelBuilder.Instance.Route!.CurrentRoute!.PierRawIndex, Promised());
        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();

        EndAtHeadquarters(game, target, end);
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");
        game.Run("wait 1\npress 0.5 0.4\nrelease\nwait 0.5"); // one click skips to the end

        var won = end == Reason.MissionComplete;
        // A lost boss raid still pays, so payment and victory are separate conditions from here
        // on.
        var pays = won || target == "boss1";
        var rewards = MissionRewards.BuildResourceRewards(MissionManager.PreviousMissionInstance!, won);
        Assert.Equal(title, Result.Need<UITextBlock>(won ? "TextBlock: Win" : "TextBlock: Lose").Text);
        Assert.Equal(why, Result.Need<UITextBlock>("TextBlock: Why").Text);
        Assert.Equal(won, HUD_MissionComplete.CalculateDamageAndStars(MissionManager.PreviousMissionInstance!).Stars > 0);
        // Only these three contexts make up the promise. Rewards from other contexts count in the
        // next check, which compares the whole total with what the balance gained.
        Assert.Equal(promised.Select(amount => pays ? amount : 0), Goods.Select(goods => (long)rewards.Entries
            .Where(entry => entry.Commodity == goods && entry.Context is Mission or Resource or League)
            .Sum(entry => entry.Amount)));
        Assert.Equal(Goods.Select(rewards.Total), Goods.Zip(before, (goods, had) => game.Player.Commodity(goods) - had));
        // One of the two texts must be visible exactly when nothing is paid.
        Assert.Equal(!pays, Array.Exists(["TextBlock: No Loot", "TextBlock: No Goods"], WhyNoLootShows));
        // After a victory the headquarters is destroyed, and the default lookup could then yield
        // null.
        var headquarters = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: false)!;
        Assert.True(won || headquarters.ActionScene!.Host.Active, "The victors are gone.");

        if (target == Captain)
        {
            var entry = Assert.Single(BattleLogs.Entries(attacks: true));
            // The stake carries its sign: if a loss costs 10, the log must say -10 and the balance
            // must be 10 lower.
            var staked = won ? island.PathTrophiesWin(pier) : -island.PathTrophiesLoss(pier);
            Assert.Equal((!won, won, staked), (entry.Defeated, entry.HalfStars > 0, entry.WinTrophy2));
            Assert.Equal(trophies + staked, game.Player.Commodity(Commodities.Trophy));
            Assert.Equal(won ? 1 : 0, game.Player.Commodity(Leaderboards.WonRaids) - raids);
        }
        else
        {
            // An absolute count, so the prepared player must come without a victory at this
            // target.
            Assert.Equal(won ? 1 : 0, game.Profile.GetMissionStatOrBlank(target).TotalWon);
        }

        if (target == "boss1")
        {
            game.Server.Edit(game.Profile.GetUID(), player => Assert.Contains(CartelChat.Of(player).Lines, TellsOfTheBlow));
        }

        if (end == Reason.MissionFail_squadDead) // who calls it off needs no advice
        {
            Assert.Equal(
                target == "boss1" ? TextManager.Msg("MFAIL_Advice_Any") : "",
                Result.Need<UITextBlock>("TextBlock: Advice").Text);
        }

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_boss_keeps_his_wounds_and_pays_for_them_when_the_window_is_closed()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.CartelUID = "cartel";
            player.Holds(Goods[0], 3000);
        });
        game.StartMission("boss1");
        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();
        game.WaitUntil(() => MissionManager.ActiveMissionInstance!.BossIsHurt, "a blow at the boss");
        // Noted before the window closes, as the raid is never ended here: wounds and pay must
        // come through the quit and the restart.
        var (wounds, had) = (MissionManager.ActiveMissionInstance!.BossDamage, game.Player.Commodity(Goods[0]));

        Window.Quit();
        game.Restart();

        Assert.Equal(wounds, game.Profile.GetMissionStatOrBlank("boss1").BossDamage);
        Assert.True(game.Player.Commodity(Goods[0]) > had);
        Assert.Empty(game.Problems);
    }

    static bool WhyNoLootShows(string name) => Result.Need<UITextBlock>(name).GetIsVisibleInHierarchy();

    /// <summary>
    /// The pattern wants exactly these two strings in this order; a line with a third does not
    /// match.
    /// </summary>
    static bool TellsOfTheBlow(MetaChatMessage line) =>
        line.Strs is [{ Text: "CARTELMESSAGE_MissionProgress_bossHealth" }, { Text: "boss1:0" }];

    /// <summary>
    /// Both ways lead into a started mission, so the caller can go on alike.
    /// </summary>
    static void Attack(PlayedGame game, string target)
    {
        if (target != Captain)
        {
            game.StartMission(target);
            return;
        }

        game.LookAtCarrier();
        game.TapRaid();
        game.WaitForIsland();
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
    }

    /// <summary>
    /// Thousands separators are dropped first: "1,250" becomes 1250.
    /// </summary>
    static long[] Promised() => Array.ConvertAll(Goods, goods => long.Parse(
        Counter(goods)!.Replace(",", "", StringComparison.Ordinal)));

    /// <summary>
    /// The block is named after the id without its prefix: commodityMedalBlue would give
    /// "TextBlock:AmountMedalBlue". The id must start with "commodity", which is not checked.
    /// </summary>
    static string? Counter(string goods) =>
        Hud.Need<UITextBlock>($"TextBlock:Amount{goods["commodity".Length..]}").Text;

    /// <summary>Short of a victory three quarters of the headquarters fall.</summary>
    static void EndAtHeadquarters(PlayedGame game, string target, Reason end)
    {
        if (end == Reason.MissionComplete)
        {
            game.Run("press 0.5 0.6"); // until the headquarters has fallen
            game.WinFight();
            game.WaitUntil(() => CameraManager.GetMode() == CameraManager.CameraMode.Proxy, "the squad's pose");
            // The press is still held here, so the shots must be gone without a release.
            Assert.Empty(ProjectileManager.Instance.FriendlyProjectiles);
            game.Run("release");
            return;
        }

        var headquarters = game.WaitForFight();
        if (target == "boss1")
        {
            game.WaitUntil(() => MissionManager.ActiveMissionInstance!.BossDamage > 0, "a blow at the boss");
        }
        else
        {
            // Of 1000 health this asks for 750, so the building is badly hurt but stands and the
            // raid is not won.
            headquarters.DoApplyDamage(
                new HitInfo { Damage = headquarters.GetCurrentHealth() * 0.75f }, false, spawnHitFX: false);
        }

        // Each end comes about in its own way: the clock runs out, the boss raid is called off
        // with the reason itself, or the squad dies and the game must find the reason.
        if (end == Reason.MissionFail_timeOut)
            MissionManager.SetLevelTime(0.1f, pVe: false);
        else if (target == "boss1")
            LevelController.EndLevel(end);
        else
            SquadController.Instance.KillSquad();
    }
}
