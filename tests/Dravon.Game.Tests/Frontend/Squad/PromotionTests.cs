namespace Dravon.Game.Tests;

/// <summary>A promotion that has to wait for another.</summary>
public sealed class PromotionTests
{
    const string NextStep = "UI Purchase Button";

    [Fact]
    public void A_failure_to_finish_the_running_promotion_is_told_and_starts_no_other()
    {
        using var stage = AtThePrompt();

        stage.Game.Transport.SetMsgNonce(-5);
        stage.Driver.Tap("Button: Purchase");
        stage.Game.WaitUntil(() => Window.Asking, "the error", 10);

        Assert.False(MemberStage.Card.UnderConstruction());
    }

    [Fact]
    public void The_offer_to_finish_goes_away_when_the_running_promotion_ends_by_itself()
    {
        using var stage = AtThePrompt();
        var gems = MemberStage.Holds(Commodities.Gem);

        stage.Driver.Skip(TimeSpan.FromHours(2));
        stage.Driver.Wait(1);
        stage.Tap("Button:Upgrade");

        Assert.Equal((true, gems), (MemberStage.Card.UnderConstruction(), MemberStage.Holds(Commodities.Gem)));
        Assert.Empty(stage.Game.Problems);
    }

    static MemberStage AtThePrompt()
    {
        var stage = new MemberStage(["squad0001_2_10", "squad0002_2_10"]);
        stage.Tap(NextStep, "Button:Upgrade");
        stage.Swipe(1);
        stage.Tap(NextStep, "Button:Upgrade");
        return stage;
    }
}
