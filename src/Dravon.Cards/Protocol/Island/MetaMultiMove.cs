using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>The new place of one card on an island.</summary>
public sealed class MetaMultiMove
{
    [JsonPropertyName("internalID")]
    public string? InternalID;

    /// <summary>Column, row, angle.</summary>
    public int[]? XYAs;
}
