namespace Dravon.Cards;

/// <summary>A line that tells the server's time.</summary>
public sealed class CardMessageResponseServerTime : CardMessageResponse
{
    public string? Time;
}
