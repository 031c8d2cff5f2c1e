namespace Dravon.Server;

/// <summary>A command of a player who is logged in: the usual kind.</summary>
public abstract class Command : NamedCommand
{
    /// <summary>Changes the profile as it likes: what has changed is found, stored and sent afterwards.</summary>
    public abstract void Run(Request request, PlayerProfile profile, Reply reply);
}
