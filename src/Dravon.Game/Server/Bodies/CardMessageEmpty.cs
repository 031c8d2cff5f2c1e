namespace Dravon;

/// <summary>The body of a command without arguments.</summary>
public sealed class CardMessageEmpty : CardMessageRequest;
