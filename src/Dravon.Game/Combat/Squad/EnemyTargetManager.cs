namespace Dravon;

/// <summary>The enemies that the squad can aim at.</summary>
public sealed class EnemyTargetManager : MonoSingletonAuto<EnemyTargetManager>;
