using static Dravon.XUIPurchaseButton;

namespace Dravon.Game.Tests;

/// <summary>A purchase button in the running game, and what the player is asked on the way to its handler.</summary>
public sealed class PurchaseTests : IDisposable
{
    readonly PlayedGame game =
        PlayedGame.Start(player => player.Holds(Commodities.Gold, 40).Holds(Commodities.Gem, 60));

    readonly XUIPurchaseButton button = new();
    readonly List<string> story = [];

    public PurchaseTests()
    {
        game.Loop.Step(60);
        button.Bind(
            KitGallery.Show("Upgrade").Need<UIButton>("Upgrade"),
            _ => story.Add("buy"), _ => story.Add("pre"), _ => story.Add("convert"), _ => story.Add("cancel"));
        button.AddButtonHandlers();
    }

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData("commodityGem:39", "", "buy")]
    [InlineData("commodityGem:40", "Button: Purchase", "pre buy")] // the tunables ask from 40 on
    [InlineData("commodityGem:40", "back", "pre cancel")]
    [InlineData("commodityGold:40", "", "buy")]
    [InlineData("commodityGold:340", "Button: Purchase", "convert buy")]
    [InlineData("commodityGold:340", "back", "convert cancel")]
    [InlineData("commodityGold:9000000", "Button: Purchase,Button: Action", "convert cancel")] // on to the shop
    [InlineData("commodityGem:61", "Button: Action", "pre")]
    [InlineData("commodityGem:61", "Button: Action2", "cancel")]
    [InlineData("commodityTicket:9", "Button: Action", "cancel")] // gems cannot buy it
    [InlineData("commodityViewAd", "", "buy")]
    public void A_price_is_checked_and_confirmed_before_it_is_paid(string price, string answers, string expected)
    {
        button.PopulateForCommodity(CommodityAmount.Parse(price), "Upgrade");

        Answer($"Upgrade,{answers}");

        Assert.Equal(expected, string.Join(' ', story));
    }

    [Theory]
    [InlineData("commodityGem:9", "", "buy")]
    [InlineData("commodityGem:10", "back", "")]
    [InlineData("commodityGem:10", "Button: Purchase", "buy")]
    [InlineData("commodityGold:4000", "back", "")]
    public void What_is_easily_bought_by_mistake_is_asked_about_before_smaller_sums(
        string price, string answers, string expected)
    {
        game.Edit(player => player.Holds(Commodities.Gold, 100_000));
        var finishNow = new XUIPurchaseButton { AsksSooner = true };
        finishNow.Bind(button.GetButton().GetUIButton(), _ => story.Add("buy"));
        finishNow.AddButtonHandlers();
        finishNow.PopulateForCommodity(CommodityAmount.Parse(price));

        Answer($"Upgrade,{answers}");

        Assert.Equal(expected, string.Join(' ', story));
    }

    [Theory]
    [InlineData("commodityGem:40")]
    [InlineData("commodityGold:340")]
    public void A_hurried_second_click_does_not_agree_to_what_has_come_up_under_it(string price)
    {
        button.PopulateForCommodity(CommodityAmount.Parse(price), "Upgrade");
        Answer("Upgrade");
        game.Driver.WaitFor("Button: Purchase");
        var yes = UILocator.Locate("Button: Purchase")!.Value.Center;
        Answer("back,Upgrade");

        game.Driver.TapAt(yes);
        Assert.DoesNotContain("buy", story);
        Answer("Button: Purchase");
        Assert.Contains("buy", story);
    }

    [Theory]
    [InlineData(0.3f)]
    [InlineData(0.6f)]
    [InlineData(0.7f)]
    public void Who_clicks_on_at_one_place_agrees_only_after_a_pause(float seconds)
    {
        var yes = AskUnder(pointer: null);
        for (var i = 0; i < 5; i++)
        {
            game.Driver.TapAt(yes);
            game.Driver.Wait(seconds - 0.05f);
        }

        Assert.Empty(story);
        game.Driver.Wait(Input.FirstMoment);
        game.Driver.TapAt(yes);
        Assert.Equal(["yes"], story);
    }

    [Fact]
    public void Who_has_moved_the_pointer_to_the_answer_hardly_waits()
    {
        var yes = AskUnder(pointer: Vector2.One);
        game.Driver.Wait(0.6f);
        game.Driver.TapAt(yes);
        Assert.Empty(story);

        game.Driver.Wait(0.5f);
        game.Driver.TapAt(yes);
        Assert.Equal(["yes"], story);
    }

    [Fact]
    public void A_question_can_be_closed_in_its_first_moment()
    {
        button.PopulateForCommodity(CommodityAmount.Gems(40), "Upgrade");
        Answer("Upgrade");
        Assert.False(game.Driver.Sees("Button: Purchase"));
        game.Driver.Tap("Button: Close");
        game.Loop.Step(15);
        Assert.Equal(["pre", "cancel"], story);
    }

    [Fact]
    public void A_prompt_calls_back_when_it_has_faded_out_and_a_list_when_it_is_tapped()
    {
        var prompt = ModalPurchasePromptDialog.FetchDialog()!;
        prompt.SetActionHandler(_ => story.Add($"paid, modal: {prompt.Get<UIRoot>()!.Modal}"));
        prompt.InvokeDialogForCommodity("Busy", "Finish?", CommodityAmount.Gems(55), "Finish");
        Answer("Button: Purchase,Button: Purchase"); // its own, then that of the confirmation

        var offer = new ModalPurchaseListDialog.PurchaseItem
        {
            GoPanel = Packaged.Load<SceneObject>("Assets/Interface/Widgets/PurchasePanel"),
            Price = CommodityAmount.Gems(5),
            PurchaseUID = "bunk",
            OnPurchase = story.Add,
        };
        ModalPurchaseListDialog.InvokeAsync([offer], addSeparators: true, "Barracks", () => story.Add("closed"));
        Answer("UI Purchase Button");

        Assert.Equal(["paid, modal: False", "bunk", "closed"], story);
    }

    [Fact]
    public void A_price_does_not_turn_red_as_it_is_paid()
    {
        var gold = new CommodityAmount(Commodities.Gold, 40);
        PromptForConfirmation(CommodityAmount.Gems(40), Pay, onCancel: null, alongside: [gold]);
        Answer("");
        game.Loop.Step(30);
        var sheet = ModalPurchaseConfirmationDialog.FetchDialog()!;
        var price = sheet.Host.AllBelow<UICommodityAmount>().First(amount => amount.Commodity == gold);

        game.Driver.Tap("Button: Purchase");
        while (sheet.Showing)
        {
            Assert.NotEqual(0, price.Host.Need<UITextBlock>("TextBlock:Amount").FontColour.G, 0.5f);
            game.Loop.Step();
        }

        Assert.Equal(0, GetLiveCommodityValue(Commodities.Gold));

        void Pay()
        {
            game.Server.Edit(game.Profile.GetUID(), player => player.Holds(Commodities.Gold, 0));
            game.Profile.RequestProfile(_ => { });
        }
    }

    [Fact]
    public void A_spend_on_its_way_takes_the_goods_there_are_and_gems_for_the_rest()
    {
        PushLaggedCommodity(new(Commodities.Gold, 1040));

        Assert.Equal(0, GetLiveCommodityValue(Commodities.Gold));
        Assert.Equal(60 - MetaConstsManager.GoldToHard(1000), GetLiveCommodityValue(Commodities.Gem));
    }

    [Fact]
    public void An_offer_that_cannot_be_shown_gives_the_screen_back()
    {
        bool? failed = null;
        MenuMode_Helpers.PresentOffer("noSuchOffer", error => failed = error);
        game.WaitUntil(() => failed != null && PlayedGame.FrontEndIsOpen, "the screen");

        Assert.True(failed);
        button.PopulateForCommodity(CommodityAmount.Gems(1));
        Answer("Upgrade");
        Assert.Equal(["buy"], story);
    }

    /// <param name="pointer">Where it is when the question comes up; by default where the answer will be.</param>
    /// <returns>Where the answer is.</returns>
    Vector2 AskUnder(Vector2? pointer)
    {
        Ask();
        game.Driver.WaitFor("Button: Purchase");
        var yes = UILocator.Locate("Button: Purchase")!.Value.Center;
        Answer("back");
        Input.SimulateMouse(pointer ?? yes);
        game.Loop.Step();
        Ask();
        return yes;

        void Ask() => PromptForConfirmation(CommodityAmount.Gems(40), () => story.Add("yes"), onCancel: null);
    }

    void Answer(string names)
    {
        foreach (var name in names.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            game.Loop.Step(30);
            if (name == "back")
                game.Driver.Back();
            else
                game.Driver.Tap(name);
        }

        game.Loop.Step(30);
    }
}
