namespace Dravon.Cards;

/// <summary>All that a rule may know of one player.</summary>
public sealed class RuleContext;
