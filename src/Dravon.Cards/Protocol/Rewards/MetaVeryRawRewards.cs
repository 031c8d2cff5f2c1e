namespace Dravon.Cards;

/// <summary>The cards that the last command gave, as reward texts.</summary>
public sealed class MetaVeryRawRewards
{
    public string[]? FriendlyIDs;
}
