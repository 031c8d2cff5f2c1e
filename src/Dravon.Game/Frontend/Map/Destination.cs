namespace Dravon;

/// <summary>For what a player comes to the sea map.</summary>
public abstract record Destination
{
    /// <summary>Its popup opens, or the player is told why there is none.</summary>
    /// <param name="ID">A mission's, or the friendly id of a resource base.</param>
    public sealed record Island(string ID) : Destination;

    /// <summary>The island that yields most of a commodity.</summary>
    public sealed record Goods(string Commodity) : Destination;

    /// <summary>The first island that is not won yet is in the picture.</summary>
    public sealed record NextIsland : Destination;

    /// <summary>The cloud nearest to home that the search plane can clear is in the middle.</summary>
    public sealed record NextCloud : Destination;

    /// <summary>The ship from which other captains are raided is in the middle. Nothing is ordered, as a search costs gold.</summary>
    public sealed record Rivals : Destination;
}
