using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class QuestTests
{
    static string? Description => UIQuestPanel.Instance.Host.Need<UITextBlock>("Text:Quest").Text;

    [Fact]
    public void A_quest_shows_its_progress_leads_to_its_building_and_pays_once()
    {
        using var game = PlayedGame.Start(
            player => player.Grant(["commodityTutorial:4", "commodityGold:5000"]), pictures: true);
        game.WaitForFrontEnd();
        game.Driver.Tap("Button:Quest");
        game.WaitUntil(() => QuestManager.Instance.QuestCollected("q01") && MenuController.IsFreeForInput, "the first");
        game.Driver.Wait(0.4f);
        game.Driver.Screenshot("quest-collected.png");
        Assert.Equal("Raise the Town Hut to level 2. (1/2)", Description);

        game.Driver.Tap("Button:Quest");
        game.WaitUntil(() => SceneObject.First<UIUpgradeDialog>() != null, "the Town Hut's upgrade");
        game.Driver.Wait(1);
        game.Driver.Back();
        game.Driver.Wait(1);
        var hut = game.Player.FindCard("buildingHQ_1")!;
        ProfileManager.Instance.RequestLevelUp(hut.IID, 1, immediate: true);
        game.WaitUntil(() => Description == TextManager.Msg("QUEST_Complete"), "the quest to be done");
        game.Driver.Wait(1);
        if (ModalLevelUpAnimationDialog.FetchDialog().Alive is { Showing: true })
            game.Driver.Tap("Button: Continue");

        game.Driver.WaitFor("Button:Quest");
        game.Driver.Screenshot("quest-done.png");
        var gems = game.Player.Commodity(Commodities.Gem);
        game.Driver.Tap("Button:Quest");
        game.WaitUntil(() => QuestManager.Instance.QuestCollected("q02"), "the reward");
        game.Restart();
        game.WaitForFrontEnd();

        Assert.Equal(gems + 10, game.Player.Commodity(Commodities.Gem));
        Assert.Equal(TextManager.Msg("QUEST_Desc_q03"), Description);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_quest_that_was_done_at_home_comes_first_at_once()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Owns("buildingHQ_9", instead: "buildingHQ_2");
            player.FindByFID(QuestItem.Logbook)!.Collection =
                [.. player.Data.Quests.Select(quest => quest.UID).TakeWhile(uid => uid != "q41")];
        });
        game.WaitForFrontEnd();
        Assert.Equal(TextManager.Msg("QUEST_Desc_q21"), Description); // the next Town Hut is not asked for yet

        game.Edit(player => player.Owns("buildingHQ_10", instead: "buildingHQ_9"));
        game.WaitUntil(() => Description?.Contains("(10/10)", StringComparison.Ordinal) == true, "the Town Hut's quest", 5);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Progress_stops_at_the_goal() => Assert.Equal(
        "Pumps: 4. Huts: 2/2. Wins: 0/10.",
        UIQuestPanel.FillIn("Pumps: <pumps>. Huts: <huts>/2. Wins: <wins>/10.", new() { ["pumps"] = 4, ["huts"] = 4 }));

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // then medals come instead
    public void A_quest_that_pays_a_pack_reveals_what_was_in_it(bool ownsAll)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            if (ownsAll)
            {
                player.Grant([.. player.Data.Definitions.CardDefinitions<SquadCardDefinition>()
                    .Where(step => step.Level == 1).Select(step => step.FriendlyID)]);
            }

            player.Grant(["commodityWinBattle:1"]);
            player.FindByFID(QuestItem.Logbook)!.Collection =
                [.. player.Data.Quests.Take(14).Select(quest => quest.UID)];
        });
        game.WaitForFrontEnd();
        game.Driver.Tap("Button:Quest");

        Assert.Equal(1, game.TapThroughReveal());
        Assert.Equal(TextManager.Msg("QUEST_Desc_q16"), Description);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("q05")]
    [InlineData("q06")]
    [InlineData("q12")]
    [InlineData("q19")]
    [InlineData("q21")]
    public void An_open_quest_leads_to_where_it_is_done(string uid)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.MissionStat("isle01").TotalWon = 1;
            player.FindByFID(QuestItem.Logbook)!.Collection =
                [.. player.Data.Quests.Select(quest => quest.UID).TakeWhile(earlier => earlier != uid)];
        });
        game.WaitForFrontEnd();
        game.Driver.Tap("Button:Quest");
        game.Driver.Wait(3);
        Assert.True(uid switch
        {
            "q05" => UIBuildDialog.IsShowing() && UIBuildDialog.GetBuildingType() == "Support",
            "q06" => SceneObject.First<ModalMissionPopupDialog>() != null,
            "q12" => MenuController.GetMode() == MenuModes.Archipelago,
            "q21" => ModalLeftStripDialog.IsChatWindowActive(),
            _ => SceneObject.First<ModalToolTipDialog>() != null,
        });
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_quest_for_places_finds_the_last_cloud_among_the_islands()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            var sea = player.Card(MiscCards.Uncovered);
            var cells = sea.X!.Zip(sea.Y!).Where(cell => cell != (11, 6) && (cell.Second != 14 || cell.First > 7)).ToArray();
            (sea.X, sea.Y) = ([.. cells.Select(cell => cell.First)], [.. cells.Select(cell => cell.Second)]);
            player.FindByFID(QuestItem.Logbook)!.Collection =
                [.. player.Data.Quests.Select(quest => quest.UID).Where(quest => quest != "q56")];
        });
        game.OnTheMap();
        game.Driver.Wheel(-12);
        game.Driver.Wait(1);
        Assert.False(TellsPrice());

        game.Driver.Tap("Button: Home");
        game.Driver.Tap("Button:Quest");
        game.WaitUntil(TellsPrice, "the price");
        Assert.Empty(game.Problems);

        static bool TellsPrice() =>
            SceneObject.Named("Plot:Cell_06_11").Alive?.Need<UIElement>("Words").Scale.X == 1;
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(720, 1280)]
    public void A_quest_for_victories_over_captains_shows_the_ship_that_finds_them_and_pays_for_no_search(int width, int height)
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Explorer(player);
                player.FindByFID(QuestItem.Logbook)!.Collection =
                    [.. player.Data.Quests.Select(quest => quest.UID).Where(quest => quest != "q49")];
            },
            pictures: true, options: PlayedGame.Sized(width, height));
        game.OnTheMap();
        game.Run("drag 0.5 0.8 to 0.5 0.2\ndrag 0.5 0.8 to 0.5 0.2\nwait 1");
        Assert.False(game.Driver.Sees("Plot:PVP"));

        game.Driver.Tap("Button: Home");
        var gold = game.Player.Commodity(Commodities.Gold);
        game.Driver.Tap("Button:Quest");
        game.Driver.WaitFor("Plot:PVP");
        game.Driver.Wait(2);
        game.Driver.Screenshot($"quest-rivals-{height}.png");
        Assert.Equal((MenuModes.Archipelago, gold), (MenuController.GetMode(), game.Player.Commodity(Commodities.Gold)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Achievements_of_quests_collected_earlier_are_reported_once_the_services_answer()
    {
        using var game = PlayedGame.Start();
        game.WaitUntil(game.Profile.IsProfileSecured, "the automatic sign-in");
        game.Driver.Wait(1);
        var (quests, services) = (QuestManager.Instance, QORVessaSocialHelper.Instance.Platform);
        game.Player.FindCard(QuestItem.Logbook)!.Collection = ["q01"];

        foreach (var fails in (bool[])[true, false])
        {
            services.Fails = fails;
            quests.TryCheckMissingQuestAchievements();
            game.Driver.Wait(3);
            Assert.Equal(
                fails ? (0, 0) : (100, 1), ((int)services.ProgressOf("ropes"), PlayerPrefsHelper.ReadInt("QuestLen")));
        }
    }

    [Fact]
    public void A_level_up_plays_at_home_and_leads_to_the_skills()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.LessonsDone(player);
                player.Give(Commodities.XP, 550);
            },
            pictures: true);
        game.Driver.WaitFor("Button: Continue");
        game.Driver.Wait(0.5f);
        game.Driver.Screenshot("level-up.png");
        var dialog = ModalLevelUpAnimationDialog.FetchDialog()!;
        Assert.Equal("5", dialog.Host.Need<UITextBlock>("TextBlock:LevelNumber").Text);
        Assert.Equal("2", dialog.Host.Need<UITextBlock>("Text:HeroPoints").Text);
        Assert.Equal("10", dialog.Host.Need<UITextBlock>("Text:Gems").Text);

        game.Driver.Wait(0.5f);
        game.Driver.Tap(0.5f, 0.95f);
        game.Driver.Wait(1);
        Assert.True(dialog.IsOpen); // a stray tap leaves it to be read

        game.Driver.Wait(0.5f);
        game.Driver.Tap(0.5f, 0.95f);
        game.Driver.Tap(0.5f, 0.95f);
        game.WaitUntil(
            () => MenuController.GetMode() == MenuModes.Attributes && MenuController.IsFreeForInput, "the skills");

        ModalLockedAreaDialog.InvokeAsync("Cartels", "Sail together.", "Opens at level", 8, "Clan");
        game.Driver.Wait(1.2f);
        game.Driver.Screenshot("locked-area.png");
        game.Driver.Tap("Button: Continue");
        game.WaitUntil(() => !UIRoot.IsModalActive(), "the screen");
        Assert.Empty(game.Problems);
    }
}
