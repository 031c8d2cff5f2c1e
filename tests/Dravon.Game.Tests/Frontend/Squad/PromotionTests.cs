namespace Dravon.Game.Tests;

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

    [Fact]
    public void A_question_about_the_gems_gives_way_to_the_celebration_when_the_promotion_ends_by_itself()
    {
        using var stage = new MemberStage(["squad0001_3_15"]);
        stage.Tap(NextStep, "Button:Promote", "Button:Upgrade");
        stage.Driver.Wait(1);
        stage.Tap(NextStep);
        Assert.True(ModalPurchaseConfirmationDialog.IsShowing());

        stage.Driver.Skip(TimeSpan.FromHours(5));
        stage.Driver.Wait(2);

        Assert.Equal(
            (false, true), (ModalPurchaseConfirmationDialog.IsShowing(), MemberStage.Plays("PF_HUD_PromotionComplete")));
        Assert.Equal("15/15", MemberStage.Root.Need("Grid (1)").Need<UITextBlock>("TextBlock: XP").Text);
    }

    [Fact]
    public void A_promotion_that_ends_while_the_player_is_elsewhere_is_celebrated_once_at_the_next_visit()
    {
        using var stage = new MemberStage(["squad0001_3_15"], pictures: true);
        stage.Tap(NextStep, "Button:Promote", "Button:Upgrade");
        stage.Driver.Wait(1);
        var cut = PowerCut.When(stage.Game, () => (int)MenuController.GetMode());
        stage.Open(MenuModes.Squad);
        stage.Driver.Skip(TimeSpan.FromHours(5));
        cut.Restart();

        Visit();
        stage.Driver.Screenshot("promotion-later.png");
        Assert.True(MemberStage.Plays("PF_HUD_PromotionComplete"));

        stage.Driver.Wait(5);
        stage.TapStage();
        stage.Driver.Wait(1);
        stage.Open(MenuModes.Squad);
        Visit();
        Assert.False(MemberStage.Plays("PF_HUD_PromotionComplete"));
        Assert.Empty(stage.Game.Problems);

        void Visit()
        {
            Assert.True(MemberStage.ShowsMember(stage.Game));
            stage.Driver.Wait(1);
        }
    }

    [Fact]
    public void Who_leaves_or_stops_as_the_top_rank_is_celebrated_can_still_choose_the_buff_but_only_once()
    {
        using var stage = new MemberStage(["squad0001_5_25"]);
        stage.Tap(NextStep, "Button:Promote", "Button:Upgrade");
        stage.Driver.Wait(1);
        stage.Tap(NextStep);
        stage.Driver.Tap("Button: Purchase");
        stage.Driver.Back(); // before the screen is white
        stage.WaitForScreen(MenuModes.MainMenu);

        var cut = PowerCut.When(stage.Game, () => MemberStage.Plays("PF_HUD_PromotionComplete") ? 1 : 0);
        Visit();
        Assert.True(cut.HasCome);

        cut.Restart();
        Visit();
        Assert.True(IsAsked());

        cut = PowerCut.When(stage.Game, () => IsAsked() ? 1 : 0);
        stage.Tap("UI Purchase Button: Accept");
        cut.Restart();
        Visit();
        Assert.False(IsAsked());

        bool IsAsked() => stage.Driver.Sees("UI Purchase Button: Accept");

        void Visit()
        {
            Assert.True(MemberStage.ShowsMember(stage.Game));
            stage.Driver.Wait(1);
        }
    }

    [Theory]
    [InlineData("UnseenPromotion", "PF_HUD_PromotionComplete")]
    [InlineData("UnseenBuff", "Grid: GeneralBuffs")]
    public void What_an_older_version_had_still_to_show_comes_at_the_next_visit(string setting, string shown)
    {
        using var stage = new MemberStage(["squad0001_6_26"], prepare: player =>
            SquadCardDefinition.GetOwnedCard("squad0001_6_26", player.Context)!.U = [0]);
        PlayerPrefsHelper.WriteBool($"UI_SquadMember_{setting}_{MemberStage.Card.IID}", true);
        Assert.False(stage.Driver.Sees(shown));

        stage.Open(MenuModes.Squad);
        stage.Open(MenuModes.SquadMember);
        stage.Driver.Wait(1);
        Assert.True(stage.Driver.Sees(shown));
    }

    [Fact]
    public void A_promotion_that_ends_as_its_member_is_swiped_to_is_celebrated_once()
    {
        using var stage = new MemberStage(["squad0001_2_10", "squad0002_2_6", "squad0003_3_11"]);
        stage.Tap(NextStep, "Button:Upgrade");
        stage.Driver.Wait(1);
        stage.Swipe(1);
        stage.Driver.Tap(0.95f, 0.6f);
        stage.Driver.Tap(0.95f, 0.6f);
        Assert.Equal("squad0003_3_11", MemberStage.Card.FID); // the other is on its way

        stage.Driver.Skip(TimeSpan.FromHours(5));
        stage.Driver.Wait(5);
        Assert.Equal(("squad0001_3_11", true), (MemberStage.Card.FID, MemberStage.Plays("PF_HUD_PromotionComplete")));

        stage.TapStage();
        stage.Driver.Wait(2);
        Assert.False(MemberStage.Plays("PF_HUD_PromotionComplete"));
    }

    [Fact]
    public void The_way_into_the_top_rank_promises_its_star_and_is_shown_from_the_rank_below()
    {
        using var stage = new MemberStage(["squad0001_5_25"], pictures: true);
        stage.Tap(NextStep);
        stage.Driver.Screenshot("promotion-top-choice.png");
        var choice = ModalPickPathDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock:PromoteTitle").Text;
        stage.Tap("Button:Promote");
        stage.Driver.Screenshot("promotion-top-offer.png");
        var offer = ModalBaseEvoDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock:Title").Text;
        var promised = ModalBaseEvoDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock:Rank").Text;

        stage.Tap("Button:Immediate");
        if (ModalPurchaseConfirmationDialog.IsShowing())
            stage.Tap("Button: Purchase");
        stage.Driver.Screenshot("promotion-top-effect.png");

        Assert.All([choice, offer], title => Assert.EndsWith(TextManager.Msg("RANKNAME_MAX"), title));
        Assert.Equal($"{MemberStage.Card.BuffCount}", promised);
        var before = MemberStage.Root.Need<UITextBlock>("Text: RankOLD");
        Assert.Equal(("5", UIElement.VisibilityType.Visible), (before.Text, before.Visibility));
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void A_swipe_right_after_a_finished_promotion_does_not_celebrate_the_neighbour()
    {
        using var stage = new MemberStage(["squad0001_2_10", "squad0002_2_7"]);
        stage.Tap(NextStep, "Button:Upgrade");
        stage.Driver.Wait(1);

        stage.Driver.Tap(NextStep);
        stage.Driver.Tap("Button: Purchase");
        stage.Swipe(1);

        Assert.Equal(("squad0001_3_11", true), (MemberStage.Card.FID, MemberStage.Plays("PF_HUD_PromotionComplete")));
        Assert.Equal(TextManager.Msg("CTITLE_squad0001"), MemberStage.Text("TextBlock: Name"));
    }

    [Fact]
    public void After_the_last_step_there_is_nothing_to_reach_first_and_no_medals_to_count()
    {
        using var stage = new MemberStage(["squad0001_6_30"]);

        stage.Tap(NextStep);

        Assert.False(ModalGenericDialog.FetchDialog()!.IsOpen);
        Assert.False(stage.Driver.Sees("Border: Medals"));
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
