namespace Dravon.Game.Tests;

public class HostileTextTests
{
    static readonly string[] Pieces =
    [
        "<", ">", "<#", "<#ff0000>", "</>", "<?", "<?commodityGem>", "<?commodityGem:1e38>", "<?:-1>",
        " ", "\n", "\r", "\0", "\u0011", "a", "W", "7", "\uD83D", "\uDE00", "😀", "\u200D", "\uFE0F", "🇯",
        "لا", "ب", "(", "\u0301", "。", "語",
    ];

    static readonly float[] Widths = [0, 1, 40, 600];

    [Theory]
    [InlineData("English")]
    [InlineData("Japanese")]
    public void Any_text_in_any_room_is_laid_out_and_built(string language)
    {
        using var stage = new UiStage("""
            <UIImage atlas="UIElements" atlasSprite="commodityGem" />
            <UIStackPanel name="Room" width="100" clipContents="true">
              <UITextBlock name="a" fontStyle="Ingame_Outline" textHorizontalAlignment="Justify" verticalPack="true" />
              <UITextBlock name="b" fontStyle="Ingame_Plain" scaleToFit="Both" fontSpacing="ForcedProportionalNumericOnly" />
              <UITextBlock name="c" fontStyle="Ingame_Numbers" singleLine="true" scaleToFit="Down" textOrientation="Left" />
              <UIGrid><UITextBlock name="d" fontStyle="Ingame_Plain" decomposeMethod="Native" /></UIGrid>
              <UIGrid><UITextBlock name="e" fontStyle="Ingame_Plain" decomposeMethod="Callback" /></UIGrid>
              <UISystemText fontStyle="System_Plain" />
              <UISystemText fontStyle="System_Outline" singleLine="true" scaleToFit="Both" />
            </UIStackPanel>
            """);
        Prefs.Set(LanguageManager.LanguageKey, language);
        LanguageManager.SelectLanguage();
        var room = stage.Get<UIStackPanel>("Room");
        var blocks = "abcde".Select(name => stage.Get<UITextBlock>($"{name}")).ToList();
        Rng.Seed(7);

        for (var round = 0; round < 120; round++)
        {
            var text = round < Pieces.Length
                ? string.Concat(Enumerable.Repeat(Pieces[round], 150))
                : string.Concat(Enumerable.Range(0, Rng.Range(0, 30)).Select(_ => AnyOf(Pieces)));
            room.Width = AnyOf(Widths);
            blocks.ForEach(block => block.Text = text);
            foreach (var free in room.Children.OfType<UISystemText>())
                free.Text = text;
            stage.Step();
        }

        Assert.Empty(stage.Problems);
    }

    static T AnyOf<T>(T[] choices) => choices[Rng.Range(0, choices.Length)];
}
