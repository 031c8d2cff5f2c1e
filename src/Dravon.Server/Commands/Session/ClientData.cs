namespace Dravon.Server;

/// <summary>Texts that the client keeps on the server: how far the player is in the tutorial.</summary>
public sealed class ClientData
{
    public string[] Texts = [];
}
