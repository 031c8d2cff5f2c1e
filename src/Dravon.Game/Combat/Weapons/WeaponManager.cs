using static Dravon.WeaponDatabase;

namespace Dravon;

/// <summary>Keeps the templates of the weapons in play loaded, and makes weapons of them.</summary>
public sealed class WeaponManager : MonoSingletonAuto<WeaponManager>
{
    readonly Dictionary<string, ViewerWeapon> characterViewerWeapons = [];

    /// <summary>The squad's too: its members come as enemy cards.</summary>
    AssetBlob? enemyWeaponAssets;

    /// <summary>The weapons and the equipment on the cards of the mission, with repeats.</summary>
    public static IEnumerable<string> EnumerateEnemyWeaponIDs()
    {
        foreach (var card in MissionManager.ActiveMissionInstance?.MissionDecks.AllEnemyCards() ?? [])
        {
            foreach (var id in card.GetPrimaryWeaponID().Length > 0 ? card.GetAllWeaponIDs() : [])
                yield return id;
            if (card.GetEquipmentID().Length > 0)
                yield return card.GetEquipmentID();
        }
    }

    protected override void OnCreate() =>
        EventManager.AddListener("OnLevelReady", (_, _) => WarmUpProjectileObjectPools());

    public Steps LoadLevelWeaponsAsync()
    {
        yield return Wait.For(LoadEnemyWeaponsAsync());
        UnloadCharacterViewerWeapons();
    }

    public Steps LoadEnemyWeaponsAsync()
    {
        var assets = new AssetBlob();
        GetEnemyWeapons(assets);
        yield return Wait.For(assets.LoadAndYield(asyncLoad: false));

        // Only now, so that what both missions use stays loaded.
        enemyWeaponAssets?.Unload();
        enemyWeaponAssets = assets;
        GameAssetManager.Instance.WarmUpObjectPools(
            assets.AssetRefArray.Select(asset => asset.GetAsset<SceneObject>().Alive?.Get<PoolObject>())
                .OfType<PoolObject>());
    }

    public Steps UnloadLevelWeapons_Async()
    {
        enemyWeaponAssets?.Unload();
        enemyWeaponAssets = null;
        yield break;
    }

    public void GetEnemyWeapons(AssetBlob assetBlob) =>
        assetBlob.AddAssets(EnumerateEnemyWeaponIDs().Select(WeaponAssetPathFromID));

    public List<string> EnumerateLevelProjectiles()
    {
        List<string> projectiles = [];
        foreach (var id in EnumerateEnemyWeaponIDs().SelectMany(id => GetWeaponByID(id)?.AllWeapons() ?? []))
        {
            if (GetWeaponByID(id) is not { } weapon)
                Log.Error("EEK! null weapon");
            else if (weapon.ProjectileID is { Length: > 0 } projectile)
                projectiles.AddUnique(projectile);
        }

        return projectiles;
    }

    public void WarmUpProjectileObjectPools()
    {
        var projectiles = ProjectileManager.Instance;
        List<PoolObject> pools = [];
        foreach (var id in EnumerateEnemyWeaponIDs().Select(id => GetWeaponByID(id)?.ProjectileID).Distinct())
        {
            if (projectiles.GetProjectilePrefabByID(id).Alive is not { } template)
                continue;

            Projectile.GetPoolObject(template, pools);
            Projectile.GetPoolObject(projectiles.GetProjectileImpactPrefabByID(id), pools);
            if (template.Get<Projectile>().Alive is not { } shot)
                continue;

            shot.GetEmbeddedPoolObjects(pools);
            shot.ProjectileDamageType = projectiles.GetProjectileDamageTypeByID(id);
        }

        GameAssetManager.Instance.WarmUpObjectPools(pools.Distinct());
    }

