using System.Text;

namespace Dravon;

/// <summary>Remembers the recent lines of the global chat, and holds back those of players who are muted.</summary>
public sealed class ChatGlobalMessagePool : MonoSingletonAuto<ChatGlobalMessagePool>
{
    const string CountKey = "UI_PlayerMuteIDs_Count";
    const string IDKey = "UI_PlayerMuteIDs_ID_", NameKey = "UI_PlayerMuteIDs_Name_";

    readonly List<MetaChatMessage> newMessages = [], cachedMessages = [];
    Dictionary<MetaID, string>? mutes;

    /// <summary>What the last update has for the page.</summary>
    public IReadOnlyList<MetaChatMessage> NewMessages => newMessages;

    /// <summary>Takes what the last poll has brought.</summary>
    /// <param name="includeMessageCache">For an empty page: the remembered lines are delivered too.</param>
    public void UpdateFromServer(bool includeMessageCache)
    {
        newMessages.Clear();
        if (includeMessageCache)
            newMessages.AddRange(cachedMessages);

        var arrived = ProfileManager.Instance.GlobalChat.NewMessages;
        if (arrived.Count == 0)
            return;

        var most = MetaConstsManager.MetaConsts.ChatGlobalMaxMessageCount;
        newMessages.InsertRange(0, arrived);
        newMessages.RemoveAll(line => GetMutes().ContainsKey(line.AuthorID));
        newMessages.CutTo(most);
        cachedMessages.InsertRange(0, newMessages);
        cachedMessages.CutTo(most);
    }

    /// <summary>The names of the muted players, by their ids.</summary>
    public Dictionary<MetaID, string> GetMutes() => mutes ??= FetchMutes();

    public bool GetHasMutes() => GetMutes().Count > 0;

    public void MutePlayer(MetaID metaID, string name)
    {
        GetMutes().TryAdd(metaID, name);
        StoreMutes();
    }

    public void SetMutes(Dictionary<MetaID, string> newMutes)
    {
        mutes = newMutes;
        StoreMutes();
    }

    public void ClearAllMutes() => SetMutes([]);

    protected override void OnCreate() => EventManager.AddListener("OnBeginBootFlow", (_, _) =>
    {
        // Another profile may come, with mutes and a room of its own.
        mutes = null;
        cachedMessages.Clear();
    });

    static Dictionary<MetaID, string> FetchMutes()
    {
        Dictionary<MetaID, string> stored = [];
        var count = PlayerPrefsHelper.ReadInt(CountKey);
        for (var i = 0; i < count; i++)
        {
            if (ReadText(IDKey + i) is { Length: > 0 } id && ReadText(NameKey + i) is { Length: > 0 } name)
                stored.TryAdd(new MetaID(id), name);
        }

        return stored;
    }

    /// <returns>Empty if it is missing or no Base64.</returns>
    static string ReadText(string key)
    {
        var coded = PlayerPrefsHelper.ReadString(key, null) ?? "";
        var bytes = new byte[coded.Length];
        return Convert.TryFromBase64String(coded, bytes, out var length)
            ? Encoding.UTF8.GetString(bytes, 0, length)
            : "";
    }

    static void WriteText(string key, string text) =>
        PlayerPrefsHelper.WriteString(key, Convert.ToBase64String(Encoding.UTF8.GetBytes(text)));

    void StoreMutes()
    {
        PlayerPrefsHelper.WriteInt(CountKey, GetMutes().Count);
        foreach (var (i, (id, name)) in GetMutes().Index())
        {
            WriteText(IDKey + i, id.ToString());
            WriteText(NameKey + i, name);
        }
    }
}
