using Dravon.Server;
using static Dravon.ModalCardRewardDialog;

namespace Dravon.Game.Tests;

public sealed class RevealTests
{
    [Fact]
    public void Each_rarity_rises_in_its_own_light_and_a_second_reveal_waits_for_the_first()
    {
        string[] won = ["squad0001_1_1", "squad0011_1_1", "squad0021_1_1", "squad0026_1_1", "squad0031_1_1"];
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.LessonsDone(player);
                player.Grant(won[1..]);
            },
            pictures: true);
        game.WaitForFrontEnd();
        var (first, second) = (0, 0);
        InvokeAsync_Gacha("", RewardType.GachaPremium_Legendary, new() { FriendlyIDs = won }, showInterstitial: false, () => first++);
        game.WaitUntil(IsActive, "the reveal");
        var dialog = FetchDialog()!.Host;
        game.Driver.Wait(0.45f);
        game.Driver.Screenshot("reveal-chest.png");
        game.Driver.Tap("Button: Dismiss"); // too early

        for (var card = 0; card < won.Length; card++)
        {
            var stage = dialog.Transform.Parent!.Host.Need<TimelineController>("PF_HUD_CardRevealCrate");
            game.WaitUntil(() => stage.Time is > 1.55f and < 2, "the card's back");
            game.Driver.Screenshot($"reveal-{card}-back.png");
            game.WaitUntil(() => dialog.Need("CardReward").Active, "the card's face");
            game.Driver.Wait(0.6f);
            game.Driver.Screenshot($"reveal-{card}-face.png");
            Assert.Equal($"{won.Length - 1 - card}", dialog.Need<UITextBlock>("TextBlock: Chest Card Count").Text);
            if (card == 0)
            {
                InvokeAsync_Generic([new() { FID = Commodities.Gem, Value = 1 }], () => second++);
                game.Driver.Wait(1);
            }

            Assert.Equal((0, 0), (first, second));
            game.Driver.Tap("Button: Dismiss");
        }

        game.WaitUntil(() => first == 1, "its end");
        Assert.Equal(1, game.TapThroughReveal());
        game.Loop.Step(5);
        Assert.Equal((1, 1, false), (first, second, IsActive()));
        Assert.Contains(Camera.All, camera => camera.Name == "CameraUI3D" && camera.Enabled);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_card_that_is_closed_while_it_turns_does_not_stretch_what_the_next_one_shows()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.WaitForFrontEnd();
        Reveal();
        ForceDismissDialog();
        var face = Reveal();
        game.Driver.Wait(0.6f);
        var size = face.Need("CardContent").Transform.Child(0).WorldScale;
        Assert.Equal(size.Y, size.X, 0.01f);

        SceneObject Reveal()
        {
            InvokeAsync_Generic([new() { FID = Commodities.Gem, Value = 1 }], null);
            game.WaitUntil(() => IsActive() && FetchDialog()!.Host.Need("CardReward").Active, "the card's face");
            return FetchDialog()!.Host.Need("CardReward");
        }
    }

    [Theory]
    [InlineData("0.5 0.5")]
    [InlineData("0.4 0.7")] // nor does a hand that moves: it has not asked for the first card
    public void Clicks_on_the_back_of_a_card_do_not_take_it_away_before_its_face_is_seen(string second)
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.WaitForFrontEnd();
        InvokeAsync_Generic([new() { FID = Commodities.Gold, Value = 1 }], null);
        game.WaitUntil(IsActive, "the reveal");
        var stage = FetchDialog()!.Host.Transform.Parent!.Host.Need<TimelineController>("PF_HUD_CardRevealCrate");
        game.WaitUntil(() => stage.Time > 1.95f, "the card's back");
        game.Run($"tap 0.5 0.5\nwait 0.5\ntap {second}");
        Assert.True(IsActive());

        game.Run($"wait 0.6\ntap {second}");
        game.WaitUntil(() => !IsActive(), "its end");
    }

    [Fact]
    public void Who_clicks_on_through_the_cards_starts_no_raid_from_the_map_below()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.WaitForFrontEnd();
        game.OnTheMap().Driver.WaitFor("Button:Attack");
        game.Driver.Wait(1); // until its sign stands still
        var raid = Driver.Locate!("Button:Attack")!.Value.Center / new Vector2(Window.Width, Window.Height);
        InvokeAsync_Generic([new() { FID = Commodities.Gem, Value = 1 }], null);
        game.WaitUntil(IsActive, "the reveal");

        for (var (more, clicks) = (3, 0); more > 0; more -= IsActive() ? 0 : 1)
        {
            Assert.InRange(clicks++, 0, 12); // who does not pause gets through as well
            game.Driver.Tap(raid.X, raid.Y);
            game.Driver.Wait(0.6f);
        }

        game.Driver.Wait(3); // the way there would take its time
        Assert.Equal(MenuModes.Archipelago, MenuController.GetMode());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // as after a server's error: whoever waits for the reveal must not hold the restart up
    public void The_member_won_in_a_raid_is_revealed_on_the_way_back(bool restarts)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.MissionStat("isle01").BeginStage(1);
        });
        game.StartMission("isle01");
        while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.Loop.Step();

        game.LeaveResults(untilReveal: true);

        var dialog = FetchDialog()!.Host;
        game.WaitUntil(dialog.Need<UITextBlock>("TextBlock: NEW CARD UNLOCKED").GetIsVisibleInHierarchy, "the member");
        if (restarts)
            ServerErrorHandler.ForceRestart();
        else
            game.TapThroughReveal();

        game.WaitForFrontEnd();
        Assert.False(IsActive());
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_raid_from_the_map_ends_on_the_map_and_its_prize_is_shown_once(bool isDouble)
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Captain(player);
                player.MissionStat("isle01").BeginStage(1); // pays a rare pack
                player.Remove(player.Cards.Single(card => card.FID.HasPrefix("squad0011")));
                player.Remove(player.Cards.Single(card => card.FID.HasPrefix("squad0012")));
                if (isDouble)
                    player.Grant(Enumerable.Range(11, 15).Select(number => $"squad{number:D4}_1_1"));
            },
            pictures: true);
        game.OnTheMap().Inspect("isle01");
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        game.EndWithNextReply("squad0002"); // a training ends meanwhile, and is no prize
        while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.Loop.Step();

        game.LeaveResults(untilReveal: true);
        var face = FetchDialog()!.Host.Need("CardReward");
        game.WaitUntil(() => face.Active, "the prize");
        game.Driver.Wait(1.5f);
        game.Driver.Screenshot(isDouble ? "raid-double.png" : "raid-member.png");
        string[] amounts = isDouble ? ["60", "352"] : [""];
        Assert.Contains(face.Need<UITextBlock>("TextBlock: Commodity").Text, amounts);
        Assert.Equal(isDouble, face.Need<UITextBlock>("TextBlock: Double").Text is not (null or ""));
        Assert.Equal(1, game.TapThroughReveal());
        game.WaitForScreen(MenuModes.Archipelago);

        // A second reveal would keep either screen from opening.
        game.GoHome();
        game.OnTheMap().Driver.Wait(1);
        Assert.False(IsActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Rewards_of_one_member_count_on_from_each_other_and_what_cannot_be_shown_is_left_out()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.WaitForFrontEnd();

        var items = CardItem.Build(new MetaVeryRawRewards
        {
            FriendlyIDs =
                ["squad0001_1_1:2", "commodityGem:5", "squad0031_1_1", "commodityXP:9", "nonsense", "squad0001_1_1:0"],
        });
        Assert.Equal([(4, 7), (-1, -1), (7, 8)], items.Select(item => (item.OldCount, item.NewCount)));
        Assert.Equal((5, CardRarity.Legendary), (items[1].Card.Value, items[1].Rarity));
    }

    [Fact]
    public void A_brag_moves_on_and_blocks_the_next_for_a_while()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Record.CartelUID = new("c1");
        });
        game.WaitForFrontEnd();
        InvokeAsync_Gacha("", RewardType.GachaFree, new() { FriendlyIDs = ["commodityGem:5", "commodityGold:7"] }, false, null);

        game.Driver.WaitFor("Button: Brag");
        game.Driver.Wait(0.5f);
        game.Driver.Tap("Button: Brag");
        var button = FetchDialog()!.Host.Need("Button: Brag");
        game.WaitUntil(() => !button.ActiveInHierarchy, "the next card");
        game.WaitUntil(() => button.ActiveInHierarchy, "its button");
        game.Loop.Step();
        Assert.StartsWith("Tell the cartel\nin 59m", button.Need<UITextBlock>("TextBlock").Text);
        Assert.Equal(
            ["CARTELMESSAGE_Brag_Mission", "commodityGem:5", "", "isle"],
            BragMessage(RewardType.Mission, new() { FID = Commodities.Gem, Value = 5 }, ["", "isle"], "no such key"));
    }

    [Fact]
    public void A_full_card_is_swiped_round_its_list_and_a_burning_one_closes_by_itself()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true);
        game.WaitForFrontEnd();
        var cards = ProfileManager.Instance.SquadCards;
        MetaID? last = null;
        ModalFullCardDialog.InvokeAsync(
            cards[0], id => last = id, swipeSortedCardList: [.. cards.Select(card => card.IID)]);
        game.Driver.WaitFor("Button: Close");

        game.Driver.Drag(new Vector2(0.5f, 0.5f), new Vector2(0.6f, 0.5f), seconds: 1); // neither a tap nor a swipe
        game.Driver.Press(0.3f, 0.5f);
        game.Driver.Move(0.6f, 0.5f);
        game.Driver.Screenshot("card-swiped.png");
        game.Driver.Release();
        game.Driver.Wait(0.5f);
        Assert.True(ModalFullCardDialog.IsActive());
        game.Driver.Tap("Button: Close");
        Assert.Equal(cards[^1].IID, last);

        ModalFullCardDialog.InvokeAsync(cards[0], doBurnEffect: true);
        game.Driver.Wait(0.8f);
        game.Driver.Screenshot("card-burning.png");
        Assert.True(ModalFullCardDialog.IsActive());
        game.Driver.Wait(0.5f);
        Assert.False(ModalFullCardDialog.IsActive());
        Assert.Empty(game.Problems);
    }
}
