/*
 * Converts a card to and from its JSON object by hand. Read walks the properties and passes each
 * value to ReadMember, which picks the field by key; Write emits the fields in a fixed sequence
 * through private overloads that drop unset values. The two sides have to agree: a field added to
 * the card needs both a case in ReadMember and a line in Write, or a round trip loses it. Keys are
 * literals here, so naming policies in the options have no effect on them.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>A card's JSON: keys are exact and all optional, and only what is set gets written.</summary>
public sealed class MetaCardConverter : JsonConverter<MetaCard>
{
    public override MetaCard Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options)
    {
        if (reader.TokenType != JsonTokenType.StartObject)
            throw new JsonException("A card is an object.");

        var card = new MetaCard();
        // ReadMember has to leave the reader on the last token of the value: the scalar itself, or
        // the closing bracket of an array or object. The next Read then finds another name or the
        // closing brace, which ends the loop and is where the serializer expects a converter to
        // stop.
        while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
        {
            var key = reader.GetString();
            reader.Read();
            ReadMember(ref reader, key, card);
        }

        return card;
    }

    public override void Write(Utf8JsonWriter writer, MetaCard card, JsonSerializerOptions options)
    {
        writer.WriteStartObject();
        Write(writer, "J", card.J);
        Write(writer, "FID", card.FID);
        Write(writer, "IID", card.IID.ID);
        Write(writer, "V", card.V);
        Write(writer, "VU", card.VU);
        Write(writer, "VP", card.VP);
        Write(writer, "VE", card.VE);
        Write(writer, "E", card.E?.WireText);
        Write(writer, "EV", card.EV);
        Write(writer, "EVU", card.EVU);
        Write(writer, "EVB", card.EVB);
        Write(writer, "EVI", card.EVI);
        Write(writer, "EVP", card.EVP);
        Write(writer, "EVE", card.EVE);
        Write(writer, "T", card.T?.WireText);
        Write(writer, "P", card.P);
        Write(writer, "U", card.U, static (to, number) => to.WriteNumberValue(number));
        Write(writer, "S", card.S);
        Write(writer, "X", card.X, static (to, number) => to.WriteNumberValue(number));
        Write(writer, "Y", card.Y, static (to, number) => to.WriteNumberValue(number));
        Write(writer, "A", card.A, static (to, number) => to.WriteNumberValue(number));
        Write(writer, "G", card.G, static (to, number) => to.WriteNumberValue(number));
        Write(writer, "CT", card.CT?.WireText);
        // A float has no implicit conversion to long, so the number overload cannot take it and
        // the zero test stands here. NaN passes that test, and WriteNumber then throws.
        if (card.VS != 0)
            writer.WriteNumber("VS", card.VS);
        Write(writer, "C", card.C, static (to, text) => to.WriteStringValue(text));
        Write(writer, "CR", card.CR, static (to, number) => to.WriteNumberValue(number));
        Write(writer, "R", card.R, static (to, text) => to.WriteStringValue(text));
        Write(writer, "AF", card.AF, static (to, text) => to.WriteStringValue(text));
        Write(writer, "AI", card.AI, static (to, id) => to.WriteStringValue(id.ID));
        Write(writer, "AA", card.AA, static (to, number) => to.WriteNumberValue(number));
        // Slots have their meaning by position, so an unset time must keep its place: its null
        // text is written as a JSON null, which ReadTime turns back into null.
        Write(writer, "TS", card.TS, static (to, time) => to.WriteStringValue(time?.WireText));
        Write(writer, "GSA", card.GSA, static (to, text) => to.WriteStringValue(text));
        Write(writer, "GSA2", card.GSA2, static (to, text) => to.WriteStringValue(text));
        writer.WriteEndObject();
    }

    /// <summary>
    /// Long names are accepted beside the short keys but not written: "Value": 5 goes out again as
    /// "V": 5. Matching is case-sensitive. The plain number members reject null, and GetInt32 also
    /// throws on a fraction or a number outside its range.
    /// </summary>
    static void ReadMember(ref Utf8JsonReader reader, string? key, MetaCard card)
    {
        switch (key)
        {
            case "J":
                card.J = reader.GetString();
                break;
            case "FID":
                // Set through the property, whose setter also clears the cached card type.
                card.FID = reader.GetString() ?? "";
                break;
            case "IID":
                card.IID = MetaIDConverter.ReadID(ref reader);
                break;
            case "V" or "Value":
                card.V = reader.GetInt32();
                break;
            case "VU" or "ValueUsed":
                card.VU = reader.GetInt32();
                break;
            case "VP" or "ValuePvP":
                card.VP = reader.GetInt32();
                break;
            case "VE" or "ValuePvE":
                card.VE = reader.GetInt32();
                break;
            case "E" or "EventTS":
                card.E = ReadTime(ref reader);
                break;
            case "EV" or "ValueEvent":
                card.EV = reader.GetInt64();
                break;
            case "EVU" or "ValueEventUsed":
                card.EVU = reader.GetInt64();
                break;
            case "EVB" or "ValueEventBuildings":
                card.EVB = reader.GetInt64();
                break;
            case "EVI" or "ValueEventIslands":
                card.EVI = reader.GetInt64();
                break;
            case "EVP" or "ValueEventPvP":
                card.EVP = reader.GetInt64();
                break;
            case "EVE" or "ValueEventPvE":
                card.EVE = reader.GetInt64();
                break;
            case "T" or "LevelUpTime":
                card.T = ReadTime(ref reader);
                break;
            case "P" or "PrestigeLevel":
                card.P = reader.GetInt32();
                break;
            case "U" or "Buffs":
                card.U = JsonArrays.Ints(ref reader);
                break;
            case "S" or "SpinBuffIndex":
                card.S = reader.GetInt32();
                break;
            case "X":
                card.X = JsonArrays.Ints(ref reader);
                break;
            case "Y":
                card.Y = JsonArrays.Ints(ref reader);
                break;
            case "A":
                card.A = JsonArrays.Ints(ref reader);
                break;
            case "G":
                card.G = JsonArrays.Ints(ref reader);
                break;
            case "CT" or "LastCollectTime":
                card.CT = ReadTime(ref reader);
                break;
            case "VS" or "ValueStore":
                card.VS = reader.GetSingle();
                break;
            case "C" or "Collection":
                card.C = JsonArrays.Texts(ref reader);
                break;
            case "CR" or "CollectedRanks":
                card.CR = JsonArrays.Ints(ref reader);
                break;
            case "R" or "Rewards":
                card.R = JsonArrays.Texts(ref reader);
                break;
            case "AF" or "AssignedFIDs":
                card.AF = JsonArrays.Texts(ref reader);
                break;
            case "AI" or "AssignedIIDs":
                card.AI = JsonArrays.Read(ref reader, MetaIDConverter.ReadID);
                break;
            case "AA" or "AssignedAmmos":
                card.AA = JsonArrays.Ints(ref reader);
                break;
            case "TS" or "TimeStamps":
                card.TS = JsonArrays.Read(ref reader, ReadTime);
                break;
            case "GSA" or "GenericStringA":
                card.GSA = JsonArrays.Texts(ref reader);
                break;
            case "GSA2" or "GenericStringA2":
                card.GSA2 = JsonArrays.Texts(ref reader);
                break;
            // The Grid keys set only slot 0, so their order against the arrays matters: X [3,4]
            // followed by GridX 9 gives [9,4], while GridX 9 followed by X [3,4] gives [3,4],
            // because the array replaces the field. Without an array, the setter creates one with
            // a single slot.
            case "GridX":
                card.GridX = reader.GetInt32();
                break;
            case "GridY":
                card.GridY = reader.GetInt32();
                break;
            case "GridA":
                card.GridA = reader.GetInt32();
                break;
            case "GridG":
                card.GridG = reader.GetInt32();
                break;
            default:
                // Skip moves to the end of a nested object or array and stays put on a scalar,
                // which keeps the loop in Read aligned. The value is not kept, so it is missing
                // when the card is written again.
                reader.Skip();
                break;
        }
    }

    static ServerTime? ReadTime(ref Utf8JsonReader reader) =>
        reader.TokenType == JsonTokenType.Null ? null : ServerTimeConverter.ReadTime(ref reader);

    /// <summary>
    /// Takes the int fields too, by widening. A missing key leaves the new card's 0 in place, so
    /// dropping zeros loses nothing.
    /// </summary>
    static void Write(Utf8JsonWriter writer, string key, long number)
    {
        if (number != 0)
            writer.WriteNumber(key, number);
    }

    /// <summary>
    /// Times arrive here as their wire text; an unset one gives null through the ?. and its key is
    /// left out.
    /// </summary>
    static void Write(Utf8JsonWriter writer, string key, string? text)
    {
        if (!string.IsNullOrEmpty(text))
            writer.WriteString(key, text);
    }

    /// <summary>
    /// Only null drops the key. An empty array is written as [], since MetaCard tells the two
    /// apart: ValidPosition is true for an empty X. Zeros inside an array are written as well,
    /// because the index of an entry carries meaning.
    /// </summary>
    static void Write<T>(Utf8JsonWriter writer, string key, T[]? items, Action<Utf8JsonWriter, T> writeItem)
    {
        if (items == null)
            return;

        writer.WriteStartArray(key);
        foreach (var item in items)
            writeItem(writer, item);
        writer.WriteEndArray();
    }
}
