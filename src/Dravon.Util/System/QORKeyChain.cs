using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Dravon.Util;

/// <summary>Small secret values, filed under an application's id.</summary>
/// <remarks>They last as long as the process and never reach the disk, where they would lie in the clear.</remarks>
public static class QORKeyChain
{
    const int UsualCapacity = 32;

    static readonly Dictionary<string, Dictionary<string, string>> Saved = [];
    static Dictionary<string, string> entries = new(UsualCapacity);
    static string gameName = "com.jex.game1";
    static bool dirty;
    static bool loaded;

    static Dictionary<string, string> Entries
    {
        get
        {
            if (!loaded)
                LoadKeyChainData();
            return entries;
        }
    }

    public static void Init(string gameName, int defaultCapacity)
    {
        QORKeyChain.gameName = gameName;
        entries = new Dictionary<string, string>(defaultCapacity < 1 ? UsualCapacity : defaultCapacity);
        dirty = loaded = false;
    }

    public static bool ContainsKey(string key) => Entries.ContainsKey(key);

    public static void WriteInt(string key, int val) => WriteString(key, val.ToString(CultureInfo.InvariantCulture));

    public static void WriteBool(string key, bool val) => WriteString(key, val.ToString());

    public static void WriteFloat(string key, float val) =>
        WriteString(key, val.ToString(CultureInfo.InvariantCulture));

    public static void WriteString(string key, string val)
    {
        Entries[key] = val;
        dirty = true;
        SaveKeyChainData();
    }

    public static int ReadInt(string key, int fallback) => Read(key, fallback);

    public static bool ReadBool(string key, bool fallback) => Read(key, fallback);

    public static float ReadFloat(string key, float fallback) => Read(key, fallback);

    [return: NotNullIfNotNull(nameof(fallback))]
    public static string? ReadString(string key, string? fallback) => Entries.GetValueOrDefault(key) ?? fallback;

    public static void DeleteKey(string key)
    {
        if (!Entries.Remove(key))
            return;

        dirty = true;
        SaveKeyChainData();
    }

    public static void DeleteAllKeyChainData()
    {
        entries.Clear();
        Saved.Remove(gameName);
        dirty = loaded = false;
    }

    public static void LoadKeyChainData()
    {
        entries.Clear();
        foreach (var (key, value) in Saved.GetValueOrDefault(gameName) ?? [])
            entries[key] = value;
        (dirty, loaded) = (false, true);
    }

    public static void SaveKeyChainData()
    {
        if (dirty)
            Saved[gameName] = new Dictionary<string, string>(entries);
        dirty = false;
    }

    static T Read<T>(string key, T fallback) where T : IParsable<T> =>
        T.TryParse(ReadString(key, null), CultureInfo.InvariantCulture, out var value) ? value : fallback;
}
