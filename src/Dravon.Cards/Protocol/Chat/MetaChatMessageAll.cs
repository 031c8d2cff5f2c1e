namespace Dravon.Cards;

/// <summary>The recent lines of one chat.</summary>
public sealed class MetaChatMessageAll
{
    /// <summary>Empty when nothing has changed since the hash that the client sent.</summary>
    public string? Hash;

    public List<MetaChatMessage>? Messages;
}
