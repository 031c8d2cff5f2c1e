namespace Dravon;

/// <summary>The ragdolls of fallen figures.</summary>
public sealed class RagdollManager : MonoSingletonAuto<RagdollManager>;
