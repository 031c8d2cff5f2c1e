namespace Dravon.Server;

/// <summary>A captain or a cartel with what they are ranked by.</summary>
/// <param name="Cartel">That of a captain; for a cartel's own standing, the cartel.</param>
sealed record Standing(MetaID ID, string Name, Membership? Cartel, long Value, long Value2 = 0, int Members = 0)
{
    public MetaPersonalLBSlot AsPlayer() => new()
    {
        ProfileID = ID,
        Name = new(Name),
        CartelID = Cartel?.CartelID,
        CartelName = Cartel == null ? null : new(Cartel.CartelName),
        CartelIcon = Cartel?.Icon ?? 0,
        Value = Value,
        Value2 = Value2,
    };

    public MetaCartelLBSlot AsCartel() => new()
    {
        CartelID = ID,
        CartelName = new(Name),
        CartelIcon = Cartel?.Icon ?? 0,
        NumMembers = Members,
        Value = Value,
        Value2 = Value2,
    };
}
