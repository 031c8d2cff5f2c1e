namespace Dravon;

/// <summary>The figures of weapons after upgrades and buffs.</summary>
public sealed class WeaponStatManager : MonoSingletonAuto<WeaponStatManager>;
