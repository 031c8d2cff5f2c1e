namespace Dravon;

/// <summary>The buffs that modify the figures of cards and characters.</summary>
public sealed class BuffManager : MonoSingletonAuto<BuffManager>;
