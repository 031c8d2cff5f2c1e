namespace Dravon.Cards;

/// <summary>The keys of chat lines that mean something to both client and server.</summary>
public static class ChatKeys
{
    /// <summary>Takes what the player typed.</summary>
    public const string Typed = "CHATMESSAGE_Player";

    public const string TroopRequest = "CARTELMESSAGE_TroopRequest";

    /// <summary>The author is no longer a member. The last takes the name of who threw them out.</summary>
    public const string Left = "CARTELMESSAGE_LeaveCartel", Kicked = "CARTELMESSAGE_Kicked",
        KickedByPlayer = "CARTELMESSAGE_PlayerKicked";
}
