using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>The definitions of all weapons.</summary>
public sealed partial class WeaponDatabase : MonoSingletonAuto<WeaponDatabase>
{
    public enum WeaponType
    {
        AssaultRifle,
        Grenades,
        Pistol,
        Heavy,
        LMG,
        Rifle,
        Shotgun,
        SMG,
        Sniper,
        ThrownGrenade,
        Boost,
        Undefined,
    }

    public enum AmmoType
    {
        Undefined = -1,
        Normal,
        Mine,
    }

    public enum WeaponID
    {
        None,
    }

    public const int INFINITE_AMMO_CLIP_SIZE = 9999;

    const string FileName = "Weapons.JSON";

    static WeaponDBItem[] weaponList = [];
    static Dictionary<string, int> weaponIDtoIndex = [];

    static WeaponDatabase() => GameLoop.OnReset(() => Load([]));

    /// <summary>In the order of the file.</summary>
    public static IReadOnlyList<WeaponDBItem> WeaponList => weaponList;

    /// <returns>The shared entry, which nobody may change.</returns>
    public static WeaponDBItem? GetWeaponByID(string? id) =>
        id != null && weaponIDtoIndex.TryGetValue(id, out var index) ? weaponList[index] : null;

    /// <returns>A blank weapon for an unknown id.</returns>
    public static WeaponInstance CreateWeaponInstance(string? id) => new(GetWeaponByID(id) ?? new WeaponDBItem());

    /// <returns>Empty for an unknown weapon and for one without a model.</returns>
    public static string WeaponAssetPathFromID(string id) =>
        GetWeaponByID(id)?.PrefabPath is { Length: > 0 } path ? WeaponAssetFullPath(path) : "";

    public static string WeaponAssetFullPath(string partialPath) => $"{partialPath}.prefab";

    public static string WeaponAssetPrefabName(string partialPath) => partialPath[(partialPath.LastIndexOf('/') + 1)..];

    /// <summary>Replaces all weapons. Entries that were handed out stay as they are.</summary>
    public static void Load(WeaponDBItem[] weapons)
    {
        (weaponList, weaponIDtoIndex) = (weapons, []);
        for (var i = 0; i < weapons.Length; i++)
        {
            weapons[i].OnAfterDeserialize();
            if (weapons[i].FriendlyID is not { Length: > 0 } id || !weaponIDtoIndex.TryAdd(id, i))
                Log.Error($"{FileName}: the id of weapon {i}, \"{weapons[i].FriendlyID}\", is missing or taken");
        }
    }

    /// <param name="w">Left as it is for an unknown id.</param>
    public bool GetWeaponByID(string? id, [NotNullWhen(true)] ref WeaponDBItem? w)
    {
        if (GetWeaponByID(id) is not { } weapon)
            return false;

        w = weapon;
        return true;
    }

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<ListWeaponDBItem>(FileName, file => Load(file.Data));

    sealed class ListWeaponDBItem : DataList<WeaponDBItem>;
}
