namespace Dravon;

/// <summary>The badge of the card packs: one for an event not yet seen, one for a free pack.</summary>
public static class NotifyIcon_Gacha
{
    const string PreferenceKeyPrefix = "UI_Gacha_LastSeenCardEventUID_";

    static readonly BadgeCheck Check = new(updateFrequency: 10);
    static readonly Dictionary<string, string?> LookupGroupNameToEventFID = [];
    static bool haveNewEvent;

    static NotifyIcon_Gacha() => GameLoop.OnReset(Check.Reset);

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static int GetNotifyCount() => (GetHasNewEvent() ? 1 : 0) + (GetHasFreeGachaAvailable() ? 1 : 0);

    public static bool GetHasNewEvent()
    {
        ForgetOtherProfile();
        if (haveNewEvent || !Check.IsDue())
            return haveNewEvent;

        foreach (var group in Tunables.GachaPackTypes_Premium)
        {
            if (!LookupGroupNameToEventFID.TryGetValue(group, out var seen))
                LookupGroupNameToEventFID[group] = seen = PlayerPrefsHelper.ReadString(PreferenceKeyPrefix + group, "");
            haveNewEvent |= Scheduled(group) is { } running && running != seen;
        }

        return haveNewEvent;
    }

    public static bool GetHasFreeGachaAvailable() =>
        Array.Exists(Tunables.GachaPackTypes_Free, GetHasFreeGachaAvailable);

    public static bool GetHasFreeGachaAvailable(string packFID) => TimeUntil(packFID) <= TimeSpan.Zero;

    /// <returns>False if there are no free packs at all.</returns>
    public static bool GetTimeUntilFreeGachaAvailable(out TimeSpan time)
    {
        var packs = Tunables.GachaPackTypes_Free;
        time = packs.Length > 0 ? TimeUntil(packs[0]) : TimeSpan.Zero;
        return packs.Length > 0;
    }

    /// <summary>The player has seen the events that are running.</summary>
    public static void Sync()
    {
        ForgetOtherProfile();
        haveNewEvent = false;
        foreach (var group in Tunables.GachaPackTypes_Premium)
        {
            if (Scheduled(group) is not { } running)
                continue;

            LookupGroupNameToEventFID[group] = running;
            PlayerPrefsHelper.WriteString(PreferenceKeyPrefix + group, running);
        }
    }

    public static void Enable(bool enable) => Check.EnableCheck = enable;

    static string? Scheduled(string group) => CardEventManager.Instance.ScheduledEventItem(group)?.EventItem.FriendlyID;

    static TimeSpan TimeUntil(string packFID) =>
        ProfileManager.Instance.CachedCard(packFID)?.TimeTillUpgrade() ?? TimeSpan.Zero;

    static void ForgetOtherProfile()
    {
        if (!Check.ProfileChanged())
            return;

        LookupGroupNameToEventFID.Clear();
        haveNewEvent = false;
    }
}
