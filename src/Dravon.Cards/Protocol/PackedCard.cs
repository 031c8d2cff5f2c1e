using System.Text.Json;

namespace Dravon.Cards;

/// <summary>The wrapping in which every card travels: a card whose only member is the real card's JSON text.</summary>
public static class PackedCard
{
    public static MetaCard Pack(MetaCard card) => new() { J = WireJson.Write(card) };

    /// <exception cref="JsonException">There is no card inside.</exception>
    public static MetaCard Unpack(MetaCard? packed) =>
        WireJson.Read<MetaCard>(packed?.J ?? throw new JsonException("A card came without its text."));
}
