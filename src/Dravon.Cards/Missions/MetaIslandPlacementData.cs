namespace Dravon.Cards;

/// <summary>A card that a stage puts on its island.</summary>
public sealed class MetaIslandPlacementData(string fid, int x, int y, int a)
{
    public string CardFID = fid;

    /// <summary>Column, row and rotation.</summary>
    public int[] Xya = [x, y, a];

    public string[]? Winnable;

    public GridLocation Location => new(Xya[1], Xya[0]);

    public MetaIslandPlacementData Clone() => new(CardFID, Xya[0], Xya[1], Xya[2]);
}
