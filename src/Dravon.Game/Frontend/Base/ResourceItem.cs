namespace Dravon;

/// <summary>The label over a building of the home island.</summary>
public sealed partial class ResourceItem : Script
{
    public MetaID? CardID { get; private set; }

    public void LinkToCard(MetaCard card) => CardID = card.IID;
}
