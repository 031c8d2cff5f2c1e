/*
 * Loads in two stages. LoadData1 requests the list of languages and the map from machine languages
 * to game languages; LoadData2 needs both, as it selects the language and then requests the text
 * file named after its code. The choice is held in static state, which the number formatting also
 * reads. The player's stored choice comes first, then the machine's language, then the default.
 */
namespace Dravon;

/// <summary>Chooses the game's language, and with it the texts, the fonts and the way numbers are written.</summary>
public sealed partial class LanguageManager : MonoSingletonAuto<LanguageManager>
{
    /// <summary>
    /// The name is stored for SelectLanguage, the code for TextManager, which can then pick a table
    /// before the list of languages is there.
    /// </summary>
    public const string LanguageKey = "UIGameLanguage";
    public const string LanguageCodeKey = "UIGameLanguageCode";

    static readonly string[] UsedFontStyles = ["Ingame_Outline", "Ingame_Plain"];
    static readonly Dictionary<string, SystemLanguageInfo> SystemLanguageMap = [];

    static string defaultLanguage = "";

    /// <summary>
    /// The dictionary is replaced, not cleared, so one handed to SetLanguageDic keeps its entries.
    /// The machine's language and country stay, as SelectLanguage reads them afresh.
    /// </summary>
    static LanguageManager() => GameLoop.OnReset(() =>
    {
        (GameLanguage, defaultLanguage, LanguageDic) = ("", "", []);
        SystemLanguageMap.Clear();
    });

    /// <summary>By name, such as "English" or "Chinese Simplified". Empty until the boot has chosen.</summary>
    public static string GameLanguage { get; private set; } = "";

    /// <summary>The machine's language in lower case, such as "fr" or "zh-hans".</summary>
    public static string SystemLanguage { get; internal set; } = "";

    public static string SystemCountryCode { get; private set; } = "";

    public static Dictionary<string, LanguageInfo> LanguageDic { get; private set; } = [];

    /// <returns>
    /// False if the language is unknown, which changes nothing, or unsupported, which chooses the default.
    /// </returns>
    public static bool SetLanguage(string newLanguage, bool forceUKToUS = false)
    {
        if (!LanguageDic.TryGetValue(newLanguage, out var info))
            return false;

        // The default is taken as it is, without a look at whether it is supported itself.
        GameLanguage = info.IsSupported ? newLanguage : defaultLanguage;
        return info.IsSupported;
    }

    /// <summary>The texts follow with the next boot.</summary>
    public static void SetLanguageAndStore(string newLanguage, bool forceUKToUS = false)
    {
        // The result is ignored and the wanted name is stored even if refused. The next
        // SelectLanguage tests it again and, if it still fails, turns to the machine's language.
        SetLanguage(newLanguage, forceUKToUS);
        Prefs.Set(LanguageKey, newLanguage);
        Prefs.Set(LanguageCodeKey, GetLanguageCode(newLanguage));
        Prefs.Save();
    }

    public static void SetDefaultLanguage(string lang) => defaultLanguage = lang;

    /// <summary>
    /// Keeps the caller's dictionary itself, so LoadLanguages adds to that one.
    /// </summary>
    public static void SetLanguageDic(Dictionary<string, LanguageInfo> dic) => LanguageDic = dic;

    public static string GetLanguageCode(string language) =>
        LanguageDic.GetValueOrDefault(language)?.LanguageCode ?? "en";

    public static bool GameIsAsianLanguage() => LanguageDic.GetValueOrDefault(GameLanguage)?.FontIndex == 1;

    /// <summary>
    /// Equals the number of requests in LoadData1, as EnumerateData2 does for LoadData2; change
    /// them together.
    /// </summary>
    public int EnumerateData1() => 2;

    public void LoadData1()
    {
        ServerDataManager.Instance.RequestDataFile2("LanguageInfo.JSON", LoadLanguages);
        ServerDataManager.Instance.RequestDataFile2("SystemLanguageMap.JSON", LoadSystemLanguageMap);
    }

    public int EnumerateData2() => 1;

    public void LoadData2()
    {
        // Must come first, because the file name depends on the language chosen here.
        SelectLanguage();
        ServerDataManager.Instance.RequestDataFile(
            $"{TextManager.DatabaseName}_{GetLanguageCode(GameLanguage)}.JSON", LoadTexts);
    }

    /// <summary>The language that the player chose, else the one that fits the machine, else the default.</summary>
    public static void SelectLanguage()
    {
        var stored = Prefs.GetString(LanguageKey);
        // A provisional value: it lasts only if SetLanguage knows none of the names tried below.
        GameLanguage = stored.Length == 0 ? defaultLanguage : stored;
        GetSystemLanguageAndCountry();
        if (stored.Length == 0 || !SetLanguage(stored))
            SetLanguage(LanguageFromSystemLanguage(SystemLanguage, SystemCountryCode));

        // Chinese and Japanese share characters that they draw differently.
        TextRaster.Language = GetLanguageCode(GameLanguage);
        // Picks the fonts by GameLanguage, so it has to follow the final choice.
        SubstituteFonts();
    }

