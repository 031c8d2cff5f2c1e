using System.Text.Json;
using Table = System.Collections.Generic.Dictionary<string, string>;

namespace Dravon;

/// <summary>Every text that the player reads, by key. A key without a text stands for itself, and is logged.</summary>
public sealed class TextManager : MonoSingletonAuto<TextManager>
{
    public const string DatabaseName = ProjectGlobals.TextDBName;

    const string BaseLanguage = "en";

    static readonly Dictionary<string, TokenDelegate> TokenDelegates = [];

    static Dictionary<string, Table>? allLocalisedMessages;
    static string selectedLanguageId = "";
    static Table? dicMsgKeyRemap;
    static bool gameTextLoaded;

    static TextManager() => GameLoop.OnReset(() =>
    {
        (allLocalisedMessages, LocalisedMessages, dicMsgKeyRemap) = (null, null, null);
        (selectedLanguageId, gameTextLoaded) = ("", false);
        TokenDelegates.Clear();
    });

    /// <returns>What takes the token's place in the text of that key.</returns>
    public delegate string TokenDelegate(string token, string msgKey);

    /// <summary>The current table.</summary>
    public static Table? LocalisedMessages { get; set; }

    public static string Msg(string? msgKey)
    {
        msgKey ??= "";
        if (LocalisedMessages == null)
            return $"TextManager.Msg(\"{msgKey}\") : no language set!";

        if (dicMsgKeyRemap != null && dicMsgKeyRemap.TryGetValue(msgKey, out var remapped))
            msgKey = remapped;
        if (LocalisedMessages.TryGetValue(msgKey, out var text))
            return text;

        if (gameTextLoaded && msgKey.Length > 0)
            Log.WrongName("text key", msgKey);
        return msgKey;
    }

    /// <summary>For a text that may be a key or may be meant as it stands, such as a player's or the server's.</summary>
    public static string MsgOrText(string? keyOrText) => GetHasMessage(keyOrText) ? Msg(keyOrText) : keyOrText ?? "";

    /// <summary>
    /// The text with its "{0}", "{1}" ... filled in. One that does not fit its values is shown as it is.
    /// </summary>
    public static string Msg(string? msgKey, params ReadOnlySpan<object?> values)
    {
        var text = Msg(msgKey);
        try
        {
            return string.Format(text, values);
        }
        catch (FormatException)
        {
            Log.Error($"The text of {msgKey} does not fit {values.Length} values: {text}");
            return text;
        }
    }

    /// <summary>The text with its named gaps, such as "&lt;VALUE&gt;", filled in.</summary>
    public static string Msg(string? msgKey, params ReadOnlySpan<(string Token, object? Value)> gaps)
    {
        var text = Msg(msgKey);
        foreach (var (token, value) in gaps)
            text = text.Replace(token, value?.ToString());
        return text;
    }

    public static string TokenisedMsg(string msgKey) => Tokenise(Msg(msgKey), msgKey);

    /// <summary>The same for a text that has been looked up already.</summary>
    public static string Tokenise(string text, string msgKey = "")
    {
        foreach (var (token, replacement) in TokenDelegates)
        {
            if (text.Contains(token))
                text = text.Replace(token, replacement(token, msgKey));
        }

        return text;
    }

    /// <summary>Asks for the key itself: remaps do not count.</summary>
    public static bool GetHasMessage(string? msgKey) =>
        msgKey != null && LocalisedMessages?.ContainsKey(msgKey) == true;

    /// <summary>The id of the current table. The game's texts are held under "en" whatever their language.</summary>
    public static string GetLanguage() => selectedLanguageId;

    public static void SetLanguage(string languageId)
    {
        if (allLocalisedMessages != null && allLocalisedMessages.TryGetValue(languageId, out var table))
            (selectedLanguageId, LocalisedMessages) = (languageId, table);
    }

    public static void RegisterTokenDelegate(string token, TokenDelegate del) => TokenDelegates[token] = del;

    /// <summary>Removes the token, whichever delegate it has.</summary>
    public static void RemoveTokenDelegate(string token, TokenDelegate? del) => TokenDelegates.Remove(token);

