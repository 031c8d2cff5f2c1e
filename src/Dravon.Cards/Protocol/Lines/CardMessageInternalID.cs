namespace Dravon.Cards;

/// <summary>Names the card that a reply takes away.</summary>
public sealed class CardMessageInternalID
{
    public MetaID? IID;
}
