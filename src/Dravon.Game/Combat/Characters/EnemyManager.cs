namespace Dravon;

/// <summary>The enemies of the level and their definitions.</summary>
public sealed class EnemyManager : MonoSingletonAuto<EnemyManager>;
