namespace Dravon.Server;

/// <summary>What differs between a profile and its stored form, each with its new JSON text.</summary>
sealed class ProfileChanges
{
    public List<(MetaCard Card, string Json)> Cards { get; } = [];

    public List<MetaID> RemovedCards { get; } = [];

    public List<(string Name, object State, string Json)> States { get; } = [];

    public bool IsEmpty => Cards.Count + RemovedCards.Count + States.Count == 0;
}
