using System.Text.RegularExpressions;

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

    /// <summary>Or else the guides would speak of it, and no hand would come.</summary>
    /// <remarks>Islands, buildings and members are found by the lesson's target. The name is given in the talk itself.</remarks>
    [Fact]
    public void The_screen_of_each_lesson_has_a_spot_for_it()
    {
        var steps = File.ReadAllLines(Path.Combine(Repository.Content, "server", "TutorialData.JSON"));
        var wrong =
            from member in typeof(Lesson).GetFields()
            let lesson = (Lesson)member.GetValue(null)!
            where lesson.Screen is not (MenuModes.NoMode or MenuModes.Archipelago) && lesson != Lesson.EnterName
                && !Array.Exists(steps, step => step.Contains($"\"{lesson.ID}\"") && !step.Contains("\"data\":[]"))
            let screen = FilesIn("Frontend").Where(file => Path.GetFileName(file).HasPrefix($"MenuMode_{lesson.Screen}"))
            where !screen.Any(file => Regex.IsMatch(File.ReadAllText(file), $@"lesson [!=]= Lesson\.{member.Name}\b"))
            select $"MenuMode_{lesson.Screen}.SpotFor does not know Lesson.{member.Name}";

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
