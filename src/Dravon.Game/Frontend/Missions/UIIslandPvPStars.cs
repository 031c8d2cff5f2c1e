namespace Dravon;

/// <summary>The stars won against other captains, and the reward that they add up to.</summary>
public sealed partial class UIIslandPvPStars
{
    public static int GetStarCountX2() => 0;

    public static bool GetCanClaimReward(int starCountX2) => false;
}
