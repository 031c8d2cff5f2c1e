namespace Dravon.Game.Tests;

public class FontTests
{
    [Theory]
    [InlineData("ab", "a|b")]
    [InlineData("a\u200Db", "a|\u200D|b")]
    [InlineData("☀a", "☀|a")]
    [InlineData("❤️a", "❤️|a")]
    [InlineData("👍🏽a", "👍🏽|a")]
    [InlineData("👨‍👩‍👧!", "👨‍👩‍👧|!")]
    [InlineData("🇯🇵🇩", "🇯🇵|🇩")]
    public void A_glyph_is_what_the_reader_sees_as_one(string text, string glyphs)
    {
        var found = new List<string>();
        for (var i = 0; i < text.Length; i++)
        {
            var start = i;
            _ = UIFontManager.SplitMultiCodePointString(text, ref i, out var key, text.Length - 1);
            found.Add(text[start..(i + 1)]);
            Assert.Equal(found[^1].Length > 2, key < 0);
        }

        Assert.Equal(glyphs, string.Join('|', found));
    }

    [Theory]
    [InlineData("باب", "\uFE8F\uFE8E\uFE91")]
    [InlineData("سلام", "\uFEE1\uFEFC\uFEB3")]
    [InlineData("a אב 12.5 ג b", "a ג 12.5 בא b")]
    [InlineData("א (ב)", "(ב) א")]
    [InlineData("א ١٢", "12 א")]
    public void Right_to_left_runs_are_joined_and_turned(string text, string shown) =>
        Assert.Equal(shown, UIFont.ArabicShaping(text));

    [Fact]
    public void Quotes_become_plain_in_pairs_and_half_a_surrogate_pair_spoils_nothing()
    {
        using var stage = new UiStage("""
            <UITextBlock name="Block" fontStyle="Ingame_Plain" /> <UISystemText name="Free" fontStyle="System_Plain" />
            """);

        stage.Get<UITextBlock>("Block").Text = stage.Get<UISystemText>("Free").Text = "\u201Ea\u201C\uD83D";
        stage.Step();

        Assert.Equal("\"a\"\uFFFD", stage.Get<UISystemText>("Free").Text);
        Assert.Equal(16, stage.VerticesOf("Block").Length);
        Assert.Empty(stage.Problems);
    }

    [Fact]
    public void Texts_show_their_own_glyphs_in_the_very_step_in_which_the_atlas_is_wiped()
    {
        using var stage = new UiStage("""
            <UITextBlock name="Before" text="A" fontStyle="Ingame_Plain" />
            <UITextBlock name="Flood" fontStyle="Ingame_Plain" width="600" />
            <UITextBlock name="Away" text="B" fontStyle="Ingame_Outline" />
            """);
        var flood = stage.Get<UITextBlock>("Flood");
        stage.Get<UITextBlock>("Away").Host.Active = false;
        var generation = UIFontManager.Generation;

        for (var code = 0xAC00; UIFontManager.Generation == generation; code += 70)
        {
            flood.Text = string.Concat(Enumerable.Range(code, 70).Select(char.ConvertFromUtf32));
            stage.Step();
            AssertFirstGlyphIsInAtlas(stage, "Before");
            AssertFirstGlyphIsInAtlas(stage, "Flood");
            Assert.Equal(4 * 70, stage.VerticesOf("Flood").Length);
        }

        Assert.Empty(stage.Get<UITextBlock>("Away").FontStyle!.Font!.FontInfo!.CharacterMap);
        stage.Get<UITextBlock>("Away").Host.Active = true;
        stage.Step();
        AssertFirstGlyphIsInAtlas(stage, "Away");
        Assert.Empty(stage.Problems);
    }

    [Fact]
    public void Another_font_behind_a_style_resets_its_texts()
    {
        using var stage = new UiStage("""<UITextBlock name="Text" text="Wall" fontStyle="Ingame_Outline" />""");
        var block = stage.Get<UITextBlock>("Text");
        var width = block.RenderSize.Width;

        UIFontStyle.Substitute(
            UIFontStyle.Find("ingame_outline"), Packaged.Find<UIFontStyle>("Ingame_Outline_Russian"));
        stage.Step();

        Assert.NotEqual(width, block.RenderSize.Width);
        AssertFirstGlyphIsInAtlas(stage, "Text");
    }

