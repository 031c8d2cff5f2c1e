using Dravon.ContentTool;

namespace Dravon.Game.Tests;

public sealed class NameCheckTests
{
    [Theory]
    [InlineData("""<UITextBlock textManagerMessage="QUITDIALOG_Promt" />""", "TextKey \"QUITDIALOG_Promt\"")]
    [InlineData("""<UIBorder atlasSprite="Button_Gren" />""", "Sprite \"Button_Gren\"")]
    [InlineData("""<EffectSound event="Explosion/Smal" />""", "Sound \"Explosion/Smal\"")]
    [InlineData("""<UITextBlock text="Assets/World/Weapons/popgn" />""", "Asset \"Assets/World/Weapons/popgn\"")]
    public void A_misspelt_name_is_told_with_its_file_and_line(string element, string wrong)
    {
        using var folder = new TempFolder();
        using var log = new LogWatch();
        File.WriteAllText(folder["Wrong.prefab"], $"<Object>\n  {element}\n</Object>");
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content, folder.Path] });
        var names = new NameCheck(Repository.Content);

        names.FollowPaths(folder["Wrong.prefab"]);
        names.FollowMembers(folder["Wrong.prefab"], Packaged.Load<SceneObject>("Wrong.prefab")!.AllBelow<Component>());

        Assert.EndsWith($"Wrong.prefab(2): there is no {wrong}", Assert.Single(log.Problems));
    }

    [Fact]
    public void A_missing_element_is_told_and_the_screen_goes_on()
    {
        using var loop = GameLoop.Headless();
        using var log = new LogWatch();

        new SceneObject("Dialog").Need<UITextBlock>("TextBlock:Titel").Text = "Still works";

        Assert.Equal(
            $"{Log.WrongNameMark}there is no UITextBlock \"TextBlock:Titel\" for Dialog", Assert.Single(log.Problems));
    }
}
