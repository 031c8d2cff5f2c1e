namespace Dravon.Server;

public sealed partial class PlayerProfile
{
    Population? world;

    /// <summary>The other captains. Each profile has its own, and two real players never meet.</summary>
    public Population World => world?.Today == Now.Date
        ? world
        : world = new Population(Data, State<Counters>().WorldSeed, Record.FirstLogin?.Time ?? Now, Now);

    /// <summary>When <see cref="PassingTime"/> last ran the world's rules; null since the profile was read.</summary>
    internal DateTime? LastBeat { get; set; }

    /// <summary>The cartel that a captain is in now; null for none.</summary>
    public Membership? MembershipOf(Captain captain) =>
        // Later: takes in whom the player has invited or thrown out, and what they have changed of their cartel.
        captain.Cartel is { } cartel ? new Membership(cartel.ID, cartel.Name, cartel.Icon, captain.Rank) : null;

    /// <summary>The player's own cartel; null for none.</summary>
    public Membership? OwnMembership() => null; // Later: the cartel that the player has joined or founded.
}
