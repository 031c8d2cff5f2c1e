using System.Collections;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

/// <summary>Follows the texts in content and data that name something else, and logs those that name nothing.</summary>
/// <remarks>It needs a running loop that has mounted the folder.</remarks>
public sealed partial class NameCheck
{
    const BindingFlags OwnMembers =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly string[] Written = [".scene", ".prefab", ".asset", ".mat", ".controller", ".clip", ".JSON"];

    readonly string folder;
    readonly HashSet<string> paths = new(StringComparer.OrdinalIgnoreCase);
    readonly HashSet<string> sprites;
    readonly HashSet<string> elements;
    readonly HashSet<string> texts;
    readonly CardCatalog cards;
    readonly Dictionary<Type, (FieldInfo Field, NameKind? Kind)[]> fieldsByType = [];

    public NameCheck(string folder)
    {
        this.folder = folder;
        foreach (var path in Packaged.List())
        {
            // Code adds the extension to some paths, and a file's name or a building's look to others.
            paths.UnionWith([path, Path.ChangeExtension(path, null), path.Replace("_a.prefab", "")]);
            for (var end = path.IndexOf('/'); end > 0; end = path.IndexOf('/', end + 1))
                paths.Add(path[..end]);
        }

        sprites =
        [
            .. Packaged.List(extension: ".asset").Select(Packaged.Load<EngineObject>).OfType<UIAtlas>()
                .SelectMany(atlas => atlas.GetSpriteNames()),
        ];
        elements =
        [
            .. Packaged.List(extension: ".scene").Concat(Packaged.List("Assets/Interface/", ".prefab"))
                .SelectMany(file => ElementName.Matches(ReadFile(file))).Select(element => element.Groups[1].Value),
        ];
        texts =
        [
            .. Json.Read<Dictionary<string, string>>(ReadFile($"server/{TextManager.DatabaseName}_en.JSON")).Keys,
            .. Json.Read<Dictionary<string, Dictionary<string, string>>>(ReadFile(TextCheck.MinimalTexts))["en"].Keys,
        ];
        cards = CardCatalog.Parse(ReadFile($"server/{CardCatalog.FileName}"), _ => { });
    }

    [GeneratedRegex("""(?<![\w/])Assets/[^"|;,:#<>{}\s]*[^"|;,:#<>{}\s/]""")]
    internal static partial Regex AssetPath { get; }

    /// <summary>A file whose folder the island's theme fills in.</summary>
    [GeneratedRegex(@"<\w+>(/\w+\.prefab)")]
    internal static partial Regex ThemedPath { get; }

    /// <summary>Its own, or the one that it gets where its template is used.</summary>
    [GeneratedRegex("""(?:\bname|member="name" value)="([^"]+)""")]
    internal static partial Regex ElementName { get; }

    /// <param name="name">A text key that ends in "_" is the beginning of keys that code puts together.</param>
    public bool Exists(NameKind kind, string name) => kind switch
    {
        NameKind.Asset => paths.Contains(name) || Packaged.Find<EngineObject>(name) != null,
        NameKind.Sprite => sprites.Contains(name),
        NameKind.TextKey => texts.Contains(name) || (name.EndsWith('_') && texts.Any(key => key.HasPrefix(name))),
        NameKind.Sound => Audio.Knows(name),
        NameKind.Card => cards.CardDefinition(Pairs.Name(name)) != null,
        NameKind.Scene => Scene.Exists(name),
        NameKind.Dialog => elements.Contains($"UIRoot:{name}"),
        NameKind.Element => elements.Contains(name),
        NameKind.SpecialAttack => Packaged.Load<SceneObject>(GameAssetManager.GameResourcesPath).Alive
            ?.Get<GameResourceHolder>().Alive?.SpecialAttackData.Exists(attack => attack.EffectName == name) == true,
    };

    /// <summary>It begins like the keys of texts, but none has these words in it. Code may add a number.</summary>
    /// <param name="goesOn">Code also adds the rest of the last word.</param>
    public bool IsUnknownText(string name, bool goesOn)
    {
        var words = goesOn || name.EndsWith('_') ? $"_{name}" : $"_{name}_";
        return texts.Any(key => key.HasPrefix(name[..(name.IndexOf('_') + 1)]))
            && !texts.Any(key => Holds(key) || Holds(key.TrimEnd([.. "0123456789"])));

        bool Holds(string key) => $"_{key}_".Contains(words, StringComparison.Ordinal);
    }

