namespace Dravon.Cards;

/// <summary>What the timer commodity of a kind of reward clips keeps: how many are left today, and their reward.</summary>
public static class ClipRule
{
    /// <summary>A clip has earned something for a raid to come: more loot, or free searches for a captain.</summary>
    public static bool RewardWaits(string timerCommodity, RuleContext player) =>
        player.FindCard(timerCommodity) is { AssignedAmmos: [_, > 0, ..] };

    /// <summary>
    /// What a raid's loot is multiplied by. A clip and a guest's rank never add up: the better counts.
    /// </summary>
    /// <param name="guestShare">0 without the privilege.</param>
    public static (float Factor, bool ByRank) LootBoost(
        bool isOnCaptain, bool hasClip, float guestShare, MetaConsts tunables)
    {
        var clip = !hasClip ? 1 : isOnCaptain ? tunables.AdvertPvPResourceBoost : tunables.AdvertPvEResourceBoost;
        return guestShare > 0 && 1 + guestShare >= clip ? (1 + guestShare, true) : (clip, false);
    }

    public static (float Factor, bool ByRank) NextLootBoost(bool isOnCaptain, float guestShare, RuleContext player) =>
        LootBoost(isOnCaptain, RewardWaits(Commodities.LootClip, player), guestShare, player.Tunables);
}
