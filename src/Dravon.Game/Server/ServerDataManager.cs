namespace Dravon;

/// <summary>The queue of commands to the game server.</summary>
public sealed class ServerDataManager : MonoSingletonAuto<ServerDataManager>
{
    public void RequestDataFile(string fileName, Action<string> del)
    {
    }

    public void RequestDataFile2(string fileName, Action<string> del)
    {
    }
}
