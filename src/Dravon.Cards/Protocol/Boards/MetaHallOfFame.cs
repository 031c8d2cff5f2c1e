namespace Dravon.Cards;

/// <summary>Who had the most trophies when a season ended.</summary>
public sealed class MetaHallOfFame
{
    /// <summary>The latest first.</summary>
    public List<Season> Seasons = [];

    public sealed record Season(int Year, int Month, Winner[] Captains, Winner[] Cartels);

    public sealed record Winner(MetaUTF8String Name, long Trophies);
}
