namespace Dravon.Server;

/// <summary>More loot for a raid: for a clip, or for being a guest of rank.</summary>
static class LootBoost
{
    /// <summary>The factor for a raid that ends now. Won or lost, it uses up what a clip has earned.</summary>
    public static float Take(PlayerProfile profile, PlayerProfile.Source source)
    {
        var share = VIPInfo.Granted(profile.Data.Privileges, VIPInfo.MissionLootBoost, profile.Context.VIP()) ?? 0;
        var factor = ClipRule.NextLootBoost(source == PlayerProfile.Source.PvP, share, profile.Context).Factor;
        profile.SpendClip(Commodities.LootClip);
        return factor;
    }
}
