using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>Settings that belong to one profile: two players on one machine never see each other's.</summary>
public static class PlayerPrefsHelper
{
    /// <summary>Before the login the id is empty, and the key is shared by all profiles.</summary>
    public static string GenerateStorageKey(string? suffix) => $"{ProfileManager.Instance.GetUID()}_{suffix}";

    public static bool ContainsKey(string key) => Prefs.Has(GenerateStorageKey(key));

    public static void WriteInt(string key, int val) => Prefs.Set(GenerateStorageKey(key), val);

    public static int ReadInt(string key, int fallback = 0) => Prefs.GetInt(GenerateStorageKey(key), fallback);

    public static void WriteBool(string key, bool val) => WriteInt(key, val ? 1 : 0);

    public static bool ReadBool(string key, bool fallback = false) => ReadInt(key, fallback ? 1 : 0) == 1;

    public static void WriteFloat(string key, float val) => Prefs.Set(GenerateStorageKey(key), val);

    public static float ReadFloat(string key, float fallback = 0) => Prefs.GetFloat(GenerateStorageKey(key), fallback);

    public static void WriteString(string key, string val) => Prefs.Set(GenerateStorageKey(key), val);

    [return: NotNullIfNotNull(nameof(fallback))]
    public static string? ReadString(string key, string? fallback) =>
        ContainsKey(key) ? Prefs.GetString(GenerateStorageKey(key), fallback ?? "") : fallback;

    public static void WriteDate(string key, DateTime date) => WriteString(key, $"{date.ToBinary()}");

    /// <returns>Null if there is none, or it cannot be read.</returns>
    public static DateTime? ReadDate(string key)
    {
        if (!long.TryParse(ReadString(key, ""), out var packed))
            return null;

        try
        {
            return DateTime.FromBinary(packed);
        }
        catch (ArgumentException)
        {
            return null;
        }
    }
}
