namespace Dravon.Cards;

/// <summary>A player's standing in a cartel. Giving somebody the rank <see cref="Banished"/> throws them out.</summary>
public enum MetaCartelRank { Leader, Elder, Member, Banished, Unknown }
