namespace Dravon.Game.Tests;

public class TextLayoutTests
{
    /// <summary>A block whose glyphs are all 10 wide and 20 high.</summary>
    static UITextBlock Block(UiStage stage, string text, float width = float.NaN)
    {
        var style = new UIFontStyle();
        style.Font!.ImageResourceSD = "app/resources/fonts/Ingame_Numbers_SD.png";
        style.Font.FontInfoSD.LineHeight = 20;
        style.Font.FontInfoSD.CharacterInfo =
        [
            .. "abcdefgh <>#島へよう一。「0,%".Select(
                c => new UIFont.CharInformation { CharID = c, W = c == ' ' ? 0 : 10, H = 20, AdvanceX = 10 }),
        ];

        var block = stage.Get<UITextBlock>("Text");
        (block.FontStyle, block.Text, block.Width) = (style, text, width);
        stage.Step();
        return block;
    }

    static UiStage Stage(string attributes = "") => new($"""
        <UIImage atlas="UIElements" atlasSprite="commodityGem" />
        <UIGrid name="Panel"><UITextBlock name="Text" {attributes} /></UIGrid>
        """);

    static string Lines(UITextBlock block) =>
        string.Join('|', block.LineInfo.Select(line => block.ConvertedText[line.StartIndex..(line.EndIndex + 1)]));

    [Theory]
    [InlineData("", 50, "")]
    [InlineData("ab cd", 45, "ab|cd")]
    [InlineData("ab cd", 50, "ab cd")]
    [InlineData("abcdefgh ab", 30, "abcdefgh|ab")]
    [InlineData("ab  cd", 45, "ab| cd")]
    [InlineData("ab \n\ncd", 100, "ab||cd")]
    [InlineData("<#ff0000>ab</> cd", 50, "<#ff0000>ab</> cd")]
    [InlineData("ab <?commodityGem:0.5> cd", 55, "ab|<?commodityGem:0.5>|cd")]
    [InlineData("島へよう", 25, "島へよう")] // English breaks at spaces only
    public void Lines_break_between_words(string text, float width, string lines)
    {
        using var stage = Stage();

        Assert.Equal(lines, Lines(Block(stage, text, width)));
    }

    [Fact]
    public void A_running_number_stays_until_the_next_text()
    {
        using var stage = Stage();
        var block = Block(stage, "ab");

        block.ShowNumber(1000);
        stage.Step();
        Assert.Equal("1,000", Lines(block));

        block.Host.Active = false;
        block.Host.Active = true;
        stage.Step();
        Assert.Equal("1,000", Lines(block));

        block.Text = "cd";
        stage.Step();
        Assert.Equal("cd", Lines(block));
    }

    [Theory]
    [InlineData(49, "ab|cd|ef")]
    [InlineData(75, "ab cd|ef")]
    [InlineData(80, "ab cd ef")]
    public void A_text_breaks_anew_if_it_gets_more_room_than_it_was_measured_in(float width, string lines)
    {
        using var stage = Stage();
        var block = Block(stage, "ab cd ef");

        block.Measure(new(45, 100));
        block.Arrange(new(0, 0, width, 100));
        Assert.Equal(lines, Lines(block));
    }

    [Theory]
    [InlineData("島へよう", 25, "島へ|よう")]
    [InlineData("島へ。よう", 25, "島|へ。|よう")]
    [InlineData("島「へよ", 25, "島|「へ|よ")]
    [InlineData("島abcへ", 35, "島|abc|へ")]
    [InlineData("島へ00,0b%よ", 65, "島へ|00,0b%|よ")]
    [InlineData("島へ", 5, "島|へ")] // glyphs wider than the box must not wrap for ever
    [InlineData("よう島へよう", 45, "よう|島へよう")] // a phrase stays whole
    [InlineData("よ島へようよ", 55, "よ島へよう|よ")] // but does not leave the line before it nearly empty
    [InlineData("へ島よう一", 45, "へ|島よう一")] // nor is a word cut that only looks like two
    public void Japanese_breaks_between_characters(string text, float width, string lines)
    {
        using var stage = Stage();
        Prefs.Set(LanguageManager.LanguageKey, "Japanese");
        LanguageManager.SelectLanguage();
        var block = Block(stage, text, width);

        Assert.Equal(lines, Lines(block));
        Assert.Equal(20 * lines.Split('|').Length, block.DesiredSize.Height);
    }