    /// <param name="keys">
    /// Pairs: a key, then the key that is looked up in its place. Null keeps the present ones.
    /// </param>
    public static void SetMsgKeyRemaps(string[]? keys)
    {
        if (keys == null)
            return;

        dicMsgKeyRemap = [];
        for (var i = 0; i + 1 < keys.Length; i += 2)
            dicMsgKeyRemap[keys[i]] = keys[i + 1];
    }

    /// <summary>Replaces all texts by a database of language id to table.</summary>
    /// <exception cref="JsonException">It is no such database; the texts stay as they were.</exception>
    public static void Load(string jsonStr) => Take(ReadDatabase(jsonStr));

    /// <summary>Replaces all texts by those of one language.</summary>
    /// <exception cref="JsonException">There is no table, or a text is null; the texts stay as they were.</exception>
    public static void Load(Table? dic) => Take(new() { [BaseLanguage] = new Table(Checked(dic)) });

    /// <summary>Adds the database's texts of the selected language to the current table.</summary>
    public static void Append(string jsonStr)
    {
        if (ReadDatabase(jsonStr).TryGetValue(selectedLanguageId, out var table))
            Append(table);
    }

    public static void Append(Table appendLocalisedMessages)
    {
        foreach (var (key, text) in appendLocalisedMessages)
            LocalisedMessages?[key] = text;
    }

    public static void Unload() => LocalisedMessages = null;

    public static void LoadFromNamedResource(string? resourceName)
    {
        var resource = Packaged.Find<TextFile>(string.IsNullOrEmpty(resourceName) ? "LocalisedTextJson" : resourceName);
        if (resource != null)
            Load(resource.Text);
    }

    /// <summary>Sees to it that there are some texts, for an error that comes before the server has sent any.</summary>
    public static void ValidateGameText(string fallbackResource)
    {
        if (gameTextLoaded)
            return;

        LoadFromNamedResource(fallbackResource);
        UseStoredLanguage();
    }

    /// <summary>Loads a database and makes the table of the player's language current, if it has one.</summary>
    public static void ForceLoadMinimalTextRaw(string rawJson)
    {
        Load(rawJson);
        UseStoredLanguage();
    }

    /// <summary>Fetches the database of all languages from the server.</summary>
    public static void LoadData(ProfileManager prof) =>
        ServerDataManager.Instance.RequestDataFile($"{DatabaseName}.JSON", Load);

    protected override void OnCreate()
    {
        if (allLocalisedMessages != null)
            return;

        allLocalisedMessages = new() { [BaseLanguage] = [] };
        SetLanguage(BaseLanguage);
    }

    static void UseStoredLanguage()
    {
        var code = Prefs.GetString(LanguageManager.LanguageCodeKey, LanguageManager.SystemLanguage.Split('-')[0]);
        if (allLocalisedMessages == null || !allLocalisedMessages.TryGetValue(code, out var table))
            return;

        LocalisedMessages = table;
        TextRaster.Language = code; // or Japanese would be drawn with the Chinese font
    }

    static Dictionary<string, Table> ReadDatabase(string json)
    {
        var database =
            Json.Read<Dictionary<string, Table>>(json) ?? throw new JsonException("A text database is an object.");
        foreach (var table in database.Values)
            Checked(table);
        return database;
    }

    static Table Checked(Table? table) =>
        table == null || table.ContainsValue(null!)
            ? throw new JsonException("A text table maps keys to texts.")
            : table;

    static void Take(Dictionary<string, Table> tables)
    {
        foreach (var table in tables.Values)
            RemoveDuplicates(table);
        allLocalisedMessages = tables;
        SetLanguage(BaseLanguage);
        gameTextLoaded = true;
    }

    /// <summary>Lets equal texts share one copy.</summary>
    static void RemoveDuplicates(Table table)
    {
        HashSet<string> seen = new(table.Count);
        foreach (var (key, text) in table)
        {
            if (!seen.Add(text) && seen.TryGetValue(text, out var first))
                table[key] = first;
        }
    }
}
