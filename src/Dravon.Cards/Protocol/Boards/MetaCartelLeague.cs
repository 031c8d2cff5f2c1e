namespace Dravon.Cards;

/// <summary>The cartels of one league.</summary>
public sealed class MetaCartelLeague
{
    public int LeagueIndex;
    public List<MetaCartelLBSlot>? Members;

    /// <summary>The higher values come first.</summary>
    public static int CompareTrophyXPVIP(MetaCartelLBSlot x, MetaCartelLBSlot y) =>
        (y.Value, y.Value2).CompareTo((x.Value, x.Value2));

    public void Sort() => Members?.Sort(CompareTrophyXPVIP);
}
