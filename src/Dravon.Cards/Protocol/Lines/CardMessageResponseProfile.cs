namespace Dravon.Cards;

/// <summary>A line that names a profile.</summary>
public sealed class CardMessageResponseProfile : CardMessageResponse
{
    public string? Name;
}
