namespace Dravon.Cards;

/// <summary>The cards that the last command gave, as reward texts.</summary>
public sealed class MetaVeryRawRewards
{
    public string[]? FriendlyIDs;

    /// <summary>By place in that list: the member who came a second time and became these medals, or "".</summary>
    public string[]? Doubles;

    public string? DoubleAt(int place) => Doubles?.ElementAtOrDefault(place) is { Length: > 0 } member ? member : null;
}
