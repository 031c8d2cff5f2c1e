using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>The HUD over raids that are won and lost by shots.</summary>
public sealed class FightHudTests
{
    static SceneObject Hud => HUD_UI2D.Registered!.Host;

    static SceneObject Result => HUD_MissionComplete.Instance!.Host;

    static bool ResultShows => HUDManager.IsShowing("HUD_MissionComplete_V2");

    static bool Shows(string name) => Hud.Need<UIElement>(name).GetIsVisibleInHierarchy();

    static int NumberIn(SceneObject screen, string name) =>
        int.Parse(screen.Need<UITextBlock>(name).Text!.Replace(",", "").TrimEnd('%'));

    static void AssertResultShowsTheGain(PlayedGame game, int[] before) => Assert.Equal(
        Holdings(game).Zip(before, (now, then) => now - then),
        MissionRewards.Shown.Select(commodity => Result.AllBelow<UIImage>()
            .FirstOrDefault(icon => icon.Name == "Image:Item" && icon.AtlasSprite == commodity).Alive is { } row
            ? NumberIn(row.Transform.Parent!.Host, "TextBlock:ItemAmount")
            : 0));

    static int[] Holdings(PlayedGame game) => [.. MissionRewards.Shown.Select(goods => (int)game.Player.Commodity(goods))];

