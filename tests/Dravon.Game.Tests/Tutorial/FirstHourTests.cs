namespace Dravon.Game.Tests;

/// <summary>A new player's road, from the empty data folder to the first levelled members.</summary>
public sealed class FirstHourTests
{
    /// <summary>1 tries every place, and takes three times as long.</summary>
    const int MovesBetweenRestarts = 4;

    static readonly string[] Road =
    [
        "firstPlay", "buildTurretOnPath", "playMission2_1", "enterName_1", "upgradeTurret", "playMission3_1",
        "secondBuilder_1", "buildMine_1", "buildStorage_1", "playMissionD_1", "quests_1", "upgradeHQ_1", "playBootCamp_1",
        "upgradeSquad_1", "upgradeSquadB_1",
    ];

    static ProfileManager Profile => ProfileManager.Instance;

    static string[] Done => Array.FindAll(Road, TutorialEventManager.Instance.IsComplete);

    [Fact]
    public void The_hand_leads_from_the_first_landing_to_a_levelled_member()
    {
        using var game = new PlayedGame(tutorial: true);

        game.Run(File.ReadAllText(Path.Combine(Repository.Root, "tools", "tour.txt")));

        AssertArrived(game);
    }

    [Fact]
    public void Restarted_anywhere_on_the_way_the_game_repeats_nothing_that_was_done_and_leads_on()
    {
        using var game = PlayedGame.Start(tutorial: true);
        var novice = new Novice(game) { Fight = game.WinRaid };
        var (met, newMoves) = (new HashSet<string>(), 0);

        while (Done.Length < Road.Length)
        {
            novice.Move(() => Done.Length == Road.Length);
            Assert.True(novice.Diary.Count < 900, string.Join('\n', novice.Diary.TakeLast(20)));
            if (!met.Add($"{Done.Length} {novice.Diary[^1]}") || ++newMoves % MovesBetweenRestarts != 0)
                continue;

            var done = Done;
            game.Restart();
            Assert.Empty(done.Except(Done));
        }

        AssertArrived(game);
        Assert.Empty(novice.Hidden);
        Assert.All(["tut1", "tut2", "tut3", "tutD"], lesson => Assert.Equal(1, Profile.GetMissionStat(lesson)!.TotalWon));
    }

    /// <summary>The worst moment for a step: the server has the deed, and has not yet heard that the step is done.</summary>
    [Fact]
    public void Cut_off_as_any_step_ends_the_game_does_not_teach_it_again_and_leads_on()
    {
        using var game = PlayedGame.Start(tutorial: true);
        var novice = new Novice(game) { Fight = game.WinRaid };
        var cut = PowerCut.When(game, () => Done.Length);

        while (Done.Length < Road.Length || cut.HasCome)
        {
            novice.Move(() => cut.HasCome);
            Assert.True(novice.Diary.Count < 900, string.Join('\n', novice.Diary.TakeLast(20)));
            if (!cut.HasCome)
                continue;

            var done = Road[..cut.Reading];
            cut.Restart();
            game.Run("wait 3"); // in which all that is done need not be noticed: it may take a free builder
            Assert.DoesNotContain(TutorialEventManager.GetActiveTutorialID(), done);
            cut = PowerCut.When(game, () => Done.Length);
        }

        AssertArrived(game);
    }

    [Fact]
    public void Whoever_turns_away_from_the_first_building_is_led_back_and_then_on()
    {
        using var game = PlayedGame.Start(tutorial: true);
        var novice = new Novice(game) { Fight = game.WinRaid };

        novice.PlayUntil(() => novice.Diary is [.., "-> PanelBuild : buildingGunSprinkler_0"]);
        game.Run("tap \"Button: Map\"\nwait for \"Arrow\"");
        Assert.Equal("Button: Home", UITutorialArrow.TrackElementName());

        // The gun is finished while its panel is open.
        novice.PlayUntil(() => novice.Diary is [.., "-> Button:OK"]);
        game.Run("wait 1\nwait for \"Guide\"");
        Assert.Contains("buildTurretOnPath", Done);
        Assert.False(UIContextPanel.IsShowing());
    }

    [Fact]
    public void The_first_gun_is_brought_into_view_where_a_bigger_Town_Hut_offers_much_else()
    {
        using var game = PlayedGame.Start(player => player.Owns("buildingHQ_3", instead: "buildingHQ_1"), tutorial: true);
        var novice = new Novice(game) { Fight = game.WinRaid };

        novice.PlayUntil(() => novice.Diary is [.., "-> PanelBuild : buildingGunSprinkler_0"], mostMoves: 40);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Whoever_builds_something_else_is_neither_called_away_nor_left_with_it_selected()
    {
        using var game = PlayedGame.Start(tutorial: true, options: PlayedGame.Sized(1280, 720));
        var novice = new Novice(game) { Fight = game.WinRaid };
        novice.PlayUntil(() => novice.Diary is [.., "-> Button:Build"]);

        game.Run("wait for \"PanelBuild : buildingGunSprinkler_0\"\nwait 1");
        Assert.True(UITutorialArrow.IsDrawn);
        game.Driver.Wheel(-2, y: 0.25f);
        game.Driver.Wait(1);
        Assert.False(UITutorialArrow.IsDrawn); // the list cuts off the gun

        game.Edit(player => player.Holds(Commodities.Gold, 860));
        game.Run("""
            tap "Button:Decoration"
            wait 1
            tap "PanelBuild : buildingDecoFlag_0"
            wait 1.5
            """);
        Assert.False(UITutorialArrow.IsDrawn);

        game.Run("tap \"Button:OK\"\nwait for \"Guide\""); // the gun cannot be paid for any more
        Assert.False(UIGame.Instance.IsAnythingSelected());
        Assert.Empty(game.Problems);
    }

    static void AssertArrived(PlayedGame game)
    {
        Assert.Equal(Road, Done);
        Assert.Equal(("Mabel", 2, 2), (Profile.GetName(), Profile.GetHQLevel(), Profile.NumBuilders()));
        Assert.All(
            ["buildingGunSprinkler_2", "buildingGoldMine_1", "buildingGoldVault_1", "squad0001_1_2", "squad0002_1_2"],
            card => Assert.True(Profile.HasCard(card), card));
        Assert.Empty(game.Problems);
    }
}
