namespace Dravon;

public sealed partial class ProfileManager
{
    public string? InviteID => profile.InviteID;

    public string? AdminID => profile.AdminID;

    public bool InviteUsed => profile.InviteUsed;

    public bool HasBeatenTheBank => profile.DEPRECATED_BeatenTheBank;

    public int IconLeaguePersonal => profile.DEPRECATED_IconLeaguePersonal;

    public ServerTime? HaloPersonal => profile.DEPRECATED_HaloPersonal;

    public int RainDay => profile.DEPRECATED_RainDay;

    public ServerTime? RainLastTime => profile.DEPRECATED_RainLastTime;

    public int InitialRewardIndex => profile.InitialRewardIndex;

    public ServerTime? InitialRewardTime => profile.InitialRewardTime;

    public int ConstantRewardIndex => profile.ConstantRewardIndex;

    public ServerTime? ConstantRewardTime => profile.ConstantRewardTime;

    public string[]? ConsumedOffers => profile.ConsumedOffers;

    /// <summary>The player's fixed number from 0 to 100, for tests of alternatives.</summary>
    public float Random => profile.Random;

    public int PersonalLeague => cards.Find(static card => card.FID == MiscCards.League)?.Value ?? 0;

    /// <summary>Maps a number along straight lines between points. One outside them stays as it is.</summary>
    public static int AttributeRemapValue(int raw, int[] from, int[] to)
    {
        for (var i = 0; i + 1 < Math.Min(from.Length, to.Length); i++)
        {
            if (from[i] <= raw && raw < from[i + 1])
                return to[i] + (to[i + 1] - to[i]) * (raw - from[i]) / (from[i + 1] - from[i]);
        }

        return raw;
    }

    public static MetaChatMessage? FindChatMessage(List<MetaChatMessage>? list, MetaID? uid) =>
        MetaChatCache.FindChatMessage(list, uid);

    /// <summary>Each profile line replaces it, so it is not to be kept.</summary>
    public Profile GetProfile() => profile;

    public string GetName() => profile.Name?.Text ?? "";

    public string? GetFacebookID() => profile.FaceBookID;

    public List<MetaCartel>? GetCartelOverviews() => cartelOverviews;

    /// <summary>They count their members as of the last search.</summary>
    public void ForgetCartelOverviews() => cartelOverviews = null;

    /// <returns>-1 while no cartel is known.</returns>
    public int GetCartelIcon() => CartelData?.Icon ?? -1;

    public List<MetaMessage> GetMessages(int group) => messages.GetMessages(group);

    public MetaMessage? FindMessage(MetaID? uid) => messages.FindMessage(uid);

    public void RemoveMessage(MetaID? uid) => messages.RemoveMessage(uid);

    /// <returns>The player's record in the running cycle of the mission; null if there is none.</returns>
    public MetaMissionStat? GetMissionStat(string? hash)
    {
        foreach (var stat in MissionStats)
        {
            if (stat.Hash != hash)
                continue;

            MetaMissionsGlobalManager.Find(hash)?.BringIntoCycle(stat, GetServerTime());
            return stat;
        }

        return null;
    }

    /// <summary>The blank record is a new one each time, and is not added to the list.</summary>
    public MetaMissionStat GetMissionStatOrBlank(string? hash) => GetMissionStat(hash) ?? new MetaMissionStat();
}
