using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

// The squad, its members and the captain's skills.
sealed partial class Gallery
{
    const string NextStep = "UI Purchase Button";

    void Squad()
    {
        Play(Mabel);
        Show("boat", "tap \"Button: Squad\"\nwait for \"Button: Level Up\"", after: 1.5f);
        Show("boosts", """tap "Button: Stats" """, after: 1.5f);
        Back();
        Show("offers", """tap "Button: Level Up" """);
        Back();
        var tile = MenuController.GetSceneRootNode("MenuScene_Squad")!.Need("Grid: Items").AllBelow<UIButton>()
            .First(tile => (tile.Row, tile.Column, tile.Visibility) == (0, 2, UIElement.VisibilityType.Visible));
        tile.Host.Name = "Third";
        Show("card", "press \"Third\"\nwait 0.4\nrelease", after: 2);
        Back();
        Show("by attack", """tap "Button: Sort" """);
        Show("not owned", "drag 0.6 0.2 to 0.6 0.5 in 0.1", after: 2);
        Show("other boat", "drag 0.6 0.3 to 0.6 0.9\nwait 1\ntap \"Button: Select Barrack 2\"", after: 1.5f);
    }

    void Member()
    {
        OpenMembers("squad0001_1_4", "squad0002_2_7", "squad0003_3_11", "squad0030_4_18");
        Show("first");
        game.Driver.Tap(0.5f, 0.6f);
        game.WaitUntil(() => ProjectileManager.Instance.FriendlyProjectiles.Count > 0, "a shot", 3);
        Show("shoots", after: 0.12f);
        game.Run("tap 0.5 0.6\nwait 4");
        Show("level", $"tap \"{NextStep}\"", after: 0.4f);
        Show("promotion", $"wait 2\ntap \"{NextStep}\"");
        Show("training", """tap "Button:Upgrade" """, after: 1.3f);
        Show("promoted", "skip 5m\nwait 0.5", after: 2.4f);
        game.Run("wait 5\nback\nwait 1");
        for (var member = 2; member <= 4; member++)
            Show($"rank {member}", "drag 0.7 0.4 to 0.3 0.4 in 0.15", after: 1.5f);
    }

    void Promotion()
    {
        OpenMembers("squad0001_5_25", "squad0002_5_25", "squad0003_3_15");
        Show("ways", $"tap \"{NextStep}\"");
        Show("top rank", """tap "Button:Promote" """);
        game.Run("tap \"Button:Immediate\"\nwait 0.7");
        game.ConfirmIfAsked();
        Show("star");
        Show("boost", "tap 0.5 0.6\nwait 1\ntap 0.5 0.6", after: 1.5f);
        game.Run("tap \"UI Purchase Button: Accept\"\nwait 0.7");
        Show("rank", """tap "Button: ToolTip" """);
        Back();
        game.Run($"drag 0.7 0.4 to 0.3 0.4 in 0.15\nwait 1\ntap \"{NextStep}\"\nwait 0.7");
        Show("prestige", """tap "Button:Prestige" """);
        game.Run("tap \"Button:Prestige\"\nwait 0.5");
        game.ConfirmIfAsked();
        Show("prestige taken", after: 1.2f);
        game.Run($"wait 4\ndrag 0.7 0.4 to 0.3 0.4 in 0.15\nwait 1\ntap \"{NextStep}\"\nwait 0.7");
        Show("evolution", """tap "Button:Prestige" """);
    }

    void Pick()
    {
        OpenMembers();
        Show("choice");
        Show("next", "drag 0.3 0.45 to 0.7 0.45", after: 2);
    }

    void Skills()
    {
        Play(Mabel);
        game.EnterOptions();
        Show("own", "tap \"Button: Review\"\nwait for \"Skill: attributeSkAim\"");
        Show("locked", """tap "Skill: attributeSkTempo" """);
        Show("one", "back\nwait 0.6\ntap \"Skill: attributeSkAim\"");
        Show("raised", $"tap \"{NextStep}\"");
        Back();
        Show("island's", """tap "Button: Tab BaseSkills" """);
    }

    /// <summary>Nothing is left to raise, and no screen may promise a next level.</summary>
    void Top()
    {
        Play(player =>
        {
            PreparedPlayers.Admiral(player);
            player.Give(Commodities.XP, 1_234_567);
            player.Give(Commodities.Gem, 1_234_567_890);
            player.Cards.First(card => card.FID.HasPrefix("barrackSquad")).Buffs = [BarrackCardDefinition.CardsPerBank];
        });
        Show("home", "wait 2");
        game.Tap(UIBuildersInfo.GetAddButton()!);
        Show("builders");
        Back();
        Select("buildingBootCamp", "Button:Research");
        Show("guards");
        Show("guard", """tap "Troop: attributeTroopRunner" """, after: 1.5f);
        Back(3);
        Show("boat", """tap "Button: Squad" """, after: 2);
        Show("member", """tap "Grid: Card 0" """, after: 3);
        game.Run("back\nwait 1\nback\nwait 1");
        game.EnterOptions();
        Show("captain");
        Show("skill", "tap \"Button: Review\"\nwait for \"Skill: attributeSkAim\"\ntap \"Skill: attributeSkAim\"");
    }

    void OpenMembers(params string[] steps)
    {
        Dispose();
        game = new MemberStage(steps, pictures: true, options: Frame, prepare: Speaking(
            player => player.Give("commodityPickSquad", steps.Length > 0 ? 0 : 2))).Game;
        game.Driver.Wait(1);
    }
}
