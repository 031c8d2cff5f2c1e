namespace Dravon.Cards;

/// <summary>A gift that comes by the clock.</summary>
public sealed class ConstantRewardData
{
    /// <summary>Seconds until it can be claimed.</summary>
    public int Duration;

    public string[] Rewards = [];

    /// <summary>The key of its text.</summary>
    [RefersTo(NameKind.TextKey)]
    public string Text = "";
}