    /// <summary>The paths that a file writes out, whatever reads them.</summary>
    public void FollowPaths(string file)
    {
        if (!Written.Contains(Path.GetExtension(file)))
            return;

        var text = ReadFile(file);
        foreach (var match in AssetPath.Matches(text).DistinctBy(match => match.Value))
        {
            if (!paths.Contains(match.Value))
                Report(file, text, match.Index, NameKind.Asset, match.Value);
        }

        foreach (var match in ThemedPath.Matches(text).DistinctBy(match => match.Value))
        {
            if (!paths.Any(path => path.EndsWith(match.Groups[1].Value, StringComparison.Ordinal)))
                Report(file, text, match.Index, NameKind.Asset, match.Value);
        }
    }

    /// <summary>The members that say what they refer to, in all that was read from the file.</summary>
    public void FollowMembers(string file, IEnumerable<object?> read)
    {
        HashSet<(NameKind Kind, string Name)> names = [];
        HashSet<object> seen = new(ReferenceEqualityComparer.Instance);
        foreach (var record in read.OfType<object>())
            GatherMembers(record);

        foreach (var (kind, name) in names.Where(named => !Exists(named.Kind, named.Name)))
        {
            // What the file does not spell out has come from a template, and is reported there.
            var text = ReadFile(file);
            if (Regex.Match(text, $"(?<!\\w){Regex.Escape(name)}(?!\\w)") is { Success: true } place)
                Report(file, text, place.Index, kind, name);
        }

        void GatherMembers(object record)
        {
            if (!seen.Add(record))
                return;

            if (record is IEnumerable items and not EngineObject)
            {
                foreach (var item in items is IDictionary map ? map.Values : items)
                    Gather(item, null);
            }

            foreach (var (field, kind) in FieldsOf(record.GetType()))
                Gather(field.GetValue(record), kind);
        }

        void Gather(object? value, NameKind? kind)
        {
            if (kind != null)
            {
                IEnumerable<string?> written = value as IEnumerable<string?> ?? [value as string];
                names.UnionWith(written.Where(name => !string.IsNullOrEmpty(name)).Select(name => (kind.Value, name!)));
            }
            else if (value is not (null or string or ValueType or EngineObject) && MayHoldNames(value.GetType()))
            {
                GatherMembers(value);
            }
        }
    }

    static bool IsOurs(Type? type) => type?.Assembly.GetName().Name?.HasPrefix(nameof(Dravon)) == true;

    static bool MayHoldNames(Type type) =>
        type.IsArray ? !type.GetElementType()!.IsValueType : IsOurs(type) || typeof(ICollection).IsAssignableFrom(type);

    static void Report(string file, string text, int at, NameKind kind, string name) =>
        Log.Error($"{file}({text.AsSpan(0, at).Count('\n') + 1}): there is no {kind} \"{name}\"");

    /// <summary>The field behind a property counts with the property's mark.</summary>
    static NameKind? KindOf(FieldInfo field) =>
        field.GetCustomAttribute<RefersToAttribute>()?.Kind
        ?? field.DeclaringType!
            .GetProperty(field.Name.TrimStart('<').Split('>')[0], OwnMembers | BindingFlags.IgnoreCase)
            ?.GetCustomAttribute<RefersToAttribute>()?.Kind;

    (FieldInfo Field, NameKind? Kind)[] FieldsOf(Type? type) =>
        !IsOurs(type) ? []
        : fieldsByType.TryGetValue(type!, out var known) ? known
        : fieldsByType[type!] =
            [
                .. type!.GetFields(OwnMembers)
                    .Where(field => field.FieldType is { IsValueType: false, IsPointer: false })
                    .Select(field => (field, KindOf(field))),
                .. FieldsOf(type.BaseType),
            ];

    string ReadFile(string file) => File.ReadAllText(Path.Combine(folder, file));
}