    [Fact]
    public void Fallbacks_are_searched_in_order_even_in_a_circle_and_a_giant_glyph_is_left_out()
    {
        using var stage = new UiStage();
        UIFontStyle Style(int size, params char[] covered) => new()
        {
            Font = new()
            {
                Type = UIFont.FontType.System,
                Name = "Dosis-Bold",
                DynamicFontSizeSD = size,
                FontInfoSD =
                    new() { CharacterInfo = [.. covered.Select(c => new UIFont.CharInformation { CharID = c })] },
            },
        };
        UIFontStyle first = Style(16, 'a'), second = Style(64, 'b'), giant = Style(3000, 'W');
        first.Font!.FallbackFontStyles = [second, giant];
        second.Font!.FallbackFontStyles = [first];

        UIFontManager.RequestCharactersInTexture("abdW", first);

        var glyphs = first.Font.FontInfo!.CharacterMap;
        Assert.Equal(['a', 'b', 'd'], glyphs.Keys.Order());
        Assert.True(glyphs['b'].H > 3 * glyphs['d'].H);
    }

    [Fact]
    public void A_dynamic_font_grows_its_texture_and_its_texts_follow()
    {
        using var stage = new UiStage("""<UITextBlock name="Text" />""");
        var style = new UIFontStyle { Font = new() { Type = UIFont.FontType.Dynamic } };
        style.Font.DynamicFontAsset = new DynamicFont { FontName = "Dosis-Bold", FontSize = 120 };
        var block = stage.Get<UITextBlock>("Text");

        (block.FontStyle, block.Text) = (style, "ABCDEFGHIJKLMNOPQRSTUVWXYZ");
        stage.Step(2);

        Assert.True(stage.MaterialOf("Text")!.MainTexture!.Width > 256);
        Assert.Equal(4 * 26, stage.VerticesOf("Text").Length);
        AssertFirstGlyphIsInAtlas(stage, "Text");
    }

    [Fact]
    public void Texts_share_a_material_only_if_their_outlines_agree_too()
    {
        using var stage = new UiStage("""
            <UITextBlock name="A" text="a" fontStyle="Ingame_Outline" />
            <UITextBlock name="B" text="b" fontStyle="Ingame_Outline" fontScale="2" />
            <UITextBlock name="Red" text="c" fontStyle="Ingame_Outline" fontSecondaryColour="#ff0000" />
            <UITextBlock name="Plain" text="d" fontStyle="Ingame_Plain" />
            """);

        Assert.Same(stage.MaterialOf("A"), stage.MaterialOf("B"));
        Assert.NotSame(stage.MaterialOf("A"), stage.MaterialOf("Plain"));
        Assert.Equal(0, stage.MaterialOf("A")!.GetColour("_OutlineColor").R);
        Assert.Equal(0.5f, stage.MaterialOf("Red")!.GetColour("_OutlineColor").R);
    }

    [Fact]
    public void A_text_in_the_world_draws_at_once_and_keeps_its_gradient_to_itself()
    {
        using var stage = new UiStage(world: """
            <UITextBlockCustom name="A" fontStyle="Ingame_Outline" textHorizontalAlignment="Center" />
            <UITextBlockCustom name="B" text="5" fontStyle="Ingame_Outline" />
            """);
        var text = stage.Get<UITextBlockCustom>("A");

        text.SetOverrideColours(Colour.Red, Colour.Blue);
        text.RefreshText = "12";
        text.RefreshText = "345";

        Assert.Equal(0, stage.MeshOf("A")!.Bounds.Center.X, 1f);
        Assert.Equal(Colour.Red, stage.MaterialOf("A")!.GetColour("_GradColor_2"));
        Assert.Equal(Colour.White, stage.MaterialOf("B")!.GetColour("_GradColor_2"));
    }

    [Fact]
    public void A_free_text_wraps_or_shrinks_to_its_width()
    {
        const string Text = """text="A long name of a player" fontStyle="System_Plain" """;
        using var stage = new UiStage($"""
            <UISystemText name="Free" {Text} />
            <UISystemText name="Wrapped" {Text} maxWidth="100" />
            <UISystemText name="Shrunk" {Text} maxWidth="100" singleLine="true" scaleToFit="Down" />
            """);
        Vector3 SizeOf(string name) => stage.MeshOf(name)!.Bounds.Size;

        Assert.True(SizeOf("Wrapped").X <= 100 && SizeOf("Wrapped").Y > 1.8f * SizeOf("Free").Y);
        Assert.Equal(100, SizeOf("Shrunk").X, 0.01f);
        Assert.Equal(SizeOf("Free").Y * 100 / SizeOf("Free").X, SizeOf("Shrunk").Y, 0.01f);
    }

    static void AssertFirstGlyphIsInAtlas(UiStage stage, string name)
    {
        var block = stage.Get<UITextBlock>(name);
        var info = block.FontStyle!.Font!.FontInfo!;
        var glyph = info.CharacterMap[block.Text[0]];
        var corner = stage.MeshOf(name)!.Uv(0)[0];

        Assert.Equal(glyph.UvX, corner.X % 2 * info.ScaleW, 0.01f);
        Assert.Equal(glyph.UvY + glyph.UvH, (1 - corner.Y) * info.ScaleH, 0.01f);
    }
}
