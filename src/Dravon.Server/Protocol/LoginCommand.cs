namespace Dravon.Server;

/// <summary>A command that begins a session.</summary>
abstract class LoginCommand : NamedCommand
{
    /// <returns>The profile whose session has begun; null after a failure.</returns>
    public abstract PlayerProfile? Run(Request request, ProfileStore profiles, Reply reply);

    /// <summary>The platform account that a login names in its fifth and sixth text.</summary>
    protected static string? AccountOf(Request request) =>
        request.Strs is [_, _, _, _, var id, var provider, ..] ? Account.Of(id, provider) : null;
}
