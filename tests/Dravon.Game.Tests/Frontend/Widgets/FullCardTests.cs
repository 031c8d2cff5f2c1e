using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class FullCardTests
{
    [Theory]
    [InlineData("squad0012_1_1", 0, 0.9f, 0)] // the first list and the last pair count
    [InlineData("squad0013_2_6", 2, 1, -30)]
    [InlineData("squad0014", 1, 1, 0)]
    [InlineData("squadX", 1, 1, 0)]
    public void The_tunables_choose_pose_size_and_turn(string card, int pose, float scale, float turn)
    {
        var tunables = new MetaConsts
        {
            SquadFullCard_ForcePose0 = [12],
            SquadFullCard_ForcePose2 = [12, 13],
            SquadFullCard_ForceReducedScale = [12, 80, 12, 90, 14],
            SquadFullCard_ForceRotation = [13, -30],
        };

        Assert.Equal((pose, scale, turn), XUIFullScreenCard.PoseOf(card, tunables));
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1080, 1920)]
    public void A_tile_opens_its_card_with_the_member_or_the_goods(int width, int height)
    {
        var options = PlayedGame.Sized(width, height);
        using var game = new PlayedGame(PreparedPlayers.Captain, pictures: true, options: options);
        game.WaitForFrontEnd();
        ModalGenericDialog.FetchDialog()!.InvokeDialog(
            "A gift", "", "Thanks", ["squad0003_2_7", "squad0030_1_1", "commodityGem:250", "commodityMedalRed:5"]);

        for (var card = 1; card <= 4; card++)
        {
            game.Loop.Step(20);
            game.Driver.Tap($"Card {card}");
            game.WaitUntil(() => ModalFullCardDialog.IsActive() && CardCamera().Enabled, "the card's model");
            game.Loop.Step(30);
            game.Driver.Screenshot($"kit-card{card}-{width}.png");

            var content = ModalFullCardDialog.FetchDialog()!.Host.Need("CardContent");
            Assert.False(Shines()); // as if it were won
            Assert.Equal(card <= 2, content.Below<SkinnedRenderer>() != null);
            Assert.Equal(card <= 2, content.Below(CharController.WeaponHand).Alive?.Below<Renderer>() != null);
            Assert.All(
                content.AllBelow<Renderer>(), part => Assert.Equal((int)Layers.User_BlueScreen, part.Host.Layer));
            game.Driver.Tap("Button: Close");
        }

        ModalFullCardDialog.InvokeAsync(game.Profile.SquadCards[0]);
        game.Loop.Step(3);
        Assert.True(Shines());
        game.Driver.Tap("Button: Close");

        game.Driver.Press("Card 1", MouseButton.Right);
        game.Loop.Step(3);
        Assert.True(ModalFullCardDialog.IsActive());
        game.Driver.Release(); // before its member has arrived
        game.Loop.Step(60);
        Assert.False(ModalFullCardDialog.IsActive() || CardCamera().Enabled);
        Assert.Empty(game.Problems);

        static bool Shines() => ModalFullCardDialog.FetchDialog()!.Host.Need("Grid: Rarity Effects")
            .AllBelow<TimelineController>().Any(light => light.Host.Active);

        static Camera CardCamera() => ModalFullCardDialog.FetchDialog()!.Host.Need<Camera>("Camera: CardCam");
    }

    [Fact]
    public void A_reward_counts_the_level_up_and_comes_back_from_below_another_card()
    {
        using var game = PlayedGame.Start();
        var page = KitGallery.Show("Card");
        var card = new XUIFullScreenCard();
        card.Bind(page);
        card.Populate(new() { FID = "squad0001_1_5" }, 2, 5, showCountPrompt: true);

        List<string?> counted = [];
        for (var step = 0; step < 70; step++)
        {
            game.Loop.Step();
            card.Update();
            counted.Add(page.Need<UITextBlock>("TextBlock: XP").Text);
        }

        Assert.Equal(["2/5", "3/5", "4/5", "5/5"], counted.Distinct());
        Assert.True(page.Need<UITextBlock>("TextBlock: UPGRADE AVAILABLE").GetIsVisibleInHierarchy());

        card.Push(new() { FID = Commodities.Gold, Value = 7 }, -1);
        Assert.True(card.Pop());
        Assert.Equal("x3", page.Need<UITextBlock>("TextBlock: CardCount").Text);
        Assert.False(card.Pop());
        game.Loop.Step(60);
        Assert.Empty(game.Problems);
    }
}
