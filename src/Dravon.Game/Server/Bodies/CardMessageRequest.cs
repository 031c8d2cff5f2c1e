using System.Text.Json.Serialization;

namespace Dravon;

/// <summary>What the body of every command carries. It is stamped with the session when it is made.</summary>
public class CardMessageRequest
{
    /// <summary>Stands in the queued text for the three numbers that are known only at the sending.</summary>
    internal const string UnsetText = "2147483647";

    [JsonPropertyName("nonce")]
    public int Nonce = int.MaxValue;

    [JsonPropertyName("sessionID")]
    public string? SessionID;

    [JsonPropertyName("sessionRandom")]
    public string? SessionRandom;

    [JsonPropertyName("retry")]
    public int Retry = int.MaxValue;

    [JsonPropertyName("time")]
    public long Time = int.MaxValue;

    public CardMessageRequest() => ProfileManager.Instance.FillCardMessageRequest(this);
}