    /// <summary>
    /// Tries the whole code, then the code without its last part, then the default: "pt-br" is
    /// looked up as "pt-br" and as "pt". Only one part is cut, and the country's overrides count in
    /// both tries.
    /// </summary>
    public static string LanguageFromSystemLanguage(string sysLanguage, string sysCountryCode)
    {
        var dash = sysLanguage.LastIndexOf('-');
        return LanguageFromSystemLanguageHelper(sysLanguage, sysCountryCode)
            ?? (dash < 0 ? null : LanguageFromSystemLanguageHelper(sysLanguage[..dash], sysCountryCode))
            ?? defaultLanguage;
    }

    internal static void LoadLanguages(string json)
    {
        foreach (var info in Json.ReadData<List<LanguageInfo?>>(json))
        {
            if (info?.LanguageType == null)
                continue;

            // Adds to what is there: a later entry of the same name replaces the earlier, and the
            // last one marked as default wins.
            LanguageDic[info.LanguageType] = info;
            if (info.IsDefault)
                defaultLanguage = info.LanguageType;
        }
    }

    internal static void LoadSystemLanguageMap(string json)
    {
        foreach (var info in Json.ReadData<List<SystemLanguageInfo?>>(json))
        {
            // Lookups are case-sensitive and the machine's code comes in lower case, so the file's
            // codes must be lower case too.
            if (info?.SystemLanguage != null)
                SystemLanguageMap[info.SystemLanguage] = info;
        }
    }

    /// <summary>
    /// Gives TextManager a machine language to fall back on if it needs texts before SelectLanguage
    /// has run.
    /// </summary>
    protected override void OnCreate() => GetSystemLanguageAndCountry();

    /// <summary>
    /// This file is a single table, not a database by language, so TextManager files it under "en"
    /// whichever language it holds.
    /// </summary>
    static void LoadTexts(string json) => TextManager.Load(Json.Read<Dictionary<string, string>>(json));

    static void GetSystemLanguageAndCountry()
    {
        SystemCountryCode = Machine.Country.ToUpperInvariant();
        // Plain "zh" does not tell the script, so the country decides. From elsewhere, such as
        // "HK", it stays "zh" and is left to the map's overrides.
        SystemLanguage = (Machine.Language.ToLowerInvariant(), SystemCountryCode) switch
        {
            ("zh", "CN") => "zh-hans",
            ("zh", "TW") => "zh-hant",
            var (language, _) => language,
        };
    }

    static string? LanguageFromSystemLanguageHelper(string code, string country)
    {
        if (!SystemLanguageMap.TryGetValue(code, out var info))
            return null;

        var language = info.LanguageType;
        // With "HK:Chinese Traditional", country "HK" gets Chinese Traditional and others keep the
        // entry's own language. The last match wins.
        foreach (var (where, instead) in Pairs.Texts(info.CountryCodeOverrides))
        {
            if (where == country)
                language = instead;
        }

        // An entry without a language counts as not found, so the caller goes on to its next
        // choice.
        return string.IsNullOrEmpty(language) ? null : language;
    }

    static void SubstituteFonts()
    {
        // The cases must match the names in LanguageDic exactly; any other language gets "Backup".
        // Korean, for instance, replaces "Ingame_Plain" by "Ingame_Plain_Korean".
        var suffix = GameLanguage switch
        {
            "Russian" or "Japanese" or "Korean" => GameLanguage,
            "Chinese Simplified" => "Chinese",
            "Chinese Traditional" => "ChineseTW",
            _ => "Backup",
        };
        foreach (var name in UsedFontStyles)
        {
            var used = Packaged.Find<UIFontStyle>(name);
            var best = Packaged.Find<UIFontStyle>($"{name}_{suffix}");
            // If either style is missing, the used one stays as it is.
            if (used != null && best != null)
                UIFontStyle.Substitute(used, best);
        }
    }

    /// <summary>One language of LanguageInfo.JSON.</summary>
    public sealed record LanguageInfo
    {
        /// <summary>
        /// The key in LanguageDic and the value of GameLanguage; an entry without it is skipped.
        /// </summary>
        public string? LanguageType { get; init; }

        public string? LanguageCode { get; init; }

        /// <summary>For numbers and capitals; empty for the invariant culture.</summary>
        public string? CultureCode { get; init; }

        public bool IsDefault { get; init; }

        public bool IsSupported { get; init; }

        /// <summary>1 for an Asian script.</summary>
        public int FontIndex { get; init; }
    }

    /// <summary>The game language for one language of the machine.</summary>
    public sealed record SystemLanguageInfo
    {
        public string? SystemLanguage { get; init; }

        /// <summary>
        /// Has to be a name in LanguageDic, or SetLanguage refuses it.
        /// </summary>
        public string? LanguageType { get; init; }

        /// <summary>Entries such as "HK:Chinese Traditional".</summary>
        public string?[]? CountryCodeOverrides { get; init; }
    }
}
