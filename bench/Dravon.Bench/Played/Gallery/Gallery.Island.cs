using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

// From the first start on, and what is done on the home island.
sealed partial class Gallery
{
    void Start()
    {
        game = new PlayedGame(Speaking(), pictures: true, tutorial: true, options: Frame);
        Show("logo", after: 0.45f);
        game.WaitUntil(() => SplashScreen.Instance.ProgressBarCurrent > 0.5f, "half the bar");
        Show("bar", after: 0);
        SplashScreen.Instance.SetProgressBarStage(SplashScreen.ProgressStage.PatchUpdate);
        Show("installing", after: 0);
        game.WaitUntil(() => Window.SpinnerPlace != null, "the loading screen");
        Show("loading", after: 0);
    }

    void Lessons()
    {
        game = new PlayedGame(Speaking(), pictures: true, tutorial: true, options: Frame);
        game.WaitForMission();
        FollowHand(() => TutorialEventManager.Instance.IsComplete("upgradeSquadB_1"));
    }

    /// <summary>What the hand points at later.</summary>
    void Hints()
    {
        string[] steps =
        [
            "pierPVPUnlock", "collectLoot", "collectBarge", "bargesFull", "promoteSquad_1", "joinClan", "playAdvBootCamp_1",
            "freeGems", "pvpShip", "equipSquad",
        ];
        foreach (var step in steps)
        {
            Play(LessonSteps.WithOpen(step, player => LessonSteps.Prepare(player, step)), tutorial: true);
            FollowHand(() => TutorialEventManager.Instance.IsComplete(step) || PlayedGame.MissionIsOpen, step);
        }

        foreach (var remind in (Func<bool>[])[TutorialDialog.DoGachaNag, TutorialDialog.DoInboxNag])
        {
            Play(player =>
            {
                LessonSteps.Junior(player);
                Inbox.Of(player).Welcome(player);
            }, tutorial: true);
            game.Driver.Wait(2);
            remind();
            FollowHand(() => !Lesson.IsOneGiven, remind.Method.Name);
        }
    }

    /// <summary>Takes a picture of each page, and of each thing that the hand points at.</summary>
    void FollowHand(Func<bool> done, string lesson = "")
    {
        var novice = new Novice(game) { Fight = game.WinRaid };
        HashSet<string> seen = [];
        for (var idle = 0; !done() && idle < 80; idle++)
        {
            if (game.Driver.Sees("Guide") && seen.Add(SceneObject.All<TutorialDialog>(inactive: false)[0].PageText))
            {
                Show($"{lesson} words".Trim(), after: 0.5f);
            }
            else if (TextEntry.Current != null)
            {
                Show("name", after: 0.3f);
            }
            else if (game.Driver.Sees("Arrow") && seen.Add(UITutorialArrow.TrackElementName()))
            {
                Show($"{lesson} hand".Trim(), after: 0.5f);
                var passing = UITutorialArrow.DropElement() == null ? "" : " while it drags";
                foreach (var words in Novice.HiddenByHand())
                    Console.Error.WriteLine($"{language}, {visit}-{number:D2}: the hand covers \"{words}\"{passing}");
            }

            if (novice.TryToMove())
                idle = 0;
            else
                game.Driver.Wait(0.25f);
        }
    }

    void Home()
    {
        Play(Mabel);
        Show("captain");
        Show("goods", """tap "PF_Currency:commodityGold" """);
        Back();
        Show("hut", """tap "Building:HQ" """);
        Show("hut info", """tap "Button:Info" """);
        Back();
        Show("upgrade", """tap "Button:Upgrade" """);
        Back(2);
        Show("quit", "back");
        Play(PreparedPlayers.Veteran);
        Show("veteran", "wait 2");
        Show("far", "wheel -12");
        Show("near", "wheel 24");
    }

    void Locked()
    {
        Play(player => PreparedPlayers.FinishTutorial(player));
        Show("new player");
        Show("squad", """tap "Button: Squad" """);
        Show("packs", """tap "Button: Gacha" """);
        Show("ranks", """tap "Button: Leaderboards" """);
        Show("map", """tap "Button: Map" """);
        Play(player => PreparedPlayers.FinishTutorial(player));
        Show("chat", """tap "Button: Chat" """);
    }

    void Building()
    {
        Play(player =>
        {
            PreparedPlayers.FinishTutorial(player);
            player.Holds(Commodities.Gold, 1000).Holds(Commodities.Gem, 900).Owns("buildingHQ_3", instead: "buildingHQ_1");
        });
        game.Run("tap \"Button:Build\"\nwait 0.7");
        foreach (var type in (string[])["Economy", "Defence", "Support", "Decoration"])
            Show(type.ToLowerInvariant(), $"tap \"Button:{type}\"");
        Show("placing", "tap \"Button:Economy\"\nwait 1.2\ntap \"PanelBuild : buildingGoldMine_0\"\nwait for \"Button:OK\"");
        Show("under construction", "tap \"Button:OK\"\nwait for \"Button:FinishNow\"");
        Show("done", "wait for \"Button:Upgrade\"");
        Show("bubbles", "back\nwait 3\nskip 30m\nwait 3");
        Show("palm", """tap "Placement:Palm" """);
        Show("clear", """tap "Button:Remove" """);
        Back(2);
        Play(player =>
        {
            PreparedPlayers.FinishTutorial(player);
            player.Holds(Commodities.LandDeed, 2);
        });
        game.WaitUntil(() => UIGame.Instance.Mode == UIGame.InputMode.Locked, "new land");
        Show("new land", after: 2.5f);
    }

