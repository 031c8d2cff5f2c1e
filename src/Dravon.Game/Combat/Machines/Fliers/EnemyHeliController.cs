namespace Dravon;

/// <summary>The body of a helicopter.</summary>
public sealed class EnemyHeliController : EnemyBaseController;
