namespace Dravon;

/// <summary>The stars won against other captains, and the reward that they add up to.</summary>
public sealed partial class UIIslandPvPStars
{
    // Later: the half stars in the profile.
    public static int GetStarCountX2() => 0;

    // Later: whether they fill the bar.
    public static bool GetCanClaimReward(int starCountX2) => false;
}
