using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>The cards that one pack can give.</summary>
public sealed class MetaGachaBest
{
    [JsonPropertyName("Name")] public string Name = "";
    [JsonPropertyName("Rewards")] public string[] Rewards = [];
}