    /// <summary>Loads a weapon and its sub-weapons, and holds them until each caller has removed it again.</summary>
    public Steps AddCharacterViewerWeaponAsync(string weaponID)
    {
        if (GetWeaponByID(weaponID) is not { } weapon)
            yield break;

        if (!characterViewerWeapons.TryGetValue(weaponID, out var shown))
        {
            var paths = weapon.AllWeapons().Select(WeaponAssetPathFromID).Where(path => path.Length > 0).Distinct();
            characterViewerWeapons[weaponID] = shown = new([.. paths.Select(path => AssetManager.LoadAsset(path))]);
        }

        shown.Holders++;
        while (shown.Holders > 0 && shown.Assets.Exists(static asset => asset.KeepWaiting))
            yield return Wait.Frame;
    }

    public void RemoveCharacterViewerWeapon(string weaponID)
    {
        if (!characterViewerWeapons.TryGetValue(weaponID, out var shown) || --shown.Holders > 0)
            return;

        foreach (var asset in shown.Assets)
        {
            if (asset.AssetRefCount == 1 && asset.GetAsset<SceneObject>().Alive is { } template)
            {
                SceneManager.ObjectPools?.TryGetPool(template)?.Release();
                SceneManager.ObjectPools?.EmptyPool(template, remove: true);
            }
        }

        shown.Unload();
        characterViewerWeapons.Remove(weaponID);
    }

    public void UnloadCharacterViewerWeapons()
    {
        foreach (var shown in characterViewerWeapons.Values)
            shown.Unload();
        characterViewerWeapons.Clear();
    }

    /// <returns>Null if its template is not loaded, or all its instances are in use.</returns>
    public SceneObject? CreateWeapon(WeaponInstance weapInst, Weapon.OwnerType ownerType, int ownerCharacterTypeMask)
    {
        var path = WeaponAssetFullPath(weapInst.PrefabPath ?? "");
        if (AssetManager.FindAsset(path) is not { } asset)
        {
            Log.Error($"OMG cannot find weapon asset - Weapon Type {path}");
            return null;
        }

        return asset.GetAsset<SceneObject>().Alive is { } template
            ? CreateWeaponPackage(template, weapInst, ownerType, ownerCharacterTypeMask)
            : null;
    }

    public SceneObject? CreateWeaponPackage(
        SceneObject weaponPrefab, WeaponInstance weapInst, Weapon.OwnerType ownerType, int ownerCharacterTypeMask)
    {
        var weapon = SceneManager.ObjectPools?.Instantiate(weaponPrefab);
        if (weapon != null)
            BindWeaponPackage(weapon, weapInst, ownerType, ownerCharacterTypeMask);
        return weapon;
    }

    public void BindWeaponPackage(
        SceneObject newObject, WeaponInstance weapInst, Weapon.OwnerType ownerType, int ownerCharacterTypeMask)
    {
        foreach (var child in ownerType.IsEnemy ? newObject.Transform.Children() : [])
        {
            if (child.Get<Renderer>() != null)
                child.Host.Layer = (int)Layers.Default;
        }

        // The number gives each weapon statistics of its own.
        newObject.Name = $"{weapInst.FriendlyID} [{WeaponAssetPrefabName(weapInst.PrefabPath ?? "")} ] {newObject.Id}";
        if (newObject.Get<Weapon>().Alive is not { } weapon)
            return;

        // An attacker stays on the side for which it was made, and squad and guards take from the same pools.
        (weapon.Owner, weapon.OwnerTypeMask, weapon.AttackDamageHandler) = (ownerType, ownerCharacterTypeMask, null);
        weapon.BindWeaponDB(weapInst);
        weapon.RegisterWeapon();
    }

    public SceneObject? CreateEquipment(string id)
    {
        if (AssetManager.FindAsset(WeaponAssetPathFromID(id))?.GetAsset<SceneObject>().Alive is not { } template)
            return null;

        return template.Get<PoolObject>() != null ? SceneManager.ObjectPools?.Instantiate(template) : template.Copy();
    }

    sealed class ViewerWeapon(List<AssetRef> assets)
    {
        public int Holders;

        public List<AssetRef> Assets => assets;

        public void Unload()
        {
            Holders = 0;
            foreach (var asset in assets)
                asset.UnloadAsset();
        }
    }
}
