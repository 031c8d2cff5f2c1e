namespace Dravon.Server;

/// <summary>A command that needs no login and touches no profile.</summary>
abstract class OpenCommand : NamedCommand
{
    /// <summary>False if the client expects no nonce in the reply.</summary>
    public virtual bool Counts => true;

    public abstract void Run(Request request, DataFiles files, Reply reply);
}
