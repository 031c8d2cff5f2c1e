using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

// The map, raids and other captains.
sealed partial class Gallery
{
    static HUD_UI2D Hud => HUD_UI2D.Registered!;

    void Map()
    {
        Play(player =>
        {
            Mabel(player);
            player.Add(new MetaCard { FID = MiscCards.SeaChest, X = [7], Y = [8], Rewards = ["commodityGold:500"] });
            player.Add(new MetaCard { FID = MiscCards.SeaCrate, X = [7], Y = [5], Rewards = ["commodityOil:50"] });
        });
        game.OnTheMap();
        Show("sea");
        game.TapAt(SeaMapSteps.CellAt(8, 7).Transform.Position);
        Show("chest", after: 0.4f);
        Show("far", "wheel -6");
        game.OpenPopup("isle01");
        Show("isle");
        game.Driver.Tap("Button: Attack");
        game.WaitUntil(() => SeaMapSteps.Inspector.SelectedPier != null, "the island");
        Show("clouds", after: 0.33f);
        game.WaitForIsland();
        Show("island");
        Show("pier", """tap "Button: Pier Info Tab" """);
        Show("building", "tap \"Button: MapPinToggle\"");
        Show("squad", """tap "Squad Card" """);
    }

    void Popups()
    {
        Play(player =>
        {
            PreparedPlayers.Explorer(player);
            CartelMembership.Enter(player, "cartel40"); // whose members stand on the ladder
            var stages = player.Data.Missions.Find("isle02")!.Stages;
            player.MissionStat("isle02").BeginStage(stages.FindIndex(stage => stage.DisplayReward.Length > 0));
        });
        game.OnTheMap();
        (string Name, string Mission)[] popups =
        [
            ("own island", "pvpBaseTest"), ("captain", "pvpEnemy"), ("isle for goods", "isle02"), ("camp", "boot2"),
            ("day", SeaMapSteps.TodaysMission), ("ladder", "ladA"),
        ];
        foreach (var (name, mission) in popups)
        {
            MenuController.Instance.ShowAttackDialog(mission, null);
            Show(name, after: 2);
            if (mission == "ladA")
            {
                Show("captain on a ladder", """tap "Grid: Player/Button" """);
                Show("captain's menu", """tap "Button: Menu" """);
                Back(2);
            }

            Back();
        }

        Show("whole sea", "wheel -12");
    }

    void ResourceBase()
    {
        Play(PreparedPlayers.Explorer);
        game.OnTheMap();
        SceneObject.All<UIPlotRBase>().Single(plot => plot.GetUIRoot()!.Name == "Plot:rbaseGold1").OnRelease(null);
        game.WaitForIsland();
        Show("island");
        game.WinBase();
        Show("captured");
        Show("held", "wait 6\ntap \"Button: MapPinToggle\"", after: 1.5f);
        Show("give up", """tap "Button: SpinRBase" """);
    }

    void Raid()
    {
        Play(PreparedPlayers.LessonsDone);
        game.StartMission("isle01", wait: false);
        Show("loading", after: 0.5f);
        game.WaitForMission();
        Show("landing");
        game.WaitUntil(() => Hud.Host.Need<UIGrid>("Grid:Stage").GetIsVisibleInHierarchy(), "the banner");
        Show("banner");
        game.WaitForFight();
        Show("fight", "press 0.5 0.2\nwait 1.5", after: 0);
        game.Driver.Release();
        game.WaitUntil(() => Clock.Scale == 0.05f, "slow motion");
        Show("change of members", after: 0);
        for (var fight = 1; game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase; fight++)
        {
            Show("on the way", after: 2);
            game.WaitForFight();
            Show($"fight {fight + 1}", "press 0.5 0.2\nwait 1", after: 0);
            game.Driver.Release();
        }

        WaitForResult();
        Show("damage", after: 3.6f);
        Show("counting", after: 2.8f);
        Show("victory", after: 6);
        game.Driver.Tap("Button:Continue");
        game.WaitUntil(ModalCardRewardDialog.IsActive, "the prize");
        Show("prize", after: 4);

        Play(PreparedPlayers.Explorer);
        game.StartMission("isle12");
        game.WaitForFight();
        Show("strong island", "press 0.5 0.2\nwait 1.5", after: 0);
        game.Driver.Release();
        while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
        {
            game.WaitForFight();
            Show("strong island", "press 0.5 0.2\nwait 1.5", after: 0);
            game.Driver.Release();
        }
    }

    void Defeat()
    {
        Play(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();
        foreach (var member in SquadController.Instance.GetSquad())
            member.HealthComponent!.SetFullHealth(20, 20);
        game.WaitUntil(
            () => Hud.Host.Need<UITextBlock>("TextBlock:PlayerHealth").GetIsVisibleInHierarchy(), "a hit");
        Show("hurt", after: 0.3f);
        WaitForResult();
        Show("beaten", after: 12);
        game.LeaveResults();

        game.StartMission("isle01");
        game.WinFight();
        game.WaitForFight();
        Show("give up", """tap "Button:Surrender" """, after: 0.6f);
        game.Driver.Tap("Button:Surrender");
        WaitForResult();
        Show("given up", after: 8);
    }

    void Captain()
    {
        Play(player =>
        {
            RivalSteps.Stranded(player);
            RivalSteps.GiveStars(player, 3);
        });
        game.LookAtCarrier();
        Show("wreck");
        Show("repair", """tap "Button:Buy" """);
        Show("carrier", """tap "Button: Purchase" """, after: 2.5f);
        game.OnTheMap().LookAtPlot();
        Show("on the map");
        game.Driver.Tap("Button:Attack");
        game.WaitForIsland();
        Show("island");
        Show("piers", "tap \"Button: Pier Info Tab\"");
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        game.WaitForFight();
        Show("fight", "press 0.5 0.2\nwait 1.5", after: 0);
        game.Driver.Release();
        game.WinRaid();
        Show("result", after: 18);
    }

    void Harbour()
    {
        Play(player =>
        {
            PreparedPlayers.Captain(player);
            RivalSteps.AddBarge(
                player, "2_0", 0, "commodityGold:13000", "commodityOil:7150", "commodityElixir:2600", "squad0014_1_1");
            RivalSteps.AddBarge(player, "4_1", 1, "commodityGold:900");
            RivalSteps.AddBarge(player, "0_0", 3, "commodityGold:900").LevelUpTime = new(player.Now.AddMinutes(40));
            player.Add(new MetaCard { FID = MiscCards.BaseDrop, Rewards = ["commodityOil:300"] });
            player.Add("miscPierReward_00");
            player.Add("miscPierReward_02");
        });
        Show("barges come", after: 4);
        game.WaitUntil(() => RivalSteps.Harbour.GetBargeSailingIn() < 0, "the barges");
        game.LookAtHarbour();
        Show("barges");
        Show("cargo", """tap "Barge:Pvp:0" """);
        Back();
        game.LookAt(SceneObject.First<UIPierChest>()!.Transform.Position);
        Show("chests");
    }

    void Visitors()
    {
        Play(PreparedPlayers.Captain);
        game.Restart(TimeSpan.FromHours(50), wait: false);
        Show("raided", "wait for \"Button: BattleLog\"", after: 2);
        Show("log", "tap \"Button: BattleLog\"\nwait for \"Button: Revenge\"");
        Show("own raids", """tap "Button: Tab Attack" """);
        Back();
        game.WaitForScreen(MenuModes.MainMenu);
        game.TapAdd("Shield");
        Show("shields");
    }

    void WaitForResult() =>
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result", seconds: 300);
}
