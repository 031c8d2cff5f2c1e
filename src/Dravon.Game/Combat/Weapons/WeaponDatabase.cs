namespace Dravon;

/// <summary>The definitions of all weapons.</summary>
public sealed class WeaponDatabase : MonoSingletonAuto<WeaponDatabase>;
