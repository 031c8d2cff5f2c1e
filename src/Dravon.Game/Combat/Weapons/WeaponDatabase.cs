namespace Dravon;

/// <summary>The definitions of all weapons.</summary>
public sealed class WeaponDatabase : MonoSingletonAuto<WeaponDatabase>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("Weapons.JSON", _ => { });
}
