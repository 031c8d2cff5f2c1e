namespace Dravon;

/// <summary>One command that waits for its turn.</summary>
/// <param name="Type">The command's name.</param>
/// <param name="CardMessage">Its body as JSON. Nonce, retry and time are put in at each sending.</param>
/// <param name="Quick">Its nonce is given back after a clean reply.</param>
/// <param name="Handler">Hears of the end of the command.</param>
/// <param name="Handler2">Gets the line with the command's own answer.</param>
/// <param name="Reveals">The profile's lists of changes begin with its reply.</param>
sealed record MetaRequest(
    string Type,
    string CardMessage,
    bool Quick,
    ServerResponseDel? Handler,
    ServerDataManager.ProfileResponseDel? Handler2,
    bool Reveals = false)
{
    /// <summary>How often it was put back after a failed sending.</summary>
    public int Retry { get; set; }
}
