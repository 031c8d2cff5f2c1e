using Dravon.Server;
using static Dravon.Game.Tests.MemberStage;

namespace Dravon.Game.Tests;

public sealed class MemberScreenTests
{
    const string NextStep = "UI Purchase Button", Promotion = "PF_HUD_PromotionComplete";
    const string Gem = "commodityGem", Medal = "commodityMedalBlue";

    /// <summary>The pictures cost most of the time, so they are taken only when somebody asks for them.</summary>
    static readonly bool Pictures = Environment.GetEnvironmentVariable("DRAVON_PICTURES") != null;

    [Fact]
    public void Members_swipe_by_turn_and_fire()
    {
        using var stage = new MemberStage(["squad0001_1_3", "squad0002_2_7", "squad0003_3_11", "squad0030_4_18"], Pictures);
        Shoot(stage, "stage");
        var first = Figure;
        stage.Swipe(1);
        Assert.Equal(("squad0002_2_7", TextManager.Msg("CTITLE_squad0002")), (Card.FID, Text("TextBlock: Name")));
        Assert.NotEqual(first, Figure);

        foreach (var place in (string[])["0.95 0.3", "0.4 0.3", "0.05 0.05"])
            stage.Game.Run($"tap {place}\nwait 0.3"); // on the panel, which is no part of the stage
        Assert.Equal("squad0002_2_7", Card.FID);
        Assert.Empty(ProjectileManager.Instance.FriendlyProjectiles);

        stage.Swipe(-1, rest: 0);
        stage.Swipe(-1);
        Assert.Equal(("squad0030_4_18", TextManager.Msg("CTITLE_squad0030")), (Card.FID, Text("TextBlock: Name")));
        Assert.Equal(Card.Weapon, Figure.WeaponProjectileList[0]!.WeaponDBInstance!.FriendlyID);

        stage.Driver.Drag(new Vector2(0.3f, 0.65f), new Vector2(0.5f, 0.65f));
        stage.Driver.Wait(0.5f);
        Shoot(stage, "turned");
        Assert.True(Figure.Transform.Forward.X < -0.3f, "it faces the way of the drag");

        for (var member = 0; member < 2; member++)
        {
            stage.TapStage();
            stage.Game.WaitUntil(() => ProjectileManager.Instance.FriendlyProjectiles.Count > 0, "a shot", 3);
            stage.Driver.Wait(0.12f);
            Shoot(stage, $"fire{member}");
            stage.TapStage();
            stage.Game.WaitUntil(() => ProjectileManager.Instance.FriendlyProjectiles.Count == 0, "the last shot", 8);
            stage.Swipe(1);
        }

        stage.Game.Run("press 0.5 0.6\nback\nwait 0.1\nrelease"); // what the screen no longer hears is no tap
        stage.WaitForScreen(MenuModes.MainMenu);
        Assert.Equal(2, PlayerPrefsHelper.ReadInt("TestFire"));
        Assert.DoesNotContain(SceneObject.All<EnemyBaseController>(), figure => figure.IsFriendly && figure.Host.ActiveInHierarchy);

        stage.Open(MenuModes.SquadMember);
        var last = Card;
        stage.Game.Run("press 0.6 0.4\nmove to 0.4 0.4\nback\nrelease"); // nor is a swipe
        stage.WaitForScreen(MenuModes.MainMenu);
        Assert.Equal(last, Card);
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void After_a_raid_a_tap_on_the_squad_page_opens_the_member_among_all_others()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Veteran(player);
                player.Cards.First(card => card.FID.HasPrefix("squad0001")).Buffs = [1];
            },
            Pictures);
        static float Health() => BuffManager.Instance.ModifyStat(100, BuffManager.SquadHPHash, null);
        game.WaitForFrontEnd();
        game.StartMission("tut1");
        game.WaitForFight();
        Assert.Equal(102, Health(), 0.01f);
        LevelController.QuitGame();
        game.WaitForFrontEnd();
        Assert.Equal(100, Health()); // the squad's bonuses count in the raid only
        MenuController.TransitionToMode(MenuModes.Squad);
        game.Run("wait for \"Button: Level Up\"\nwait 1.5\ntap 0.62 0.35\nwait for \"Button:FireToggle\"\nwait 1");
        if (Pictures)
            game.Driver.Screenshot("member-veteran.png");

        Assert.True(MenuMode_SquadMember.SquadCardList.Count > 12);
        Assert.Equal(3, Root.AllBelow<CharacterViewer>().Count(viewer => viewer.EnemyInstance() != null));
        game.Driver.Tap(0.5f, 0.6f);
        game.WaitUntil(() => ProjectileManager.Instance.FriendlyProjectiles.Count > 0, "a shot", 3);
        game.Run("back\nwait for \"Button: Level Up\"");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_card_that_is_gone_does_not_lock_the_player_in()
    {
        using var stage = new MemberStage(["squad0001_1_3", "squad0002_2_7", "squad0003_3_11"]);
        MenuMode_SquadMember.SquadCardList.Insert(2, new MetaID("gone"));
        stage.Swipe(1);
        stage.Tap("Button: Back");
        stage.WaitForScreen(MenuModes.MainMenu);
    }

    [Fact]
    public void A_level_and_a_promotion_on_its_timer_make_the_member_stronger_in_the_next_raid()
    {
        using var stage = new MemberStage(["squad0001_1_4", "squad0002_1_5"], Pictures);
        var (health, medals) = (SquadCardDefinition.GetBoostedHP(Card), Holds(Medal));
        var price = ModalBaseEvoDialog.StepOf(Card).GetMedalLevelUpCost()!.Value.Amount;
        stage.Driver.Tap(NextStep);
        stage.Driver.Wait(0.4f);
        Shoot(stage, "level");
        Assert.Equal(("squad0001_1_5", medals - price), (Card.FID, Holds(Medal)));
        Assert.Contains("+", Root.Need("Link: Progress: HP").Need<UITextBlock>("ValueText").Text);

        stage.Tap(NextStep);
        Shoot(stage, "promote");
        Assert.False(stage.Driver.Sees("Button:Immediate")); // it would cost the same
        stage.Tap("Button:Upgrade");
        stage.Driver.Wait(0.6f);
        Shoot(stage, "training");
        Assert.True(Card.UnderConstruction() && Plays("GYM_Bench"));
        Assert.NotNull(Figure.Host.Below("GYM_Weight"));

        stage.Driver.Skip(TimeSpan.FromMinutes(5));
        stage.Game.WaitUntil(() => Plays(Promotion), "the promotion's effect", 5);
        stage.Driver.Wait(2.2f);
        Shoot(stage, "counting");
        stage.Driver.Wait(5);
        Assert.True(Plays(Promotion), "it waits for the player");
        Assert.Equal(("squad0001_2_6", "1", "2"), (Card.FID, Text("Text: RankOLD"), Text("Text: RankNew")));
        var promoted = SquadCardDefinition.GetBoostedHP(Card);
        Assert.Equal($"{promoted}", Root.Need("PromotionStats").Need<UITextBlock>("TextBlock: HP").Text);

        stage.Driver.Yes();
        stage.Driver.Wait(1);
        Assert.False(Plays(Promotion) || Plays("GYM_Bench"));
        stage.Tap("Button: Back");
        stage.WaitForScreen(MenuModes.MainMenu);

        stage.Game.StartMission("isle01");
        stage.Game.WaitForFight();
        var pip = SquadController.Instance.GetActiveSquadMember()!;
        Assert.Equal("squad0001_2_6", pip.SquadCardDefinition?.FriendlyID);
        Assert.True(promoted > health);
        Assert.Equal(promoted, pip.Host.Below<Health>()!.MaxHealth, 1f);
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void A_second_promotion_first_finishes_the_running_one_and_is_itself_finished_for_gems()
    {
        using var stage = new MemberStage(["squad0001_2_10", "squad0002_2_10"], Pictures);
        stage.Tap(NextStep, "Button:Upgrade");
        var first = Card.IID;
        var gems = Holds(Gem) - Card.GetFinishCost();
        stage.Swipe(1);
        stage.Tap(NextStep, "Button:Upgrade");
        Shoot(stage, "taken");
        stage.Tap("Button: Purchase");
        stage.Driver.Wait(0.5f);
        Assert.Equal(("squad0001_3_11", gems), (ProfileManager.Instance.FindCard(first)!.FID, Holds(Gem)));
        Assert.True(Card.UnderConstruction());

        gems -= Card.GetFinishCost();
        stage.Tap(NextStep);
        Confirm(stage);
        Assert.Equal(("squad0002_3_11", gems, true), (Card.FID, Holds(Gem), Plays(Promotion)));
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void The_top_rank_for_gems_brings_a_buff_that_can_be_drawn_again()
    {
        using var stage = new MemberStage(["squad0001_5_25"], Pictures);
        stage.Tap(NextStep);
        Shoot(stage, "paths");
        stage.Tap("Button:Promote", "Button:Immediate");
        Confirm(stage);
        stage.Driver.Wait(Input.FirstMoment);
        stage.TapStage();
        stage.Driver.Wait(1);
        Shoot(stage, "top");
        stage.TapStage();
        stage.Driver.Wait(1.5f);
        Shoot(stage, "buff");
        Assert.Equal(("squad0001_6_26", 1), (Card.FID, Card.BuffCount));

        var (drawn, gems) = (Text("TextBlock:BuffName"), Holds(Gem));
        stage.Driver.Tap("UI Purchase Button: Change");
        stage.Tap("UI Purchase Button: Change"); // a double click pays once, and hides no buff
        Assert.NotEqual(drawn, Text("TextBlock:BuffName"));
        Assert.Equal(gems - 20, Holds(Gem));
        stage.Tap("UI Purchase Button: Accept", "Button: ToolTip");
        Shoot(stage, "rank-tip");
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void The_buff_of_a_training_that_ended_elsewhere_waits_to_be_kept_or_drawn_again()
    {
        using var stage = new MemberStage(["squad0001_5_25", "squad0002_2_6"], Pictures);
        bool Offers() => Root.Need<UIElement>("Grid: GeneralBuffs").Visibility == UIElement.VisibilityType.Visible;
        stage.Tap(NextStep, "Button:Promote", "Button:Upgrade");
        stage.Driver.Wait(1);
        stage.Swipe(1);
        stage.Game.EndWithNextReply("squad0001");
        stage.Tap(NextStep);
        Assert.False(Offers());

        Visit(); // alone, as a hint would lead there
        stage.Driver.Wait(5); // the promotion is celebrated first
        stage.TapStage();
        stage.Driver.Wait(1);
        Assert.Equal(("squad0001_6_26", true), (Card.FID, Offers()));
        Shoot(stage, "buff-later");
        var drawn = Text("TextBlock:BuffName");
        stage.Tap("UI Purchase Button: Change");
        Assert.NotEqual(drawn, Text("TextBlock:BuffName"));

        Visit(); // who leaves has not decided yet
        Assert.True(Offers());
        stage.Tap("UI Purchase Button: Accept");
        Visit();
        Assert.False(Offers());
        Assert.Empty(stage.Game.Problems);

        void Visit()
        {
            stage.Open(MenuModes.Squad);
            Assert.True(MemberStage.ShowsMember(stage.Game));
        }
    }

    [Fact]
    public void One_member_takes_prestige_and_another_evolves()
    {
        using var stage = new MemberStage(
            ["squad0002_5_25", "squad0001_3_15"], Pictures,
            prepare: player => player.Remove(SquadCardDefinition.GetOwnedCard("squad0011_1_1", player.Context)!));
        stage.Tap(NextStep, "Button:Prestige");
        Shoot(stage, "prestige-dialog");
        var promised = ModalPrestigeDialog.FetchDialog()!.Host.Need("InfoCard:Prestige")
            .Need<UITextBlock>("TextBlock: HP Delta").Text;
        stage.Tap("Button:Prestige");
        Confirm(stage);
        stage.Driver.Wait(1.2f);
        Shoot(stage, "prestige");
        Assert.Equal(("squad0002_1_1", 1), (Card.FID, Card.PrestigeLevel));
        Assert.True(Plays("PF_HUD_Prestige") && !Plays(Promotion));
        Assert.Equal(promised, Root.Need("PrestigeStats").Need<UITextBlock>("TextBlock: HP delta").Text);
        stage.Game.WaitUntil(() => !Plays("PF_HUD_Prestige"), "the end of the prestige's effect", 5);

        stage.Swipe(1);
        stage.Tap(NextStep, "Button:Prestige");
        Shoot(stage, "evolve-dialog");
        stage.Tap("Button:Immediate");
        stage.Game.WaitUntil(() => Plays("UI_LevelUP_Effect"), "the flash", 3);
        Shoot(stage, "evolved");
        Assert.Equal(("squad0011_1_1", TextManager.Msg("CTITLE_squad0011")), (Card.FID, Text("TextBlock: Name")));
        Assert.Equal(Card.Weapon, Figure.WeaponProjectileList[0]!.WeaponDBInstance!.FriendlyID);
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void Who_would_evolve_into_a_member_that_the_player_has_can_only_be_promoted()
    {
        using var stage = new MemberStage(["squad0001_3_15"], Pictures);
        stage.Tap(NextStep);
        Shoot(stage, "evolve-owned");

        Assert.False(stage.Driver.Sees("Button:Prestige"));
        Assert.Contains(
            TextManager.Msg("CTITLE_squad0011"),
            ModalPickPathDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock:PrestigeDesc").Text);
        stage.Tap("Button:Promote");
        Assert.True(ModalSquadEvoDialog.FetchDialog()!.IsOpen);
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void The_member_in_front_of_the_turntable_is_picked_once()
    {
        using var stage = new MemberStage([], Pictures, prepare: player => player.Give("commodityPickSquad", 2));
        Shoot(stage, "pick");
        Assert.Equal(3, SceneObject.All<EnemyBaseController>().Count(figure => figure.Host.ActiveInHierarchy));
        var (first, picks) = (Text("TextBlock: Name"), Holds("commodityPickSquad"));
        stage.Driver.Drag(new Vector2(0.3f, 0.45f), new Vector2(0.7f, 0.45f));
        stage.Driver.Wait(2);
        var second = Text("TextBlock: Name");
        Assert.NotEqual(first, second);

        foreach (var (place, name) in ((float, string)[])[(0.8f, first), (0.2f, second)])
        {
            stage.Driver.Drag(new Vector2(place, 0.65f), new Vector2(place + 0.01f, 0.65f), 0.1f); // no hand clicks quite still
            stage.Driver.Wait(2);
            Assert.Equal(name, Text("TextBlock: Name"));
        }

        stage.TapStage();
        stage.Game.WaitUntil(() => ProjectileManager.Instance.FriendlyProjectiles.Count > 0, "a shot", 3);
        stage.Driver.Wait(0.3f);
        Shoot(stage, "pick-fire");
        stage.TapStage();
        stage.Driver.Wait(1);
        Assert.Equal(3, SceneObject.All<EnemyBaseController>().Count(figure => figure.Host.ActiveInHierarchy)); // he rests
        stage.TapStage();
        stage.Driver.Wait(1);
        stage.Driver.Drag(new Vector2(0.3f, 0.45f), new Vector2(0.7f, 0.45f));
        stage.Driver.Wait(2);
        Assert.NotEqual(second, Text("TextBlock: Name"));
        stage.Driver.Drag(new Vector2(0.7f, 0.45f), new Vector2(0.3f, 0.45f));
        stage.Driver.Wait(2);
        var before = Names();
        stage.Driver.Tap(NextStep);
        stage.WaitForScreen(MenuModes.MainMenu);
        Assert.Equal([second], Names().Except(before));
        Assert.Equal(picks - 1, Holds("commodityPickSquad"));
        Assert.False(stage.Driver.Sees("Button: Back"));
        Assert.Empty(stage.Game.Problems);

        static List<string> Names() =>
            [.. ProfileManager.Instance.Rules.Cards(CardTypes.Squad).Select(card => TextManager.Msg($"CTITLE_{FriendlyIDs.Base(card.FID)}"))];
    }

    [Fact]
    public void Who_has_everybody_on_the_turntable_already_is_shown_the_medals_instead()
    {
        using var stage = new MemberStage([], prepare: player =>
        {
            player.Give("commodityPickSquad", 1);
            player.Grant(player.Data.Tunables.OnboardingSquadSelection);
        });
        var (member, medals) = (Text("TextBlock: Name"), Holds("commodityMedalBlue"));
        Assert.Contains(member, Text("TextBlock: Hint"));

        stage.Driver.Tap(NextStep);
        stage.Game.WaitUntil(ModalCardRewardDialog.IsActive, "the reveal");
        var face = ModalCardRewardDialog.FetchDialog()!.Host.Need("CardReward");
        stage.Game.WaitUntil(() => face.Active, "the medals");
        Assert.Contains(member, face.Need<UITextBlock>("TextBlock: Double").Text);
        Assert.True(Holds("commodityMedalBlue") > medals);

        Assert.Equal(1, stage.Game.TapThroughReveal());
        stage.WaitForScreen(MenuModes.MainMenu);
        Assert.Empty(stage.Game.Problems);
    }

    [Fact]
    public void Picks_that_wait_are_offered_at_home_one_after_the_other()
    {
        using var game = new PlayedGame(tutorial: true, prepare: player =>
        {
            PreparedPlayers.LessonsDone(player);
            var picks = player.FindByFID("commodityPickSquad")!;
            (picks.Value, picks.ValueUsed) = (2, 0);
        });
        for (var left = 2; left > 0; left--)
        {
            game.Run("tap \"Guide\"\nwait for \"Button:FireToggle\"");
            Assert.Equal(left, Holds("commodityPickSquad"));
            game.Driver.Tap(NextStep);
            game.WaitUntil(() => MenuController.GetMode() != MenuModes.PickSquadCard, "the way home");
        }

        game.Run("wait 3");
        Assert.Equal(0, Holds("commodityPickSquad"));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("abcdef", "", "abc")]
    [InlineData("abcdef", "ac", "bde")]
    [InlineData("abcdef", "bcde", "afb")]
    [InlineData("abcdef", "abcde", "fab")]
    [InlineData("a", "a", "aaa")]
    [InlineData("", "", "")]
    public void Three_are_offered_and_new_kinds_come_first(string selection, string owned, string offered) => Assert.Equal(
        offered, string.Concat(MenuMode_PickSquadMember.ChooseOffers([.. selection.Select(id => $"{id}")], owned.Contains)));

    static void Confirm(MemberStage stage)
    {
        if (ModalPurchaseConfirmationDialog.IsShowing())
            stage.Tap("Button: Purchase");
    }

    static void Shoot(MemberStage stage, string name)
    {
        if (Pictures)
            stage.Driver.Screenshot($"member-{name}.png");
    }
}
