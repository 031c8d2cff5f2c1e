namespace Dravon.Cards;

/// <summary>The line that lists cartels found by a search or at random.</summary>
public sealed class CardMessageResponseCartelOverview : CardMessageResponse
{
    public MetaCartel[]? Cartels;
}
