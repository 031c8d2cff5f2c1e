namespace Dravon.Cards;

/// <summary>The players of one league.</summary>
public sealed class MetaPersonalLeague
{
    public int LeagueIndex;
    public List<MetaPersonalLBSlot>? Members;

    /// <summary>The higher values come first.</summary>
    public static int CompareTrophyXPVIP(MetaPersonalLBSlot x, MetaPersonalLBSlot y) =>
        (y.Value, y.Value2).CompareTo((x.Value, x.Value2));

    public void Sort() => Members?.Sort(CompareTrophyXPVIP);
}
