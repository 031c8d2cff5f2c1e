namespace Dravon;

/// <summary>The badge of the rankings: the player is in another league than when they last looked.</summary>
public static class NotifyIcon_Leaderboards
{
    const string PreferenceKey = "UI_Leaderboards_LastSeenLeague";

    static readonly BadgeCheck Check = new(updateFrequency: 0);
    static int lastSeenLeague = -1;
    static bool haveNewLeague;

    static NotifyIcon_Leaderboards() => GameLoop.OnReset(Check.Reset);

    public static int GetNotifyCount() => GetHasNewLeague() ? 1 : 0;

    public static bool GetHasNewLeague()
    {
        var seen = GetLastSeenLeague();
        if (Check.CardsChanged())
            haveNewLeague = ProfileManager.Instance.PersonalLeague != seen;
        return haveNewLeague && Check.EnableCheck;
    }

    /// <summary>Who has never looked has seen the league they are in, also when the game starts next.</summary>
    public static int GetLastSeenLeague()
    {
        if (Check.ProfileChanged())
        {
            lastSeenLeague = PlayerPrefsHelper.ReadInt(PreferenceKey, ProfileManager.Instance.PersonalLeague);
            PlayerPrefsHelper.WriteInt(PreferenceKey, lastSeenLeague);
            haveNewLeague = false;
        }

        return lastSeenLeague;
    }

    /// <summary>The player has seen the present league.</summary>
    public static void Sync()
    {
        Check.ProfileChanged();
        (lastSeenLeague, haveNewLeague) = (ProfileManager.Instance.PersonalLeague, false);
        PlayerPrefsHelper.WriteInt(PreferenceKey, lastSeenLeague);
    }

    public static void Enable(bool enable) => Check.EnableCheck = enable;
}
