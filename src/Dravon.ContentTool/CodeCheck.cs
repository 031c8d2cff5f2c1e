using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

/// <summary>Follows the names that the game's code spells out, and logs those that name nothing.</summary>
/// <remarks>Played tests find the rest, but only on the paths that they take.</remarks>
public sealed partial class CodeCheck(NameCheck names)
{
    /// <summary>How code in that folder takes a name, and what it puts before it.</summary>
    static readonly (NameKind Kind, Regex Pattern, string Folder, string Beginning)[] Uses =
    [
        (NameKind.TextKey, AskedText, "", ""), (NameKind.TextKey, FirstChoice, "", ""),
        (NameKind.TextKey, SecondChoice, "", ""), (NameKind.TextKey, Topic, "Tutorial", "TUTORIALDIALOG_"),
        (NameKind.TextKey, LaterTopic, "Tutorial", "TUTORIALDIALOG_"), (NameKind.Sprite, DrawnSprite, "", ""),
        (NameKind.Sound, PostedSound, "", ""), (NameKind.Scene, ScreenScene, "", ""),
        (NameKind.Dialog, NamedDialog, "", ""), (NameKind.Element, NeededElement, "", ""),
        (NameKind.Asset, LoadedGroup, "Frontend", "Assets/Scenes/FrontEnd/"),
    ];

    /// <summary>They begin like texts and are none: elements of a fight's screen, a setting, kinds of reminders, an optional text.</summary>
    static readonly string[] NoTexts = ["HUD_", "GACHA_EPI", "PVP_ShieldExpired", "SQUAD_MemberPromoted", "CARDEVENT_BUYCOUNTTEXT_"];

    [GeneratedRegex("""(?:TextManager\.Msg\(|SetManagedText\(|TextManagerMessage = )"(\w+)"[,;)]""")]
    static partial Regex AskedText { get; }

    [GeneratedRegex("""\bMsg\([^"]* \? "(\w+)" : """)]
    static partial Regex FirstChoice { get; }

    [GeneratedRegex("""\bMsg\([^"]* \? "\w+" : "(\w+)"[,)]""")]
    static partial Regex SecondChoice { get; }

    [GeneratedRegex("""\b(?:Tell|Ask|AskOnce|TellOnce|TellAtHarbour)\((?:Lesson\.\w+, )?"(\w+)\b""")]
    static partial Regex Topic { get; }

    [GeneratedRegex("""\b(?:TellIfDue|SendOut|SendToIsland)\([^,]+, "(\w+)\b""")]
    static partial Regex LaterTopic { get; }

    [GeneratedRegex("""(?:AtlasSprite = |SetBorderSprite\(|SetImageAtlasSprite\()"([\w ]+)"[;)]""")]
    static partial Regex DrawnSprite { get; }

    [GeneratedRegex("""Audio\.Post\("([\w/]+)"[,)]""")]
    static partial Regex PostedSound { get; }

    [GeneratedRegex("""(?:Scene = |DoEnumerateScenes\(\) => \[|class MenuMode_\w+\(\) : \w+\()"([^"]+)"[;\])]""")]
    static partial Regex ScreenScene { get; }

    [GeneratedRegex("""(?:\bFetch<\w+>\("|"UIRoot:)(?!UIRoot:)([^"{]+)"[;,)]""")]
    static partial Regex NamedDialog { get; }

    [GeneratedRegex("""(?:\bNeed<UI\w+>\(|\bBindButton\(|\.Bind\(\w+, )"([^"]+)"[,)]""")]
    static partial Regex NeededElement { get; }

    [GeneratedRegex("""(?:\b(?:InvokeWhenLoaded|EnsureGroupLoaded)\(|SceneGroupID = )"(\w+)"[;,)]""")]
    static partial Regex LoadedGroup { get; }

    /// <summary>Whatever begins like a text, also on its way through a helper. Before "{" code goes on with the key.</summary>
    [GeneratedRegex("""(?<!\b(?:HasPrefix|GetHasMessage)\()"([A-Z][A-Za-z0-9]*_\w*)(["{])""")]
    static partial Regex LikeText { get; }

    /// <param name="code">The folder of the game's subsystems.</param>
    public void Follow(string code)
    {
        foreach (var file in Directory.EnumerateFiles(code, "*.cs", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var uses = Array.FindAll(Uses, use => Path.GetRelativePath(code, file).HasPrefix(use.Folder));
            foreach (var (index, line) in File.ReadLines(file).Index().Where(line => !line.Item.TrimStart().HasPrefix("//")))
            {
                var spelt =
                    from use in uses
                    from match in use.Pattern.Matches(line)
                    let name = use.Beginning + match.Groups[1].Value
                    where !names.Exists(use.Kind, name)
                    select (use.Kind, name);
                var passedOn =
                    from match in LikeText.Matches(line)
                    let name = match.Groups[1].Value
                    where !Array.Exists(NoTexts, name.HasPrefix)
                        && names.IsUnknownText(name, goesOn: match.Groups[2].Value == "{")
                    select (NameKind.TextKey, name);

                foreach (var (kind, name) in spelt.Union(passedOn))
                    Log.Error($"{file}({index + 1}): there is no {kind} \"{name}\"");
            }
        }
    }
}
