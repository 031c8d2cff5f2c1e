namespace Dravon.Server;

public sealed partial class PlayerProfile
{
    Population? world;

    /// <summary>
    /// The other captains. Each profile has its own, and two real players never meet. They are those of the command's
    /// day also while time is caught up: to make them for each day on the way would take most of that time.
    /// </summary>
    public Population World => world?.Today == Present.Date
        ? world
        : world = new Population(Data, State<Counters>().WorldSeed, Record.FirstLogin?.Time ?? Now, Present);

    /// <summary>When <see cref="PassingTime"/> last ran the world's rules; null since the profile was read.</summary>
    internal DateTime? LastBeat { get; set; }

    /// <summary>The experience in hand and that which the hero's levels have taken.</summary>
    public int TotalXP =>
        Sum(HeroCardDefinition.XPToReach(Context.GetHeroXPLevel(), Data.Definitions),
            Context.Commodity(Commodities.XP));

    internal CartelLedger Ledger => State<CartelLedger>();

    /// <summary>The cartel that a captain is in now; null for none.</summary>
    public Membership? MembershipOf(Captain captain) => Ledger.Seats.GetValueOrDefault(captain.ID) is { } seat
        ? MembershipIn(seat.CartelID, seat.Rank)
        : MembershipIn(captain.Cartel?.ID, captain.Rank);

    /// <summary>The player's own cartel; null for none.</summary>
    public Membership? OwnMembership() => MembershipIn(Record.CartelUID, Ledger.OwnRank);

    Membership? MembershipIn(MetaID? cartelID, MetaCartelRank rank) =>
        this.CharterOf(cartelID) is { } charter ? new Membership(cartelID!, charter.Name, charter.Icon, rank) : null;
}
