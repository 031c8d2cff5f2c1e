using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>The new place of one card in a layout, which may also be "not placed".</summary>
public sealed class MetaMultiMove2
{
    [JsonPropertyName("internalID")]
    public string? InternalID;

    /// <summary>Column, row, angle, flags.</summary>
    public int[]? XYAFs;
}
