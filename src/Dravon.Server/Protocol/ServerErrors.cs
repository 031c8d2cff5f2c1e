namespace Dravon.Server;

/// <summary>The errors that this server sends. Each stops the client and, as a rule, ends in its restart.</summary>
public static class ServerErrors
{
    public const string Refused = "Server refused";
    public const string AlreadyLoggedIn = "Already logged in";

    /// <summary>The client goes on, and asks for another chat room.</summary>
    public const string RoomDeleted = "Room deleted";

    /// <summary>The server's own files are to blame, and the client's player can be told how.</summary>
    public static string Storage(StorageFault fault) => $"{Refused}:{fault}";
}
