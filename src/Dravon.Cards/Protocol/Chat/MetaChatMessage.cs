/*
 * Holds one chat line and knows the two places where an author can be described. Join and card
 * requests keep the author in Strs by position, and the Decode methods, Text and CardRequests read
 * them from there; the later kinds use the named fields and the bits of MemberFlags. These readers
 * throw InvalidOperationException when the kind lacks the value, whereas TextOrEmpty and AuthorID
 * give an empty result instead. Two lines are equal when WireJson writes the same text for both.
 */
using System.Text.Json.Serialization;
using static Dravon.Cards.MetaChatType;

namespace Dravon.Cards;

/// <summary>One line of a chat: global, cartel or private, written by a player or by the game.</summary>
public sealed class MetaChatMessage
{
    /// <summary>
    /// In a card request the name, profile ID, rank and XP stand at 0, 2, 3 and 4, so the cards
    /// begin after them.
    /// </summary>
    const int FirstRequestedCard = 5;

    public MetaID? InternalID;
    public ServerTime? TimeStamp;
    public MetaChatType MsgType;

    /// <summary>A text key and its parameters; in requests, the author and what is asked for.</summary>
    public MetaUTF8String[]? Strs;

    /// <summary>Who may read it; none means everybody.</summary>
    public MetaID[]? Recip;

    public MetaUTF8String? Name;
    public MetaID? ProfileID;
    public int XP;

    /// <summary>The author's standing, packed; the properties read it.</summary>
    public int MemberFlags;

    public MetaID? CartelID;
    public MetaUTF8String? CartelName;
    public int VIPPoints;

    [JsonIgnore]
    public bool IsQORMember => Bits(0, 1) != 0;

    [JsonIgnore]
    public bool IsVIPMember => Bits(1, 1) != 0;

    [JsonIgnore]
    public MetaCartelRank Rank => (MetaCartelRank)Bits(2, 4);

    [JsonIgnore]
    public int League => Bits(6, 8);

    [JsonIgnore]
    public int CartelIcon => Bits(14, 6);

    /// <summary>
    /// The icon ends at bit 19, and bit 20 is read by none of these properties. PackFlags leaves
    /// this bit and bit 0 clear.
    /// </summary>
    [JsonIgnore]
    public bool IsChatModerator => Bits(21, 1) != 0;

    /// <summary>Wherever this kind of line keeps it; not valid if it names nobody.</summary>
    [JsonIgnore]
    public MetaID AuthorID =>
        IsRequest ? new(TextOrEmpty(2)) : MsgType == AdminChat ? MetaID.None : ProfileID ?? MetaID.None;

    bool IsRequest => MsgType is CartelJoinRequest or CartelRequestCards;

    /// <summary>
    /// The null tests are patterns because "a != null" would call these operators again without
    /// end.
    /// </summary>
    public static bool operator ==(MetaChatMessage? a, MetaChatMessage? b) =>
        ReferenceEquals(a, b) || (a is not null && b is not null && CheckFields(a, b));

    public static bool operator !=(MetaChatMessage? a, MetaChatMessage? b) => !(a == b);

    /// <summary>The <see cref="MemberFlags"/> of an author who is neither staff nor moderator.</summary>
    public static int PackFlags(bool vip, MetaCartelRank rank, int league, int cartelIcon) =>
        (vip ? 1 << 1 : 0) | (((int)rank & 0xF) << 2) | ((league & 0xFF) << 6) | ((cartelIcon & 0x3F) << 14);

    public static bool CheckFields(MetaChatMessage a, MetaChatMessage b) => WireJson.Write(a) == WireJson.Write(b);

    public string TextOrEmpty(int position) => Strs?.ElementAtOrDefault(position)?.Text ?? "";

    public string DecodeName() => IsRequest ? TextAt(0) : throw Lacks("a name");

    public string Text() => MsgType == CartelJoinRequest ? TextAt(1) : throw Lacks("text");

    public MetaID DecodeProfileID() =>
        new(MsgType == AdminChat ? "" : IsRequest ? TextAt(2) : throw Lacks("a profileID"));

    public MetaCartelRank DecodeRank() =>
        MsgType == CartelRequestCards ? (MetaCartelRank)int.Parse(TextAt(3)) : throw Lacks("a rank");

    public int DecodeXP() => IsRequest ? int.Parse(TextAt(4)) : throw Lacks("XP");

    /// <summary>
    /// Skip gives an empty list, not an error, when Strs is null or holds no more than five texts.
    /// </summary>
    public List<string> CardRequests() => MsgType == CartelRequestCards
        ? [.. (Strs ?? []).Skip(FirstRequestedCard).Select(card => card.Text)]
        : throw Lacks("request cards");

    public override bool Equals(object? obj) => obj is MetaChatMessage other && CheckFields(this, other);

    /// <summary>
    /// Takes only some of the compared values, so lines that differ just in their texts share a
    /// hash. These fields can change, and a line must keep them while it is a key in a hash table.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(InternalID, TimeStamp?.Time, MsgType);

    /// <summary>
    /// Requests go through the strict readers, so a missing text or an unreadable number throws
    /// here too.
    /// </summary>
    public override string ToString() => MsgType switch
    {
        NewGlobal or NewCartel or PrivateChat => DescribeAuthor() + Lines(Strs ?? []),
        CartelRequestCards =>
            $"Card request from\n{DecodeName()} XP({DecodeXP()})\n{DecodeRank()}\n{Lines(CardRequests())}",
        CartelJoinRequest => $"Join request from\n{DecodeName()}\nXP({DecodeXP()}) League({League})\n{Text()}\n",
        _ => string.Concat((Strs ?? []).Select(text => $"\"{text}\" ")) + "\n",
    };

    static string Lines(IEnumerable<object> texts) => string.Concat(texts.Select(text => $"{text}\n"));

    string DescribeAuthor()
    {
        var marks = (IsQORMember ? "(QOR)" : "") + (IsChatModerator ? "(MOD)" : "") + (IsVIPMember ? "(VIP)" : "");
        var cartel = CartelID is { Valid: true } ? $"Cartel({CartelName}) Icon({CartelIcon})\n" : "";
        return $"Msg from ({Name})\nXP({XP}) League({League})\nRank({Rank}){marks}\nVIPPoints({VIPPoints})\n{cartel}";
    }

    /// <summary>
    /// Undoes PackFlags: a VIP Elder of league 3 with icon 5 packs to 2 + 4 + 192 + 81920 = 82118,
    /// and Bits(14, 6) gives 5 again. The mask also drops the sign bits that the shift brings in
    /// when the flags are negative.
    /// </summary>
    int Bits(int first, int count) => (MemberFlags >> first) & ((1 << count) - 1);

    string TextAt(int position) => Strs?.ElementAtOrDefault(position)?.Text ?? throw Lacks($"a text at {position}");

    InvalidOperationException Lacks(string what) => new($"{MsgType} does not have {what}");
}
