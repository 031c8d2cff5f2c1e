namespace Dravon.Server;

/// <summary>The errors that this server sends. Each stops the client and ends in its restart.</summary>
public static class ServerErrors
{
    public const string Refused = "Server refused";
    public const string AlreadyLoggedIn = "Already logged in";
}
