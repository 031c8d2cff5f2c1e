using System.Text;
using System.Text.Json;
using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon.Server.Tests;

/// <summary>An opened reply, for tests to look into.</summary>
sealed class TestReply(byte[] json)
{
    const string GracefulFail = "GracefulFail:";

    readonly JsonElement[] lines = JsonSerializer.Deserialize<JsonElement[]>(json)!;

    public string Text => Encoding.UTF8.GetString(json);

    public MetaMessageResponseID[] Kinds => [.. lines.Select(KindOf)];

    public int? Nonce =>
        Lines(ResponseOpen).Select(line => (int?)line.GetProperty("nonce").GetInt32()).SingleOrDefault();

    /// <summary>The text of the error line, also that of a refusal; null for a success.</summary>
    public string? Error =>
        Lines(ResponseError).Select(line => WireJson.Read<MetaUTF8String>(line.GetProperty("Str")).Text)
            .SingleOrDefault();

    /// <summary>The reason of a graceful refusal; null for anything else.</summary>
    public string? Refusal =>
        Error?.StartsWith(GracefulFail, StringComparison.Ordinal) == true ? Error[GracefulFail.Length..] : null;

    public List<MetaCard> Cards =>
    [
        .. Records<MetaCard>(ResponseCard).Concat(Records<MetaCard[]>(ResponseCards).SelectMany(cards => cards))
            .Select(PackedCard.Unpack),
    ];

    public List<MetaID> Removed => [.. Records<CardMessageInternalID>(ResponseRemoveCard).Select(card => card.IID!)];

    /// <summary>The command's own answer, where that is made of lists.</summary>
    public CardMessageResponseGeneric Lists => Line<CardMessageResponseGeneric>(ResponseGeneric);

    /// <summary>The command's own answer, where that is a record.</summary>
    public T Answer<T>() => Records<T>(ResponseGeneric).Single();

    public IEnumerable<T> Records<T>(MetaMessageResponseID kind) =>
        Lines(kind).Select(line => WireJson.Read<T>(line.GetProperty("DataObject").GetString()!));

    public T Line<T>(MetaMessageResponseID kind) where T : CardMessageResponse =>
        WireJson.Read<T>(Lines(kind).Single());

    static MetaMessageResponseID KindOf(JsonElement line) => (MetaMessageResponseID)line.GetProperty("CID").GetInt32();

    IEnumerable<JsonElement> Lines(MetaMessageResponseID kind) => lines.Where(line => KindOf(line) == kind);
}
