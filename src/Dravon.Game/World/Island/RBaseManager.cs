namespace Dravon;

/// <summary>The resource bases that the player holds.</summary>
public sealed class RBaseManager : ResourceControllerAuto<RBaseManager>;
