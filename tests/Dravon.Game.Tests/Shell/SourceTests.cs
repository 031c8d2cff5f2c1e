using System.Text.RegularExpressions;
using Dravon.ContentTool;

namespace Dravon.Game.Tests;

/// <summary>What the compiler cannot see in the game's own source.</summary>
public sealed partial class SourceTests
{
    static readonly string Game = Path.Combine(Repository.Root, "src", "Dravon.Game");

    [GeneratedRegex(@"^(?:[a-z]+ )*(?:class|struct|enum|interface|record) ([A-Z]\w+)", RegexOptions.Multiline)]
    internal static partial Regex Declaration { get; }

    [GeneratedRegex("""//.*|"(?:[^"\\\n]|\\.)*"|(\b[A-Z]\w+)""")]
    internal static partial Regex NameInCode { get; }

    [GeneratedRegex(@"AddManagedMode<(\w+)>\(MenuModes\.(\w+)")]
    internal static partial Regex Registration { get; }

    /// <summary>Its class, or where something leads to it.</summary>
    [GeneratedRegex(@"(?<=sealed (?:partial )?class |\bMenuModes\.)(MenuMode_\w+|(?<=MenuModes\.)\w+)")]
    internal static partial Regex Screen { get; }

    [Fact]
    public void The_general_folders_know_the_game_only_where_they_must()
    {
        string[] must =
        [
            "GameAssetManager", "TimelineEventApplyDamageToPlayer", "TimelineEventHandlerCameraShake",
            "TimelineEventHandlerSendFireMessage", "UIMeshSpawner", "UITextSpawner",
        ];
        var ofTheGame = FilesIn("Frontend", "Combat", "Hud").SelectMany(file => Names(Declaration, file)).ToHashSet();
        ofTheGame.ExceptWith(FilesIn("Ui", "Timeline", "Assets").SelectMany(file => Names(Declaration, file)));

        var reaching =
            from file in FilesIn("Ui", "Timeline", "Assets")
            where !must.Contains(Path.GetFileNameWithoutExtension(file))
            from name in Names(NameInCode, file).Intersect(ofTheGame)
            select $"{Path.GetRelativePath(Game, file)} names {name}";

        ExpectNone(reaching);
    }

    /// <summary>Played tests find the rest, but only on the paths that they take.</summary>
    /// <param name="beginning">What the code that takes the name puts before it.</param>
    [Theory]
    [InlineData(NameKind.TextKey, """(?:TextManager\.Msg\(|SetManagedText\(|TextManagerMessage = )"(\w+)"[,;)]""")]
    [InlineData(NameKind.TextKey, """\bMsg\([^"]* \? "(\w+)" : """)]
    [InlineData(NameKind.TextKey, """\bMsg\([^"]* \? "\w+" : "(\w+)"[,)]""")]
    [InlineData(NameKind.TextKey, """\bMsg\(\$"(\w+_)\{""")]
    [InlineData(NameKind.TextKey, """\x22(TUTORIALDIALOG_\w+[a-zA-Z0-9])\x22""")]
    [InlineData(NameKind.TextKey, """\b(?:Tell|Ask|SendToStrip|SendToSquad|TellAtHarbour|ExplainPromotion)\((?:TutorialType\.\w+, )?"(\w+)\b""", "Tutorial", "TUTORIALDIALOG_")]
    [InlineData(NameKind.TextKey, """\b(?:TellIfDue|TellOnce)\([^,]+, "(\w+)\b""", "Tutorial", "TUTORIALDIALOG_")]
    [InlineData(NameKind.Sprite, """(?:AtlasSprite = |SetBorderSprite\(|SetImageAtlasSprite\()"([\w ]+)"[;)]""")]
    [InlineData(NameKind.Sound, """Audio\.Post\("([\w/]+)"[,)]""")]
    [InlineData(NameKind.Scene, """(?:Scene = |DoEnumerateScenes\(\) => \[|class MenuMode_\w+\(\) : \w+\()"([^"]+)"[;\])]""")]
    [InlineData(NameKind.Dialog, """\b(?:Fetch|FindDialogObject)<\w+>\("(?:UIRoot:)?([^"]+)"\)""")]
    [InlineData(NameKind.Asset, """(?:\b(?:InvokeWhenLoaded|EnsureGroupLoaded)\(|SceneGroupID = )"(\w+)"[;,)]""", "Frontend", "Assets/Scenes/FrontEnd/")]
    public void The_names_that_code_spells_out_exist(
        NameKind kind, string pattern, string folder = "", string beginning = "")
    {
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content] });
        var (names, use) = (new NameCheck(Repository.Content), new Regex(pattern));

        var wrong =
            from file in FilesIn(folder)
            from line in File.ReadLines(file).Index()
            from match in use.Matches(line.Item)
            where !names.Exists(kind, beginning + match.Groups[1].Value)
            select $"{Path.GetRelativePath(Game, file)}({line.Index + 1}): {beginning}{match.Groups[1]}";

        ExpectNone(wrong);
    }

    [Fact]
    public void Every_screen_is_registered()
    {
        var code = FilesIn("").Select(file => (File: file, Text: File.ReadAllText(file))).ToList();
        var registered = code.SelectMany(file => Registration.Matches(file.Text))
            .SelectMany(match => new[] { match.Groups[1].Value, match.Groups[2].Value })
            .ToHashSet();

        var wrong =
            from file in code
            from screen in Screen.Matches(file.Text)
            let name = screen.Groups[1].Value
            where !registered.Contains(name)
            let line = file.Text.AsSpan(0, screen.Index).Count('\n') + 1
            select $"{Path.GetRelativePath(Game, file.File)}({line}): {name} is not in RegisterLogicModes";

        ExpectNone(wrong);
    }

    /// <summary>Names every place in full, where an assertion about collections would cut them short.</summary>
    static void ExpectNone(IEnumerable<string> places)
    {
        var all = string.Join('\n', places);
        Assert.True(all.Length == 0, all);
    }

    static IEnumerable<string> FilesIn(params string[] folders) => folders.SelectMany(
        folder => Directory.EnumerateFiles(Path.Combine(Game, folder), "*.cs", SearchOption.AllDirectories));

    static IEnumerable<string> Names(Regex pattern, string file) =>
        pattern.Matches(File.ReadAllText(file)).Select(match => match.Groups[1].Value);
}
