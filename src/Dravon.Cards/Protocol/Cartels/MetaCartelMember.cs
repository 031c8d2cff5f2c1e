namespace Dravon.Cards;

/// <summary>One player's membership of a cartel.</summary>
public sealed class MetaCartelMember
{
    public MetaUTF8String? Name;
    public MetaCartelRank Rank;
    public int XP;

    /// <summary>The id of the membership, not of the player.</summary>
    public MetaID? InternalID;

    public MetaID? ProfileID;
    public string? FaceBookID;
    public bool VIPMember;
    public int VIPPoints, Trophies;
    public long TroopDonations;
    public int League;
    public long RaidBossAttacks;
    public ServerTime? LastActive, Joined;

    /// <summary>The start of the event that the two following members count for, in seconds since 1970.</summary>
    public long EventTS;

    public long[]? EventValues;
    public long EventKills;

    public override string ToString() =>
        $"{Name}\nLastActive {LastActive?.Time:d}\n{Rank}\nXP {XP}\nVIPMember {VIPMember}\nVIPPoints {VIPPoints}\n" +
        $"Trophies {Trophies}\nTroopDonations {TroopDonations}\nLeague {League}\n";
}