    void Builders()
    {
        Play(player =>
        {
            PreparedPlayers.FinishTutorial(player);
            player.Holds(Commodities.Gem, 500).Holds(Commodities.Gold, 40)
                .Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromHours(1));
        });
        Show("busy", """tap "Building:HQ" """);
        UIFinishNowDialog.Show();
        Show("finish now");
        Back(2);
        Show("hire", "tap \"Placement:Palm\"\nwait 0.6\ntap \"Button:Remove\"\nwait 0.6\ntap \"Button:Remove\"");
        game.Run("tap \"UI Purchase Button\"\nwait 1");
        if (ModalPurchaseConfirmationDialog.IsShowing())
            Show("sure", after: 0);
        game.ConfirmIfAsked();
        Show("shortfall");
    }

    void Defences()
    {
        Play(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Grant(["attributeTurRed_1", "attributeTurBlue_1", "attributeHQMechCrab_1"]);
            player.Owns("buildingBunkerVcle_2", instead: "buildingBootCamp_8").Grant(["attributeVehBuggy_1"]);
            player.Owns("buildingBoostGuard_4", instead: "buildingGuardWave_8").FindByFID("buildingBoostGuard_4")!.Buffs = [0];
        });
        Select("buildingHQ", "Button:HQDefence");
        Show("hut");
        Show("gun", "tap \"Button: Turret0\"\nwait 0.3\ntap \"Choice:attributeTurRed\"");
        Show("armed", """tap "Button:Confirm" """, after: 1.5f);
        Show("mech", "tap \"Button: HQ\"\nwait 0.3\ntap \"Choice:attributeHQMechCrab\"");
        game.Run("tap \"Button:Confirm\"\nwait 1.5");
        Show("home", "back\nwait 1");
        Select("buildingBunkerVcle", "Button:Rearm");
        Show("garage");
        Back(2);
        Select("buildingBoost", "Button:Booster");
        Show("booster");
    }

    void Reloading()
    {
        Play(player =>
        {
            PreparedPlayers.Veteran(player);
            foreach (var (place, gun) in player.Cards.Where(card => card.FID.HasPrefix("buildingGun")).Index())
                gun.AA = [place == 0 ? 40 : 0];
            player.Cards.First(card => card.FID.HasPrefix("buildingMinefield")).AA = [0];
        });
        Select("buildingGun", null);
        Show("empty gun");
        Show("gun", """tap "Button:Rearm" """);
        Show("all guns", "back\nwait 0.8\ntap \"Button:RearmAll\"");
        Back(2);
        Select("buildingMinefield", null);
        UIRearmDialog.Show();
        Show("mines");
    }

    void Research()
    {
        Play(player =>
        {
            PreparedPlayers.FinishTutorial(player);
            HomeScreen.Build(player.Holds(Commodities.Gem, 500).Holds(Commodities.Elixir, 5000), "buildingBootCamp_2", 8, 11);
            player.Owns("attributeTroopRunner_2");
        });
        Select("buildingBootCamp", "Button:Research");
        Show("guards");
        Show("locked", """tap "Troop: attributeTroopBomber" """, after: 1.5f);
        Show("guard", "back\nwait 0.8\ntap \"Troop: attributeTroopRunner\"", after: 1.5f);
        Show("running", """tap "Button:Upgrade" """, after: 2);
        Show("time", """tap "Troop: attributeTroopRunner" """, after: 1.5f);

        Play(player =>
        {
            PreparedPlayers.FinishTutorial(player);
            HomeScreen.Build(player.Holds(Commodities.Gem, 500).Holds(Commodities.Elixir, 5000), "buildingWarFactory_2", 8, 11);
            player.Owns("attributeVehBuggy_1", upgradeLeft: TimeSpan.FromMinutes(30)).Owns("attributeHQMechCrab_0");
        });
        Select("buildingWarFactory", "Button:Research");
        Show("machines");
        Show("machine", """tap "Troop: attributeHQMechCrab" """, after: 1.5f);
        Show("busy", """tap "Button:Upgrade" """);

        Play(player =>
        {
            PreparedPlayers.FinishTutorial(player);
            HomeScreen.Build(player, "buildingBlocker_1", 8, 11);
            player.Owns("squad0005_1_1").Owns("squad0006_1_1");
        });
        Select("buildingBlocker", null);
        Show("blocker");
        Show("blocker's member", """tap "UI Small Squad Card" """, after: 1.5f);
    }

    void Layouts()
    {
        Play(Mabel);
        Show("choice", "tap \"Button:EditLayout\"\nwait for \"Button:CopyLayout\"");
        Show("copy", """tap "Button:CopyLayout" """);
        game.Run("tap \"Button:CancelCopyLayout\"\nwait 0.5\ntap \"Layout:layout2\"\ntap \"Button:EditThisLayout\"\nwait 2");
        Show("editing");
        Show("looks", """tap "Button: Theme" """);
        Back();
        Show("clear", "wait 1\ntap \"Button: RemoveAll\"", after: 0.6f);
        Show("cleared", """tap "Button: Action" """, after: 2.5f);
        Show("finish", """tap "Button: Finish" """, after: 0.6f);
    }

    /// <param name="button">Of the panel that opens below the building.</param>
    void Select(string building, string? button)
    {
        var card = game.Player.Cards(CardTypes.Building).First(card => card.FID.HasPrefix(building));
        UIGame.Instance.ShowSelection(LevelBuilder.Instance.GetGridCell(card)!);
        game.Run(button == null ? "wait 1" : $"wait 0.8\ntap \"{button}\"\nwait 0.5");
    }
}