    [Fact]
    public void Emblem_and_arrows_go_by_the_guards_who_stand_before_a_headquarters_and_each_foe_there_wears_his_own()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            (player.Troops.Troops, player.Troops.TroopCount) = (["attributeTroopRunner_1"], [4]);
            var hut = player.Cards.First(card => card.FID.HasPrefix("buildingHQ"));
            (hut.AF, hut.AA) = (["attributeTurRed_1"], [BuildingAmmo.Full]);
        });
        Array.ForEach(ProfileManager.Instance.SquadCards, NotifyIcon_Squad.AddNewCard);
        game.StartMission("pvpBaseTest");
        BuildingController building;
        while (!(building = game.WaitForFight()).GetBuildingCardDefinition()!.IsHeadquarters)
            game.WinFight();
        game.WaitUntil(() => EnemyManager.GetNumActiveEnemies() > 0, "the hired guards");
        MenuMode_Helpers.GetDamageSpriteAndColour(DamageElement.BLUE, out var blue, out _);
        game.WaitUntil(() => Hud.Need<UIImage>("Image:FoeElement").AtlasSprite == blue, "their emblem", 1);

        game.Run("press 0.5 0.15\nwait 0.3\nrelease");
        game.WaitUntil(() => Clock.Scale == 0.05f, "slow motion");

        Assert.Equal(
            ["Icon_Skill_Flame", "Icon_Skill_Light"],
            Hud.Need("Canvas:Foes").AllBelow<UIImage>().Where(emblem => emblem.GetIsVisibleInHierarchy())
                .Select(emblem => emblem.AtlasSprite).Distinct().Order());
        Assert.NotEqual(DamageElement.BLUE, building.GetBuildingColour());
        Assert.Equal(
            MissionManager.Instance.SelectedSquadCards.Select(card => SquadCardDefinition.GetUIStats(card).Colour switch
            {
                DamageElement.GREEN => "UP",
                DamageElement.RED => "Down",
                _ => "Empty",
            }),
            Hud.AllBelow<TimelineController>().Where(arrow => arrow.Name == "ArrowTimeline")
                .Select(arrow => arrow.ActiveRange?.Identifier));
        Assert.DoesNotContain( // it would stand behind the arrow
            Hud.AllBelow<UIGrid>(), mark => mark.Name == "Grid: New" && mark.GetIsVisibleInHierarchy());
    }

    [Fact]
    public void Kills_loot_and_health_bars_follow_a_raid_that_is_won()
    {
        const int Prize = 500;

        // A clip was watched, so the pay is counted in two parts.
        using var game = PlayedGame.Start(player => player.EarnByClip(Commodities.LootClip), pictures: true);
        var (player, before) = (new FairPlayer(), Holdings(game));
        Rng.Seed(1);
        game.StartMission("tut1");
        var building = game.WaitForFight();
        var loot = NumberIn(Hud, "TextBlock:AmountGold");

        Play(() => SceneObject.All<EnemyHealthBar>().Any(bar => bar.TargetHealth is > 0 and < 0.6f), "a health bar");
        game.Run("screenshot hud-health-bar.png");
        Play(() => NumberIn(Hud, "TextBlock:EnemyLeft") == 1, "the last guard");
        game.Run("screenshot hud-last-guard.png");
        Assert.False(building.IsBuildingDead());
        Play(() => NumberIn(Hud, "TextBlock:AmountGold") < loot, "the first loot");
        Play(() => Hud.Need<UITextBlock>("TextBlock:StageValue").Text!.StartsWith("2/", StringComparison.Ordinal), "stage 2");
        Play(() => ResultShows, "the result");

        game.Run("wait 0.3\nscreenshot result-won-start.png\nwait 3.3\nscreenshot result-won-damage.png");
        game.WaitUntil(() => Result.Need<UITextBlock>("TextBlock:ItemBonus").GetIsVisibleInHierarchy(), "the bonus");
        game.Run("wait 0.8\nscreenshot result-won-bonus.png\nwait 5\nscreenshot result-won.png");
        Assert.NotEqual(before, Holdings(game));
        Assert.Equal(100, NumberIn(Result, "TextBlock: Damage"));
        var gold = MissionRewards.BuildResourceRewards(MissionManager.PreviousMissionInstance!, win: true)
            .Entries.Where(entry => entry.Commodity == Commodities.Gold)
            .ToDictionary(entry => entry.Context, entry => entry.Amount);
        Assert.Equal((gold[MissionRewards.Context.Mission] - Prize) * 0.5, gold[MissionRewards.Context.Resource], tolerance: 1);
        AssertResultShowsTheGain(game, before);
        Assert.All(SquadController.Instance.GetSquad(), member => Assert.True(
            member.Host.Active && Camera.Main!.WorldToViewport(member.GetHeadPos()) is { X: > 0 and < 1, Y: > 0.4f and < 0.7f },
            $"{member.Name} is not in the picture"));
        Assert.Empty(game.Problems);

        void Play(Func<bool> done, string what) => game.WaitUntil(
            () =>
            {
                player.Step();
                return done();
            },
            what,
            seconds: 200);
    }

    [Fact]
    public void A_member_shows_his_health_as_it_falls_and_a_beaten_squad_its_defeat()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        var before = Holdings(game);
        Rng.Seed(1);
        game.StartMission("isle01");
        game.WaitForFight();
        foreach (var member in SquadController.Instance.GetSquad())
            member.HealthComponent!.SetFullHealth(20, 20);

        game.WaitUntil(() => Shows("TextBlock:PlayerHealth") && NumberIn(Hud, "TextBlock:PlayerHealth") < 100, "a hit");
        game.Run("screenshot hud-hurt.png");
        game.WaitUntil(() => ResultShows, "the result", seconds: 300);
        game.Run("wait 12\nscreenshot result-defeat.png");

        Assert.Equal(LevelController.LevelExitReason.MissionFail_squadDead, MissionManager.Instance.ExitReason);
        Assert.Equal("Defeat", Result.Need<UITextBlock>("TextBlock: Lose").Text);
        Assert.Equal("Your squad was sent home.", Result.Need<UITextBlock>("TextBlock: Why").Text);
        AssertResultShowsTheGain(game, before);
    }

    [Fact]
    public void A_defeat_is_put_down_to_the_building_that_sent_the_squad_home()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();

        LevelController.EndLevel(LevelController.LevelExitReason.MissionFail_squadDead);
        game.WaitUntil(() => ResultShows, "the result");
        game.Run("wait 2");

        Assert.StartsWith("Tide Hut:", Result.Need<UITextBlock>("TextBlock: Advice").Text);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_raid_that_is_given_up_or_runs_out_half_way_shows_its_damage_and_no_loot(bool surrender)
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: surrender);
        var before = Holdings(game);
        game.StartMission("isle01");
        game.WinFight();
        game.WinFight();
        game.WaitForFight();

        if (surrender)
        {
            // Neither a double click nor Escape does more than ask.
            foreach (var asks in (string[])["tap \"Button:Surrender\"\ntap \"Button:Surrender\"", "wait 3\nback\nwait 0.6\nback"])
            {
                game.Run($"{asks}\nwait 0.6");
                Assert.Equal("Give up?", Hud.Need<UITextBlock>("TextBlock:TimerText").Text);
                Assert.DoesNotContain(SquadController.Instance.GetSquad(), member => member.IsDead());
            }

            game.Run("tap \"Button:Surrender\"");
        }
        else
        {
            MissionManager.SetLevelTime(0.1f, pVe: false);
        }

        game.WaitUntil(() => ResultShows, "the result");
        game.Run(surrender ? "wait 8\nscreenshot result-given-up.png" : "wait 8");

        Assert.InRange(NumberIn(Result, "TextBlock: Damage"), 1, 99);
        AssertResultShowsTheGain(game, before);
    }

    [Fact]
    public void A_raid_can_be_given_up_before_the_boat_has_landed()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("isle01");
        game.Run("wait 1\ntap \"Button:Surrender\"\nwait 0.6\ntap \"Button:Surrender\"");
        game.WaitUntil(() => ResultShows, "the result", seconds: 10);
        game.Run("wait 5\nscreenshot result-given-up-at-sea.png");

        Assert.Equal(LevelController.LevelExitReason.MissionFail_squadDead, MissionManager.Instance.ExitReason);
        game.LeaveResults();
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void One_click_on_the_flag_does_not_fell_a_squad_that_wins_in_time()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();
        game.Run("tap \"Button:Surrender\"");

        LevelController.EndLevel(LevelController.LevelExitReason.MissionComplete); // the HUD goes, and its buttons with it
        game.WaitUntil(() => ResultShows, "the result");
        Assert.DoesNotContain(SquadController.Instance.GetSquad(), member => member.IsDead());
    }

    [Fact]
    public void A_raid_cannot_be_given_up_any_more_while_the_headquarters_falls()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        while (game.WinFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
        {
        }

        game.Run("tap \"Button:Surrender\"\nwait 0.6\ntap \"Button:Surrender\"");
        game.WaitUntil(() => ResultShows, "the result");

        Assert.True(MissionManager.MissionWin());
        Assert.DoesNotContain(SquadController.Instance.GetSquad(), member => member.IsDead());
    }

    [Fact]
    public void The_panel_is_whole_and_clear_of_the_finger_at_every_corner()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("isle01");
        game.WaitForFight();

        foreach (var (x, y) in ((float, float)[])[(0.02f, 0.02f), (0.98f, 0.02f), (0.98f, 0.45f), (0.02f, 0.45f)])
        {
            game.Run($"press {x} {y}\nwait 1.5\nrelease");
            game.WaitUntil(() => Clock.Scale == 0.05f, "slow motion");
            game.Run($"screenshot hud-corner-{x}-{y}.png");
            for (var slot = 1; slot <= MissionManager.Instance.SelectedSquadCards.Count; slot++)
            {
                var card = Driver.Locate!($"Grid:Card_{slot}")!.Value;
                Assert.True(card is { X: >= 0, Y: >= 0 } && card.XMax <= Window.Width && card.YMax <= Window.Height, $"{card}");
                Assert.False(card.Contains(new Vector2(x * Window.Width, y * Window.Height)), $"{card} at {x} {y}");
            }
        }
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(540, 960)]
    public void The_skill_lesson_points_from_below_the_cards_until_a_skill_is_used(int width, int height)
    {
        var options = PlayedGame.Sized(width, height);
        using var game = PlayedGame.Start(
            LessonSteps.WithOpen("playMission3_1", player =>
            {
                PreparedPlayers.FinishTutorial(player);
                player.Holds(Commodities.Lessons, 2);
                BarrackCardDefinition.Squad(player.Context).ElementAt(1).FID = "squad0017_1_1"; // his skill works by itself
            }),
            tutorial: true,
            options: options);
        new Novice(game).PlayUntil(() => PlayedGame.MissionIsOpen);
        game.WaitForFight();
        AssertHandIsBelow("Grid:Card_4"); // the third only protects

        SquadController.Instance.SetSquadIndexAlive(3, false); // who has been sent home has no skill
        AssertHandIsBelow("Grid:Card_1");

        game.Run("tap \"Button:SB1\"\nwait 2");
        Assert.InRange(SceneObject.Named("Grid:Onboarding")!.Get<UIGrid>()!.Scale.X, 0, 0.01f);

        void AssertHandIsBelow(string name)
        {
            game.Run("press 0.5 0.02\nwait 1.5\nrelease\nwait for \"Image: Pointer\"");
            var (hand, card) = (Driver.Locate!("Image: Pointer")!.Value, Driver.Locate(name)!.Value);
            Assert.InRange(hand.YMax, hand.Height - 1, card.Y);
            Assert.InRange(hand.Center.X, card.X, card.XMax);
        }
    }

    static PlayedGame StartBeforeSwapLesson() => PlayedGame.Start(
        LessonSteps.WithOpen("playMission2_1", player =>
        {
            PreparedPlayers.FinishTutorial(player);
            player.Holds(Commodities.Lessons, 1);
        }),
        tutorial: true);

    [Fact]
    public void The_swap_lesson_goes_on_at_the_next_building_until_somebody_is_swapped()
    {
        using var game = StartBeforeSwapLesson();
        new Novice(game).PlayUntil(() => PlayedGame.MissionIsOpen);
        var first = game.WaitForFight();
        first.DoApplyDamage(new HitInfo { Damage = first.GetCurrentHealth() }, false, spawnHitFX: false);
        game.WaitUntil(() => first.IsBuildingDead(), "its fall");
        game.WaitForFight();

        var others = Enumerable.Range(1, 3).Where(SquadController.Instance.IsSquadIndexAlive).ToArray();
        Array.ForEach(others, static index => SquadController.Instance.SetSquadIndexAlive(index, false));
        game.Run("press 0.5 0.02\nwait 1.5\nrelease\nwait 2");
        Assert.InRange(SceneObject.Named("Grid:Onboarding")!.Get<UIGrid>()!.Scale.X, 0, 0.01f); // nobody could come
        Array.ForEach(others, static index => SquadController.Instance.SetSquadIndexAlive(index, true));

        game.Run("press 0.5 0.02\nwait 1.5\nrelease\nwait for \"Image: Pointer\"\ntap \"Grid:Card_2\"\nwait 1");
        game.Run("press 0.5 0.02\nwait 1.5\nrelease\nwait 2");
        Assert.False(game.Driver.Sees("Image: Pointer"));
    }

    [Fact]
    public void The_clock_warns_half_a_minute_before_the_end_and_counts_the_last_three_seconds()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("isle01");
        game.WaitForFight();

        Assert.Equal("", Said(left: 31));
        Assert.Equal("30 seconds left!", Said(left: 30));
        game.Run("screenshot hud-warning.png\nwait 2");
        Assert.Equal("", Said(left: 28));
        Assert.Equal(["3", "2", "1"], new[] { 4, 3, 2 }.Select(left => Said(left)));

        string Said(int left)
        {
            MissionManager.SetLevelTimer(left);
            game.Loop.Step(Clock.Rate / 2);
            return SceneObject.Named("Grid:Onboarding")!.Get<UIGrid>()!.Scale.X > 0.5f
                ? SceneObject.Named("TextBlock:Onboarding")!.Get<UITextBlock>()!.Text
                : "";
        }
    }

    [Fact]
    public void Whoever_raids_elsewhere_before_the_lesson_on_swapping_may_use_skills_there()
    {
        using var game = StartBeforeSwapLesson();
        new Novice(game).PlayUntil(() => MenuController.GetMode() == MenuController.MenuModes.Archipelago);
        game.StartMission("isle01");
        game.WaitForFight();

        game.Run("press 0.5 0.02\nwait 1.5\nrelease\nwait for \"Button:SB2\"");
    }

    [Fact]
    public void A_held_card_keeps_time_slow_until_the_finger_slides_off_it()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();
        game.Run("press 0.5 0.1\nwait 1.5\nrelease");
        game.WaitUntil(() => Clock.Scale == 0.05f, "slow motion");

        game.Run("press \"Grid:Card_2\"\nwait 1");
        Assert.Equal(0.05f, Clock.Scale);
        game.Run("move to 0.5 0.1\nwait 1");
        Assert.Equal(1, Clock.Scale);
    }

    [Fact]
    public void Who_steers_and_lets_go_right_after_a_swap_gets_the_cards_back()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();
        game.Run("press 0.5 0.1\nwait 1.5\nrelease\nwait 1\ntap \"Grid:Card_2\"\nwait 0.4\npress 0.5 0.1\nwait 0.2\nrelease");
        Assert.Equal((1, 1f), (SquadController.Instance.SquadIndexActive(), Clock.Scale));

        game.WaitUntil(() => Clock.Scale == 0.05f, "slow motion");
    }

    [Fact]
    public void The_cards_open_beside_whoever_is_in_action_also_where_he_has_stood_before()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, options: PlayedGame.Sized(960, 540));
        game.StartMission("isle05");
        game.WaitForFight();
        foreach (var member in SquadController.Instance.GetSquad())
            member.GetWeaponProjectile()!.ForceDisabled = true;

        for (var turn = 0; turn < 5; turn++)
        {
            var left = turn % 2 == 0;
            game.Run($"press {(left ? 0.02 : 0.98)} 0.95\nwait 3\nrelease\nwait 1");
            Assert.Equal(left, Driver.Locate!("Grid:Card_1")!.Value.X < Window.Width / 2);
            game.Run($"tap \"Grid:Card_{(left ? 2 : 1)}\"");
        }
    }

    [Fact]
    public void A_hand_that_loses_the_button_for_a_moment_steers_on_where_the_cards_have_opened_under_it()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, options: PlayedGame.Sized(960, 540));
        game.StartMission("isle01");
        game.WaitForFight();
        SteerAndLetGo(new(0.1f, 0.2f));
        var card = Driver.Locate!("Grid:Card_4")!.Value.Center / new Vector2(Window.Width, Window.Height);

        foreach (var seconds in (float[])[1.5f, 0.1f])
        {
            game.Run("wait 1");
            SteerAndLetGo(card, seconds);
            Assert.True(Driver.Locate("Grid:Card_4")!.Value.Contains(Input.Mouse));
            Click();
            Assert.Equal(0, SquadController.Instance.SquadIndexActive());
        }

        for (var more = 0; more < 2; more++)
        {
            game.Run("wait 0.4");
            Click();
        }

        Assert.Equal(3, SquadController.Instance.SquadIndexActive());

        void SteerAndLetGo(Vector2 place, float seconds = 1.5f) =>
            game.Run(FormattableString.Invariant($"press 0.5 0.2\nmove to {place.X} {place.Y}\nwait {seconds}\nrelease"));

        void Click() => game.Run(FormattableString.Invariant($"tap {card.X} {card.Y}\nwait 0.1"));
    }
}
