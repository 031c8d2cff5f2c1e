/*
 * Members are numbered by their order, from 0 to 10, so inserting or removing one renumbers those
 * after it.
 */
namespace Dravon.Cards;

/// <summary>The kinds of inbox messages.</summary>
public enum MetaMessageType
{
    MsgType_FREE,
    MsgTypeLostRBase,
    MsgTypeCartelInvite,
    MsgTypeCartelJoinAccept,
    MsgTypeCartelJoinDeny,
    MsgTypeRequestedCard,
    MsgTypeAdvertCard,
    MsgTypeRBaseTakeOver,
    MsgTypeNewCard,
    MsgTypeNewText,
    MsgTypePrivateChatInvite,
}
