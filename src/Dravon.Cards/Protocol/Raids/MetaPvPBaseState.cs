namespace Dravon.Cards;

/// <summary>Whether a <see cref="MetaPvPBase"/> still stands.</summary>
public enum MetaPvPBaseState { Undefined, Destroyed, Active }
