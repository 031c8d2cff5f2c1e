namespace Dravon.Cards;

/// <summary>
/// The kinds of chat lines. Requests name their author in their texts, the later kinds in members of their own.
/// </summary>
public enum MetaChatType
{
    Free1,
    DEPRECATED_CartelChat,
    Free2,
    Free3,
    AdminChat,
    CartelJoinRequest,
    CartelRequestCards,
    NewGlobal,
    NewCartel,
    PrivateChat,
}
