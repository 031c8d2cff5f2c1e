namespace Dravon;

/// <summary>The theme and the weather of the island on show, and the assets that belong to a theme.</summary>
public sealed partial class ThemeManager : MonoSingletonAuto<ThemeManager>
{
    public sealed record ListDressingDefinition(List<DressingDefinition?>? Data);

    const string ThemeAttributePrefix = "attributeTheme";

    /// <summary>The assets of a theme that has none of its own.</summary>
    static readonly (string Low, string High) FallbackKeys = ("BPLT", "BPHT");

    readonly Dictionary<string, DressingDefinition> dressingDefinitionMap = [];
    List<DressingDefinition> dressingDefinitions = [];
    Dictionary<string, (string Low, string High)>? resolvedThemeMap;
    string themeHint = "";
    string themeCurrent = "TRO";

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static string[] ThemeKeys() => Tunables.ThemeKeys;

    public static string DefaultTheme() => Tunables.DefaultTheme;

    public static string DefaultThemePVP() => Tunables.DefaultThemePVP;

    public static string DefaultThemePVE() => Tunables.DefaultThemePVE;

    public static List<string> ValidThemesPVP() => Tunables.ValidThemesPVP;

    public static List<string> ValidThemesPVE() => Tunables.ValidThemesPVE;

    public static List<string> AllThemeAttributes() => Tunables.ThemeAttributes;

    public static string[] DebugThemeNames() => Tunables.ThemeNames;

    public static string[] DebugThemeKeys() => Array.ConvertAll(ThemeKeys(), Pairs.Name);

    /// <returns>"ICE" for "attributeThemeICE_0"; empty for what is no theme.</returns>
    public static string ThemeKeyFromAttribute(string friendlyID)
    {
        if (!friendlyID.Contains(ThemeAttributePrefix, StringComparison.Ordinal))
            return "";

        var key = friendlyID.Replace(ThemeAttributePrefix, "", StringComparison.Ordinal);
        return key.LastIndexOf('_') is >= 0 and var level ? key[..level] : key;
    }

    public static bool ThemeAttributeHeld(string friendlyID) => IsHeld(friendlyID, AllThemeAttributes());

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("GroundDressingDefs.JSON", json =>
    {
        dressingDefinitions = [.. (Json.Read<ListDressingDefinition>(json).Data ?? []).OfType<DressingDefinition>()];
        dressingDefinitionMap.Clear();
        foreach (var dressing in dressingDefinitions)
            dressingDefinitionMap[dressing.FriendlyID ?? ""] = dressing;
        resolvedThemeMap = null;
        themeCurrent = themeHint = DefaultTheme();
    });

    /// <summary>For each theme, the keys by which its low and high paths are known.</summary>
    /// <param name="overrideThemeKeys">Entries like "TRO:BPLT:BPHT" to take from now on in place of the
    /// tunables'.</param>
    public Dictionary<string, (string Low, string High)> ThemeMap(string[]? overrideThemeKeys = null)
    {
        if (resolvedThemeMap is { Count: > 0 } && overrideThemeKeys == null)
            return resolvedThemeMap;

        resolvedThemeMap = [];
        foreach (var entry in overrideThemeKeys ?? ThemeKeys())
        {
            if (entry.Split(':') is [var theme, var low, var high, ..])
                resolvedThemeMap[theme] = (low, high);
        }

        return resolvedThemeMap;
    }

    public string ValidateTheme(string? theme) =>
        theme != null && ThemeMap().ContainsKey(theme) ? theme : DefaultTheme();

    /// <summary>Chooses the theme of the island about to be built. It counts once it is bound.</summary>
    public void SelectTheme(string? theme) => themeHint = ValidateTheme(theme);

    public string HintTheme() => themeHint;

    public void BindThemePVP() => BindTheme(ValidThemesPVP().Contains(themeHint) ? themeHint : DefaultThemePVP());

    public void BindThemePVE() => BindTheme(ValidThemesPVE().Contains(themeHint) ? themeHint : DefaultThemePVE());

    public void BindTheme(string theme)
    {
        themeCurrent = theme;
        Shader.SetGlobal("beachColor", theme == "ICE" ? new Colour(0.8f, 0.9f, 1) : new Colour(1, 0.8f, 0.4f));
    }

    public string CurrentTheme() =>
        DebugGlobal.CachedInstance.Alive is { OverrideTheme: true } switches ? switches.LocationTheme : themeCurrent;

    /// <summary>For each theme the asset keys of these paths, low quality first.</summary>
    /// <param name="baseTokens">"NAME:value" gives &lt;NAME&gt; in a path its value.</param>
    public Dictionary<string, List<string>> ResolveAssetPaths(string[]? tokenizedPaths, string[]? baseTokens) =>
        ThemeMap().ToDictionary(theme => theme.Key, theme => Resolve(tokenizedPaths, baseTokens ?? [], theme.Value));

    /// <returns>Empty if the current theme has no asset of this quality.</returns>
    public string CurrentAssetKey(Dictionary<string, List<string>> resolvedAssetMap, int qualityLevel) =>
        resolvedAssetMap.GetValueOrDefault(CurrentTheme())?.ElementAtOrDefault(qualityLevel) ?? "";

    public DressingDefinition? GetDressingDefinition(string friendlyID) =>
        dressingDefinitionMap.GetValueOrDefault(friendlyID);

    /// <param name="filters">"key|a:b" keeps, of the dressings whose id holds the key, those whose id holds a or
    /// b.</param>
    public List<IslandAssetKey> DressingAssetKeys(int qualityLevel, List<string> filters)
    {
        var rules = filters.ConvertAll(filter => filter.Split('|'));
        return
        [
            .. dressingDefinitions
                .Where(dressing => dressing.FriendlyID != DressingDefinition.BaseID && Passes(dressing.FriendlyID))
                .Select(dressing => new IslandAssetKey(dressing.FriendlyID, dressing.AssetKey(qualityLevel)))
                .Where(key => key.Value != ""),
        ];

        bool Passes(string id)
        {
            var concerned = rules.FindAll(rule => Holds(id, rule[0]));
            return concerned.Count == 0 || concerned.Exists(
                rule => rule is [_, var values, ..] && values.Split(':').Any(value => Holds(id, value)));
        }
    }

    static bool Holds(string text, string part) => text.Contains(part, StringComparison.Ordinal);

    /// <summary>The first of a kind is everybody's.</summary>
    static bool IsHeld(string friendlyID, List<string> all) =>
        friendlyID == all.FirstOrDefault()
            || ProfileManager.Instance.CardByFriendlyID(CardTypes.Attribute, friendlyID) != null;

    static List<string> Resolve(string[]? paths, string[] baseTokens, (string Low, string High) keys)
    {
        if (paths == null)
            return ["", ""];

        var tokens = Tokens(keys) is { Count: > 1 } own ? own : Tokens(FallbackKeys);
        var chosen = Of(paths, keys) is { Count: > 1 } ownPaths ? ownPaths : Of(paths, FallbackKeys);
        return chosen.ConvertAll(
            path => "PF:" + tokens.Aggregate(
                path, (text, token) => text.Replace(token.Key, token.Value, StringComparison.Ordinal)));

        static List<string> Of(string[] texts, (string Low, string High) keys) =>
            [.. texts.Where(text => Holds(text, keys.Low) || Holds(text, keys.High))];

        Dictionary<string, string> Tokens((string Low, string High) keys)
        {
            Dictionary<string, string> map = [];
            foreach (var (name, value) in Pairs.Texts(Of(baseTokens, keys), ignoreRest: true))
                map[$"<{name}>"] = value;

            return map;
        }
    }
}