    [Theory]
    [InlineData("a<#ff0000>b</>c", "WRW")]
    [InlineData("<#ff0000>a<＃ffffff>b</>c</></>d", "RWRW")]
    [InlineData("<#ff0000>a </>\nb", "RW")]
    [InlineData("<#zz>a<b", "WWW")]
    [InlineData("<#FFFF0000>a", "R")]
    public void Tags_colour_their_glyphs(string text, string colours)
    {
        using var stage = Stage();
        Block(stage, text);

        var drawn = stage.MeshOf("Text")!.Colours.ToArray().Chunk(4).Select(quad => quad[0] == Colour.Red ? 'R' : 'W');
        Assert.Equal(colours, string.Concat(drawn));
    }

    [Theory]
    [InlineData("Down", 20, 20)]
    [InlineData("Down", 80, 40)]
    [InlineData("Up", 80, 80)]
    [InlineData("Up", 20, 40)]
    [InlineData("Both", 60, 60)]
    public void A_single_line_fits_as_its_mode_allows(string mode, float room, float width)
    {
        using var stage = Stage($"""singleLine="true" scaleToFit="{mode}" """);
        Block(stage, "abcd", room);

        Assert.Equal(width, stage.MeshOf("Text")!.Bounds.Size.X, 0.01f);
    }

    [Theory]
    [InlineData("Normal", -50, 50, -40, 30)]
    [InlineData("Right", 50, 50, 30, 40)]
    [InlineData("Left", -50, -50, -30, -40)]
    [InlineData("UpsideDown", 50, -50, 40, -30)]
    public void A_turned_text_begins_in_its_own_top_left_corner(
        string orientation, float x0, float y0, float x2, float y2)
    {
        using var stage = Stage($"""textOrientation="{orientation}" height="100" """);
        Block(stage, "a", 100);

        Assert.Equal(
            (new Vector3(x0, y0, 0), new Vector3(x2, y2, 0)),
            (stage.VerticesOf("Text")[0], stage.VerticesOf("Text")[2]));
    }

    [Fact]
    public void Each_inline_picture_stands_at_its_place_and_goes_with_its_text()
    {
        using var stage = Stage("""decomposeMethod="Native" """);
        var block = Block(stage, "a<?commodityGem:0.5>b cd<?commodityGem:0.5>", 60);
        var panel = stage.Get<UIGrid>("Panel").Host;

        Assert.Equal([new(10, 0), new(20, 32)], panel.AllBelow<UIImage>().Select(image => image.Offset));
        Assert.Equal(new Size(60, 64), panel.Get<UIGrid>()!.RenderSize);

        block.Visibility = UIElement.VisibilityType.Hidden;
        Assert.All(panel.AllBelow<UIImage>(), image => Assert.False(image.GetIsVisibleInHierarchy()));

        block.Text = "ab";
        stage.Step();
        Assert.Empty(panel.AllBelow<UIImage>());
    }

    [Fact]
    public void A_token_handler_builds_lines_of_runs_and_its_own_elements()
    {
        using var stage = Stage("""decomposeMethod="Callback" """);
        stage.Get<UITextBlock>("Text").TokenHandler = (token, _) => new SceneObject(token).Add<UIElement>();
        Block(stage, "ab<?Key>c d<?commodityGem>", 40);

        var lines = stage.Get<UIStackPanel>("StackPanel:Text (Decomposed)").Children
            .Select(line => line.Children.Select(part => (part as UITextBlock).Alive?.Text ?? part!.Name))
            .Select(parts => string.Join(',', parts));
        Assert.Equal(["ab,Key,c", "d,commodityGem"], lines);
    }

    [Fact]
    public void A_text_shrinks_to_its_height_but_never_to_nothing()
    {
        using var stage = new UiStage($"""
            <UIGrid width="200" height="1">
              <UITextBlock name="Text" text="Far too high" fontStyle="Ingame_Plain" minHeight="5">
                <Component type="UIScaleTextToFitHeight" />
              </UITextBlock>
            </UIGrid>
            """);

        stage.Step(60);

        Assert.InRange(stage.Get<UITextBlock>("Text").FontScale, 0.01f, 0.2f);
    }
}
