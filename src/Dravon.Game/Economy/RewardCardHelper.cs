namespace Dravon;

/// <summary>Finds what the player has gained since the profile's last snapshot.</summary>
public sealed partial class RewardCardHelper
{
    public List<MetaCard> GatherRewards(string[]? extraFilter) => [];
}
