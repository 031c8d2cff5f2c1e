namespace Dravon.Server;

/// <summary>A captain's place in a cartel, as rows, logs and visits show it.</summary>
public sealed record Membership(MetaID CartelID, string CartelName, int Icon, MetaCartelRank Rank);
