using static Dravon.MenuController;
using static Dravon.XUIGroupedCardList.UICardGroup;

namespace Dravon.Game.Tests;

public sealed class WidgetTests
{
    [Theory]
    [InlineData(0, 10, 0.15f)]
    [InlineData(7, 10, 0.745f)]
    [InlineData(12, 10, 1)]
    [InlineData(5, 0, 0.15f)]
    public void A_level_bar_starts_beside_its_arrow(int level, int limit, float fill) =>
        Assert.Equal(fill, XUIMiniSquadCard.LevelFill(level, limit), 4);

    [Theory]
    [InlineData("1200", "300", "1200 <#9BDF12>+300<#ffffff>")]
    [InlineData("1200", "-5", "1200 <#9BDF12>-5<#ffffff>")]
    [InlineData("", "2", "<#9BDF12>+2<#ffffff>")]
    [InlineData("45", null, "45")]
    public void A_stat_line_shows_its_change_with_a_sign(string value, string? change, string text) =>
        Assert.Equal(text, UIVariableDecorator.ValueText(value, change));

    [Fact]
    public void Sort_criteria_are_single_letters_and_the_first_keys_that_differ_decide()
    {
        Assert.Equal([SortCriteria.ATK, SortCriteria.HP, SortCriteria.Rarity], ExtractSortCriteria("a|h|x|LL|r"));
        Assert.Empty(ExtractSortCriteria(null));

        Assert.Equal([-1, 0, -1], [Compare([3, 1], [3, 2]), Compare([3], [3, 5]), Compare([float.NaN], [-9])]);

        static int Compare(float[] x, float[] y) =>
            SortCards(new() { IID = 1 }, new() { IID = 2 }, new() { [1] = x, [2] = y });
    }

    [Fact]
    public void A_tile_forgets_its_last_look_and_a_long_press_is_no_tap()
    {
        using var game = PlayedGame.Start();
        var slot = KitGallery.Show("Squad").Need("Slot 0");
        var (tile, story) = (new XUIMiniSquadCard(), new List<string>());
        tile.Bind(slot);

        tile.Populate(new FriendlyIDData("squad0001_1_3:4"), showRank: true, showATK: true);
        var blue = slot.Need<UIBorder>("Border: Main").Colour;
        Assert.Equal(["x5", "1"], Texts());
        tile.SetGreyedOut(true);
        tile.Populate("commodityVIP:250", showRank: true, showATK: true);
        Assert.Equal(["250"], Texts());
        tile.Populate("commodityVIP", showRank: true, showATK: true);
        Assert.Equal(["?"], Texts());
        tile.Populate("squad0001_1_3", showRank: false, showATK: true);
        tile.ShowForSortCriteria(SortCriteria.Level);
        Assert.Equal(["3/5"], Texts());
        Assert.Equal(blue, slot.Need<UIBorder>("Border: Main").Colour);
        Assert.Equal(Colour.White, slot.Need<UIImage>("Image: Card").TintColour);
        Assert.Equal(UIImage.ImageType.Material, slot.Need<UIImage>("Image: Card").Type);

        tile.EnableClick(_ => story.Add("tap"));
        tile.EnableLongClick(_ => story.Add("long"), 0.3f);
        tile.EnablePressureTouch(_ => story.Add("right"));
        game.Run("""
            hold "Slot 0" 0.6
            tap "Slot 0"
            wait 0.5
            press right "Slot 0"
            wait 0.1
            release
            """);
        Assert.Equal(["long", "tap", "right"], story);

        string?[] Texts()
        {
            game.Loop.Step(10);
            return
            [
                .. slot.AllBelow<UITextBlock>(inactive: false)
                    .Where(block => block.GetIsVisibleInHierarchy()).Select(block => block.Text),
            ];
        }
    }

