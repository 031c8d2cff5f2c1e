namespace Dravon;

/// <summary>The behaviours that brains are built from.</summary>
public sealed class AIBrainManager : MonoSingletonAuto<AIBrainManager>;
