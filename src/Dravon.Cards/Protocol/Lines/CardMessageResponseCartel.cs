namespace Dravon.Cards;

/// <summary>The line that describes one cartel.</summary>
public sealed class CardMessageResponseCartel : CardMessageResponse
{
    public MetaCartel? CartelData;
}
