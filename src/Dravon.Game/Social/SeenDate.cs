namespace Dravon;

/// <summary>Keeps in the profile's settings up to when the player has read something.</summary>
static class SeenDate
{
    /// <returns>Null if there is none, or it cannot be read.</returns>
    public static DateTime? Read(string key)
    {
        if (!long.TryParse(PlayerPrefsHelper.ReadString(key, ""), out var packed))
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

    public static void Write(string key, DateTime date) => PlayerPrefsHelper.WriteString(key, $"{date.ToBinary()}");
}