    [Fact]
    public void Stat_bars_stack_and_only_a_full_one_reaches_the_end()
    {
        using var game = PlayedGame.Start();
        var page = KitGallery.Show("Squad");
        var panel = new XUIStatPanel();
        panel.Bind(page.Need<UIGrid>("StatPanel"));
        panel.Setup(100, 100, onlyMaxOnAllValues: true, "");
        panel.Populate(
            new Dictionary<DamageElement, float> { [DamageElement.RED] = 30, [DamageElement.BLUE] = 20 },
            new Dictionary<DamageElement, float> { [DamageElement.GREEN] = 50, [DamageElement.YELLOW] = 100 });
        for (var step = 0; step < 30; step++)
        {
            game.Loop.Step();
            panel.Update();
        }

        var full = page.Need<UIGrid>("Grid: ATK Bars").RenderSize.Width / UIManager.DefinitionScalar;
        string[] bars = ["ATK Blue", "ATK Red", "HP Green", "HP Yellow"];
        Assert.Equal(
            [18, 45, 33, 100],
            bars.Select(bar => MathF.Round(100 * page.Need<UIBorder>($"Border: {bar}").Width / full)));
        Assert.Equal("MAXOFF", page.Need<TimelineController>("MSC_MAX_Text").ActiveRange!.Identifier);
    }

    [Fact]
    public void An_icon_holds_only_looks_and_one_released_early_never_arrives()
    {
        using var game = PlayedGame.Start();
        var stage = KitGallery.Show("Upgrade").Need("Image:Type");
        var key = CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>("buildingHQ_9")!.IconAssetKey();

        new UIBuildingIcon(key, stage, 15, 8, Vector3.Zero, rotate: true).Release();
        game.Loop.Step(20);
        Assert.Equal(0, stage.Transform.ChildCount);
        Assert.Null(GameAssetManager.Instance.GetAssetFactory(key)!.Prefab.Alive);

        var icon = new UIBuildingIcon(key, stage, 15, 8, Vector3.Zero, rotate: true);
        game.Loop.Step(20);
        Assert.NotEmpty(icon.GetIconObject()!.AllBelow<MeshRenderer>(inactive: false));
        Assert.Empty(stage.AllBelow<Collider>());
        Assert.Empty(stage.AllBelow<BuildingController>());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_recorder_opens_on_the_page_it_was_left_on()
    {
        using var game = PlayedGame.Start();
        ModalRecorderDialog.InvokeAsync();
        game.Run("""
            wait for "Button: Toggle Mic"
            wait 0.3
            tap "Button: Tab Broadcast"
            back
            wait 0.5
            """);

        ModalRecorderDialog.InvokeAsync();
        game.Driver.WaitFor("Button: Tab Record");
        Assert.False(game.Driver.Sees("Button: Toggle Mic"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_clip_is_refused_when_the_days_views_are_used_and_otherwise_reports_once()
    {
        const string Zone = MenuMode_Helpers.AdZoneIDSpeedBuild;
        using var game = PlayedGame.Start(player => player.Holds("commodityQuickBuildT", 1));
        var (menu, timer) = (MenuController.Instance, game.Player.FindCard("commodityQuickBuildT")!);
        var today = RewardManager.QuantiseToDay(game.Player.Now);
        List<UIAdMovieResult> results = [];

        (timer.TimeStamps, timer.AssignedAmmos) = ([new(today)], [0]);
        menu.PlayUIAdMovie(Zone, done => done(false), results.Add);
        game.Loop.Step(2);
        menu.ShowUIAdFailureDialog(Zone, results[0]);
        game.Run("""
            wait 0.5
            tap "Button: Action"
            wait 0.5
            """);

        timer.TimeStamps = [new(today.AddDays(-1))];
        menu.PlayUIAdMovie(Zone, done => done(false), results.Add);
        game.WaitUntil(() => Window.QuestionText == TextManager.Msg("ADVERT_Thanks"), "the thanks");
        game.Driver.Tap(TextManager.Msg("NATIVE_Close"));
        game.WaitUntil(() => results.Count == 2 && PlayedGame.FrontEndIsOpen, "the clip's end");

        Assert.Equal([UIAdMovieResult.QuantityBlocked, UIAdMovieResult.Success], results);
        Assert.False(Audio.Group("Group_Music").Paused);
        Assert.Empty(game.Problems);
    }
}
