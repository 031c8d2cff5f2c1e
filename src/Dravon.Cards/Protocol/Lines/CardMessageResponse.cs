namespace Dravon.Cards;

/// <summary>A reply line that is read whole.</summary>
public class CardMessageResponse
{
    public MetaMessageResponseID CID;
}
