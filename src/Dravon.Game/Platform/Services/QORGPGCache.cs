/*
 * Keeps the signed-in player and the achievements in static fields, with a JSON copy of each in
 * Prefs. Lookups read only memory, so a stored copy is found only after the matching TryLoad
 * method has run. Loading and saving do nothing until the matching switch is on, and a reset
 * empties memory and turns both switches off again.
 */
using System.Text.Json;

namespace Dravon;

/// <summary>What the game services last said of the player and the achievements, kept in the settings.</summary>
public static class QORGPGCache
{
    const string AchievementsKey = "GPG_Ach";
    const string PlayerKey = "GPG_Pinf";

    static Dictionary<string, AInfo> data = [];
    static PInfo? cachePInfo;

    static QORGPGCache() => GameLoop.OnReset(() =>
    {
        (data, cachePInfo) = ([], null);
        (EnableAchievementCaching, EnablePlayerCaching, EnableStringBuilderMarshaling) = (false, false, true);
    });

    public static bool EnableAchievementCaching { get; set; }

    public static bool EnablePlayerCaching { get; set; }

    public static bool EnableStringBuilderMarshaling { get; set; } = true;

    public static bool TryGetAchievement(string id, out AInfo? achievement) => data.TryGetValue(id, out achievement);

    public static void TryLoadCachedAchievements()
    {
        // Achievements already in memory win over the stored ones, and a failed read leaves the
        // present table in place.
        if (EnableAchievementCaching && data.Count == 0)
            data = Read<Dictionary<string, AInfo>>(AchievementsKey, nameof(TryLoadCachedAchievements)) ?? data;
    }

    /// <summary>Only while none are cached: the stored copy is written once.</summary>
    public static void TrySaveCachedAchievements(IReadOnlyDictionary<string, AInfo> achievements)
    {
        // An empty set must not take the one chance to save. The test sees memory only, so load
        // first, or a stored copy is overwritten.
        if (!EnableAchievementCaching || data.Count > 0 || achievements.Count == 0)
            return;

        // Keyed by the achievement's own id, whatever key the caller used; of two with one id, the
        // later stays.
        foreach (var achievement in achievements.Values)
            data[achievement.Id] = achievement;
        Store(AchievementsKey, data);
    }

    public static bool TryGetPlayer(string id, out PInfo? player)
    {
        player = cachePInfo?.Id == id ? cachePInfo : null;
        return player != null;
    }

    public static void TryLoadCachedPlayer()
    {
        if (EnablePlayerCaching)
            cachePInfo ??= Read<PInfo>(PlayerKey, nameof(TryLoadCachedPlayer));
    }

    public static void TrySaveCachedPlayer(PInfo player)
    {
        // Compares ids only: a new name under the same id is neither kept nor written.
        if (EnablePlayerCaching && cachePInfo?.Id != player.Id)
            Store(PlayerKey, cachePInfo = player);
    }

    static T? Read<T>(string key, string caller) where T : class
    {
        try
        {
            // A missing key reads as an empty object, so a first run logs no error.
            return Json.Read<T>(Prefs.GetString(key, "{}"));
        }
        catch (JsonException e)
        {
            Log.Error($"[GPG] {caller} Error : {e.Message}");
            return null;
        }
    }

    static void Store(string key, object value)
    {
        Prefs.Set(key, Json.Write(value));
        Prefs.Save();
    }

    /// <summary>One achievement.</summary>
    public sealed record AInfo(
        string Id,
        string Name = "",
        string Description = "",
        string RevealedImageUrl = "",
        string UnlockedImageUrl = "",
        ulong Xp = 0);

    /// <summary>The signed-in player.</summary>
    public sealed record PInfo(string Id = "", string Name = "", string AvatarUrl = "");
}
