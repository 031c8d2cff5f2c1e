/*
 * Holds one inbox message, whose kind decides what each position of Strs means. CartelName, Card,
 * ProfileName and ProfileID check the kind first, then read their position through TextAt, and
 * throw InvalidOperationException if either the kind or the text does not fit. TextOrEmpty reads
 * any position without these checks. Flags packs the inbox group and the auto action bit, and
 * ToString joins the dates, the group and a description chosen by kind.
 */
using System.Text;
using System.Text.Json.Serialization;
using static Dravon.Cards.MetaMessageType;

namespace Dravon.Cards;

/// <summary>One message of the inbox. What its texts mean depends on its kind.</summary>
public sealed class MetaMessage
{
    public enum InBoxGroup { Default, Rewards, News, TotalGroups }

    /// <summary>
    /// The low four bits are the group and the next is the switch: Flags 0x12 gives group 2 with
    /// AutoAction true.
    /// </summary>
    public const int InboxGroupMask = 0x0F, AutoActionMask = 0x10;

    public MetaID? InternalID;
    public ServerTime? TimeStamp;

    /// <summary>The message counts as opened when this lies after <see cref="TimeStamp"/>.</summary>
    public ServerTime? OpenedDate;

    public ServerTime? ExpireDate;

    /// <summary>From when its card can be claimed.</summary>
    public ServerTime? ClaimDate;

    public MetaMessageType MsgType;
    public MetaUTF8String[]? Strs;
    public int Flags;

    /// <summary>While this is false, an unopened message is hidden.</summary>
    public MetaUTF8String? Criteria;

    [JsonIgnore]
    public int InboxGroup => Flags & InboxGroupMask;

    [JsonIgnore]
    public bool AutoAction => (Flags & AutoActionMask) != 0;

    /// <summary>
    /// A comparison with null is false, so a message without an opened date, or without a time
    /// stamp, counts as unopened.
    /// </summary>
    [JsonIgnore]
    public bool IsOpened => OpenedDate?.Time > TimeStamp?.Time;

    public string TextOrEmpty(int position) => Strs?.ElementAtOrDefault(position)?.Text ?? "";

    /// <summary>
    /// The moment of expiry itself counts as expired; a message without an expiry date does not
    /// expire.
    /// </summary>
    public bool HasExpired(DateTime now) => ExpireDate?.Time <= now;

    public string CartelName() => MsgType is MsgTypeCartelInvite or MsgTypeCartelJoinAccept or MsgTypeCartelJoinDeny
        ? TextAt(0)
        : throw Lacks("a cartel name");

    public string Card() => MsgType is MsgTypeRequestedCard or MsgTypeAdvertCard ? TextAt(0) : throw Lacks("a card");

    public string ProfileName() => MsgType == MsgTypePrivateChatInvite ? TextAt(0) : throw Lacks("a name");

    /// <summary>
    /// The position depends on the kind: an invite to chat has the ID right after the name, while
    /// the answers to a join request have it at 2.
    /// </summary>
    public MetaID ProfileID() => MsgType switch
    {
        MsgTypePrivateChatInvite => new MetaID(TextAt(1)),
        MsgTypeCartelJoinAccept or MsgTypeCartelJoinDeny => new MetaID(TextAt(2)),
        _ => throw Lacks("a profileID"),
    };

    /// <summary>
    /// With the earliest possible time as "now", a later expiry date is printed as a date and not
    /// as expired.
    /// </summary>
    public override string ToString() => ToString(DateTime.MinValue);

    public string ToString(DateTime now)
    {
        var text = new StringBuilder();
        if (MsgType == MsgTypePrivateChatInvite)
            text.Append("Invite to private chat\n");
        if (MsgType == MsgTypeCartelInvite)
            text.Append("Invite to join a cartel\n");

        text.Append($"Date {TimeStamp}\nOpened date {OpenedDate}\n");
        if (ExpireDate != null)
            text.Append(HasExpired(now) ? "<EXPIRED>\n" : $"Expire date {ExpireDate}\n");
        if (ClaimDate != null)
            text.Append($"Claim date {ClaimDate}\n");
        if (Criteria != null)
            text.Append($"Criteria {Criteria}\n");
        return text.Append($"{MsgType}\nGroup {InboxGroup}\n{DescribeContent()}\n").ToString();
    }

    /// <summary>
    /// The kinds with their own text need their positions filled, or TextAt throws and ToString
    /// fails with it. Other kinds list whatever texts there are, even none.
    /// </summary>
    string DescribeContent() => MsgType switch
    {
        MsgTypeLostRBase => $"Lost Rbase {TextAt(0)} to {TextAt(1)} of {TextAt(2)}",
        MsgTypeCartelInvite => $"Please join my cartel\n{CartelName()}",
        MsgTypeCartelJoinAccept => $"Accepted into cartel\n{CartelName()}\nBy\n{ProfileID()}",
        MsgTypeCartelJoinDeny => $"Denied from cartel\n{CartelName()}\nBy\n{ProfileID()}",
        MsgTypeRequestedCard => $"Got a requested card\n{Card()}",
        MsgTypeAdvertCard => $"Reward for watching advert\n{Card()}",
        MsgTypeRBaseTakeOver => $"Rbase {TextAt(0)} has new owner\nAuto Action {AutoAction}",
        MsgTypePrivateChatInvite => $"Please chat with me\n{ProfileName()}\n{ProfileID()}",
        _ => $"Auto Action {AutoAction}" + string.Concat((Strs ?? []).Select(line => $"\n{line}")),
    };

    string TextAt(int position) => Strs?.ElementAtOrDefault(position)?.Text ?? throw Lacks($"a text at {position}");

    InvalidOperationException Lacks(string what) => new($"{MsgType} does not have {what}");
}
