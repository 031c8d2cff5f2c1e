using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>The line by which the client knows that a reply answers its latest command.</summary>
public sealed class CardMessageResponseOpen : CardMessageResponse
{
    [JsonPropertyName("nonce")]
    public int Nonce;
}
