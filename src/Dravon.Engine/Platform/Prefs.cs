using System.Globalization;
using System.Text;

namespace Dravon.Engine;

/// <summary>The player's settings: texts and numbers by key, kept in memory and written on save, pause and quit.</summary>
public static class Prefs
{
    static Dictionary<string, string>? loaded;
    static bool changed;

    static string FilePath => Path.Combine(Files.Data, "settings.txt");

    static Dictionary<string, string> Values => loaded ??= Files.HasData ? Read() : [];

    public static bool Has(string key) => Values.ContainsKey(key);

    public static string GetString(string key, string otherwise = "") => Values.GetValueOrDefault(key, otherwise);

    public static int GetInt(string key, int otherwise = 0) =>
        int.TryParse(GetString(key), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public static float GetFloat(string key, float otherwise = 0) =>
        float.TryParse(GetString(key), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public static void Set(string key, int value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, float value) => Set(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Set(string key, string value)
    {
        changed |= Values.GetValueOrDefault(key) != value;
        Values[key] = value;
    }

    public static void Delete(string key) => changed |= Values.Remove(key);

    /// <summary>A crash in the middle leaves the old settings whole. A failure is logged, and the next save tries again.</summary>
    public static void Save()
    {
        if (!changed)
            return;

        var lines = Values.Select(pair => $"{Uri.EscapeDataString(pair.Key)}={Uri.EscapeDataString(pair.Value)}\n");
        try
        {
            SafeFile.Write(FilePath, Encoding.UTF8.GetBytes(string.Concat(lines)));
            changed = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error("The settings cannot be saved", e);
        }
    }

    internal static void Reset() => (loaded, changed) = (null, false);

    // Plain lines and no JSON: the window's size is read from here before the first picture, when every library counts.
    static Dictionary<string, string> Read()
    {
        Dictionary<string, string> values = [];
        try
        {
            foreach (var line in File.Exists(FilePath) ? File.ReadAllLines(FilePath) : [])
            {
                if (line.Split('=') is [var key, var value])
                    values[Uri.UnescapeDataString(key)] = Uri.UnescapeDataString(value);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error("The settings cannot be read", e);
        }

        return values;
    }
}
