namespace Dravon;

/// <summary>What services and scene-wide controllers have in common: a place in the registry of singletons.</summary>
public abstract class MonoSingletonBase : Script;
