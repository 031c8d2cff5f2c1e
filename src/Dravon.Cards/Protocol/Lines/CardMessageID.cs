namespace Dravon.Cards;

/// <summary>Names something by its number.</summary>
public sealed class CardMessageID
{
    public int ID;
}
