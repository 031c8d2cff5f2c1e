namespace Dravon;

/// <summary>The figures of weapons after upgrades and buffs.</summary>
public sealed partial class WeaponStatManager : MonoSingletonAuto<WeaponStatManager>;
