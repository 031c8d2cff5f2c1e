namespace Dravon.Cards;

/// <summary>What the timer commodity of a kind of reward clips keeps: how many are left today, and their reward.</summary>
public static class ClipRule
{
    /// <summary>A clip has earned something for a raid to come: more loot, or free searches for a captain.</summary>
    public static bool RewardWaits(string timerCommodity, RuleContext player) =>
        player.FindCard(timerCommodity) is { AssignedAmmos: [_, > 0, ..] };

    /// <summary>What a clip multiplies a raid's loot by.</summary>
    public static float LootFactor(bool isOnCaptain, MetaConsts tunables) =>
        isOnCaptain ? tunables.AdvertPvPResourceBoost : tunables.AdvertPvEResourceBoost;

    /// <summary>
    /// What the next raid's loot is multiplied by: the better of what a clip has earned and what the guest's rank
    /// gives.
    /// </summary>
    /// <param name="guestShare">0 without the privilege.</param>
    public static float NextLootFactor(bool isOnCaptain, float guestShare, RuleContext player) => MathF.Max(
        1 + guestShare, RewardWaits(Commodities.LootClip, player) ? LootFactor(isOnCaptain, player.Tunables) : 1);
}
