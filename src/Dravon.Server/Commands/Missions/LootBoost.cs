namespace Dravon.Server;

/// <summary>What clips have earned the player until their next raid ends: more loot, free searches.</summary>
public sealed class LootBoost
{
    public bool ClipWatched, SearchesAreFree;

    /// <summary>The factor for a raid that ends now. Won or lost, it uses up the clip.</summary>
    public static float Take(PlayerProfile profile, PlayerProfile.Source source)
    {
        var boost = profile.State<LootBoost>();
        (var watched, boost.ClipWatched, boost.SearchesAreFree) = (boost.ClipWatched, false, false);

        // A guest with the privilege is offered no clip: the two never add up.
        if (VIPInfo.Granted(profile.Data.Privileges, VIPInfo.MissionLootBoost, profile.Context.VIP()) is { } share)
            return 1 + share;
        if (!watched)
            return 1;

        var tunables = profile.Data.Tunables;
        return source == PlayerProfile.Source.PvP ? tunables.AdvertPvPResourceBoost : tunables.AdvertPvEResourceBoost;
    }
}
