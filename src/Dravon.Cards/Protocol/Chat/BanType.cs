namespace Dravon.Cards;

/// <summary>What a ban shuts somebody out of: the whole game, or its chats.</summary>
public enum BanType { Profile, Chat }
