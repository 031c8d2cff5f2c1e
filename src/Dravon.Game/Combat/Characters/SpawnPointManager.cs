namespace Dravon;

/// <summary>The places at which enemies enter the level.</summary>
public sealed class SpawnPointManager : MonoSingletonAuto<SpawnPointManager>;
