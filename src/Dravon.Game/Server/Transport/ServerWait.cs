namespace Dravon;

/// <summary>Lets a routine wait for a command: hand over <see cref="Done"/> as its callback, then yield this.</summary>
public sealed class ServerWait : Wait
{
    bool answered;

    public bool Failed { get; private set; }

    /// <summary>The command arrived, and the server said no.</summary>
    public bool Refused { get; private set; }

    public override bool Holds => !answered;

    public void Done(bool error)
    {
        (answered, Failed) = (true, error);
        Refused = !error && ServerDataManager.Instance.GetErrorType() == ServerErrorType.GracefulFail;
    }
}
