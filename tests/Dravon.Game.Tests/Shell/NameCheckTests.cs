/*
 * Checks the tools that find misspelt names, in prefabs with NameCheck and in C# code with
 * CodeCheck, and what the running game does about one. The first two tests write a small faulty
 * file to a temporary folder, let the tool read it and expect exactly one problem in the log, with
 * file, line and kind of name. The LogWatch must exist before the tool runs, since it collects the
 * problems.
 */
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
        // The element stands on the second line, hence the "(2)" in the expected message.
        File.WriteAllText(folder["Wrong.prefab"], $"<Object>\n  {element}\n</Object>");
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content, folder.Path] });
        var names = new NameCheck(Repository.Content);

        // The file is checked in two ways, by the paths in its text and by the members of its
        // loaded components. Together they must report the mistake once, not twice.
        names.FollowPaths(folder["Wrong.prefab"]);
        names.FollowMembers(folder["Wrong.prefab"], Packaged.Load<SceneObject>("Wrong.prefab")!.AllBelow<Component>());

        Assert.EndsWith($"Wrong.prefab(2): there is no {wrong}", Assert.Single(log.Problems));
    }

    /// <summary>
    /// The rows include names that the code completes. An interpolated key is checked by its fixed
    /// beginning, up to the brace, and Tell's "Quests_9" is looked up with TUTORIALDIALOG_ in
    /// front.
    /// </summary>
    [Theory]
    [InlineData("""TextManager.Msg("QUITDIALOG_Promt")""", "TextKey \"QUITDIALOG_Promt\"")]
    [InlineData("""ShowNotice("SQUAD_MaxGeneralBufs")""", "TextKey \"SQUAD_MaxGeneralBufs\"")] // which adds "_Title" and so on
    [InlineData("""var key = $"RBase_Titel_{why}";""", "TextKey \"RBase_Titel_\"")]
    [InlineData("""Tell("Quests_9")""", "TextKey \"TUTORIALDIALOG_Quests_9\"")]
    [InlineData("""icon.AtlasSprite = "Icon_Golld";""", "Sprite \"Icon_Golld\"")]
    [InlineData("""Audio.Post("Hud/Selct")""", "Sound \"Hud/Selct\"")]
    [InlineData("""protected override string[] DoEnumerateScenes() => ["MenuScene_Harbor"];""", "Scene \"MenuScene_Harbor\"")]
    [InlineData("""Fetch<ModalQuitDialog>("UIRoot:QuitDialg")""", "Dialog \"QuitDialg\"")]
    [InlineData("""dialog => dialog.Host.Name == "UIRoot:ShopDialg");""", "Dialog \"ShopDialg\"")]
    [InlineData("""Host.Need<UITextBlock>("TextBlock:Titel")""", "Element \"TextBlock:Titel\"")]
    [InlineData("""BindButton("Button: Qit", OnClickQuit);""", "Element \"Button: Qit\"")]
    public void So_is_one_in_the_games_code(string line, string wrong)
    {
        using var folder = new TempFolder();
        using var log = new LogWatch();
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(folder["Tutorial"]).FullName, "Wrong.cs"), $"// \"SQUAD_Not\"\n{line}");
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content] });

        new CodeCheck(new(Repository.Content)).Follow(folder.Path);

        Assert.EndsWith($"Wrong.cs(2): there is no {wrong}", Assert.Single(log.Problems));
    }

    [Fact]
    public void A_missing_element_is_told_and_the_screen_goes_on()
    {
        using var loop = GameLoop.Headless();
        using var log = new LogWatch();

        // Need must return a usable text block even though the object has none, or setting the
        // text would throw.
        new SceneObject("Dialog").Need<UITextBlock>("TextBlock:Titel").Text = "Still works";

        Assert.Equal(
            $"{Log.WrongNameMark}there is no UITextBlock \"TextBlock:Titel\" for Dialog", Assert.Single(log.Problems));
    }
}
