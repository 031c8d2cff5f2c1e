namespace Dravon.Server;

/// <summary>Somebody who writes into a chat, as they stand at that moment.</summary>
public sealed record ChatAuthor(MetaID ID, string Name)
{
    /// <summary>Everybody is a guest of some level, so the golden row is for the upper levels only.</summary>
    internal const int GoldenRowPoints = 600;

    public int XP { get; init; }

    public int League { get; init; }

    public int VIPPoints { get; init; }

    public MetaCartelRank Rank { get; init; } = MetaCartelRank.Unknown;

    public MetaCartel? Cartel { get; init; }

    /// <param name="cartel">Null for one who only asks to join.</param>
    public static ChatAuthor Of(MetaCartelMember member, MetaCartel? cartel) =>
        new(member.ProfileID ?? MetaID.None, member.Name?.Text ?? "")
        {
            XP = member.XP,
            League = member.League,
            VIPPoints = member.VIPPoints,
            Rank = cartel == null ? MetaCartelRank.Unknown : member.Rank,
            Cartel = cartel,
        };

    public static ChatAuthor Of(PlayerProfile player) => Of(player.AsMember(), player.Cartel());

    /// <summary>A line by this author, which the room that takes it gives its id.</summary>
    internal MetaChatMessage Writes(MetaChatType type, DateTime at, string[] texts) => new()
    {
        TimeStamp = new ServerTime(at),
        MsgType = type,
        Strs = Array.ConvertAll(texts, text => new MetaUTF8String(text)),
        Name = new MetaUTF8String(Name),
        ProfileID = ID,
        XP = XP,
        MemberFlags = MetaChatMessage.PackFlags(VIPPoints >= GoldenRowPoints, Rank, League, Cartel?.Icon ?? 0),
        CartelID = Cartel?.InternalID,
        CartelName = Cartel?.Name,
        VIPPoints = VIPPoints,
    };
}
