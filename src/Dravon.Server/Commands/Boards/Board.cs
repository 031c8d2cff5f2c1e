namespace Dravon.Server;

/// <summary>Standings from the best down, and where the player or their cartel is among them.</summary>
sealed class Board
{
    public const int TopRows = 200;

    /// <summary>The client numbers the rows around the player on the assumption that this many are above them.</summary>
    const int Neighbours = 2;

    /// <param name="standings">Equals keep this order.</param>
    public Board(IEnumerable<Standing> standings, MetaID? own)
    {
        Rows = [.. standings.OrderByDescending(row => (row.Value, row.Value2))];
        OwnPosition = Rows.FindIndex(row => row.ID == own);
    }

    public List<Standing> Rows { get; }

    /// <summary>From 0; -1 for who is not on it.</summary>
    public int OwnPosition { get; }

    /// <summary>The player, then all other captains, each with what is said of them here.</summary>
    public static IEnumerable<Standing> Everybody(PlayerProfile profile, long own, Func<Captain, long> ofCaptain) =>
    [
        Of(profile, own), .. profile.World.Captains.Select(captain => Of(captain, profile, ofCaptain(captain))),
    ];

    public static Standing Of(PlayerProfile profile, long value) =>
        new(profile.PublicID, $"{profile.Record.Name}", profile.OwnMembership(), value);

    public static Standing Of(Captain captain, PlayerProfile profile, long value) =>
        new(captain.ID, captain.Name, profile.MembershipOf(captain), value);

    /// <summary>The cartels of these captains, each with the sum of its members.</summary>
    public static Board OfCartels(IEnumerable<Standing> captains, PlayerProfile profile) => new(
        from captain in captains
        where captain.Cartel != null
        group captain by captain.Cartel!.CartelID into members
        let cartel = members.First().Cartel!
        select new Standing(
            members.Key, cartel.CartelName, cartel, members.Sum(one => one.Value), Members: members.Count()),
        profile.OwnMembership()?.CartelID);

    public MetaPersonalLB AsPlayers(DateTime now, int topRows = TopRows)
    {
        var (top, around) = Cut(topRows, row => row.AsPlayer());
        return new() { OurPosition = OwnPosition, TopN = top, AroundUs = around, LastUpdated = new(now) };
    }

    public MetaCartelLB AsCartels(DateTime now)
    {
        var (top, around) = Cut(TopRows, row => row.AsCartel());
        return new() { OurPosition = OwnPosition, TopN = top, AroundUs = around, LastUpdated = new(now) };
    }

    /// <summary>Where the two would touch or overlap, the top goes on to the player's neighbours instead.</summary>
    (List<TSlot> Top, List<TSlot>? Around) Cut<TSlot>(int topRows, Func<Standing, TSlot> toSlot)
    {
        var (first, end) = (OwnPosition - Neighbours, OwnPosition + Neighbours + 1);
        return first <= topRows
            ? ([.. Rows.Take(Math.Max(topRows, end)).Select(toSlot)], null)
            : ([.. Rows.Take(topRows).Select(toSlot)], [.. Rows.Take(first..end).Select(toSlot)]);
    }
}
