namespace Dravon;

/// <summary>The kinds of projectiles, the templates of those in play, and the shots that are in the air.</summary>
/// <remarks>The look-ups by id know only the projectiles of the last load.</remarks>
public sealed partial class ProjectileManager : MonoSingletonAuto<ProjectileManager>
{
    readonly HashSet<Projectile> projectileList_Enemy = new(ReferenceEqualityComparer.Instance);
    readonly HashSet<Projectile> projectileList_Friendly = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<string, ProjectileDef> projectileIDtoDef = [];

    public AssetBlob? ProjectileAssets { get; private set; }

    public HashSet<Projectile> EnemyProjectiles => projectileList_Enemy;

    public IReadOnlySet<Projectile> FriendlyProjectiles => projectileList_Friendly;

    protected override void OnCreate() => EventManager.AddListener("OnStartLevelExit", (_, _) => OnStartLevelExit());

    public void OnStartLevelExit()
    {
        projectileList_Enemy.Clear();
        projectileList_Friendly.Clear();
        Projectile.DestroyAllProjectiles(false);
    }

    public void LoadProjectiles(Action<bool> del) =>
        LoadProjectiles([.. ProjectileDefs.Select(def => def.FriendlyID)], del);

    public void LoadProjectiles(List<string> projectileIDs, Action<bool> del) =>
        Run(LoadProjectilesAsync(projectileIDs, del));

    /// <summary>Replaces the projectiles that are loaded. Unknown ids are passed over.</summary>
    /// <param name="del">Hears whether it failed, which it never does.</param>
    public Steps LoadProjectilesAsync(List<string> projectileIDs, Action<bool> del)
    {
        List<ProjectileDef> defs =
            [.. projectileIDs.Select(projectileDefsMap.GetValueOrDefault).OfType<ProjectileDef>()];
        var assets = new AssetBlob(defs.SelectMany(def => new[]
        {
            def.MuzzleFlashPrefabPath, def.MuzzleChargePrefabPath, def.ProjectilePrefabPath, def.ImpactPrefabPath,
        }));
        yield return Run(assets.LoadAndYield(asyncLoad: false));

        ProjectileAssets?.Unload();
        ProjectileAssets = assets;
        projectileIDtoDef.Clear();
        foreach (var def in defs)
            projectileIDtoDef.TryAdd(def.FriendlyID, def);
        WarmUpProjectileAssets(defs);
        del(false);
    }

    /// <summary>Only the templates go: the texts of the last load are still answered.</summary>
    public Steps UnloadProjectilesAsync()
    {
        ProjectileAssets?.Unload();
        ProjectileAssets = null;
        yield break;
    }

    public ProjectileDef? GetProjectileDefByID(string? id) => projectileIDtoDef.GetValueOrDefault(id ?? "");

    public SceneObject? GetProjectilePrefabByID(string? id) => Template(GetProjectileDefByID(id)?.ProjectilePrefabPath);

    public SceneObject? GetProjectileImpactPrefabByID(string? id) =>
        Template(GetProjectileDefByID(id)?.ImpactPrefabPath);

    public SceneObject? GetMuzzleFlashPrefabByID(string? id) =>
        Template(GetProjectileDefByID(id)?.MuzzleFlashPrefabPath);

    public SceneObject? GetMuzzleChargePrefabByID(string? id) =>
        Template(GetProjectileDefByID(id)?.MuzzleChargePrefabPath);

    public string GetProjectileDamageTypeByID(string? id) => GetProjectileDefByID(id)?.ProjectileDamageType ?? "";

    public string GetProjectileHomingBehaviourByID(string? id) => GetProjectileDefByID(id)?.HomingBehaviour ?? "";

    public string GetAudioFlightByID(string? id) => GetProjectileDefByID(id)?.AudioFlight ?? "";

    public string GetSpriteByID(string? id) => GetProjectileDefByID(id)?.Sprite ?? "";

    /// <returns>0 for one that keeps its own size.</returns>
    public float GetSpriteScaleByID(string? id) => MathF.Max(GetProjectileDefByID(id)?.SpriteScale ?? 0, 0);

    public void AddProjectile(Projectile proj)
    {
        if (proj.OwnerType.IsSquad)
            projectileList_Friendly.Add(proj);
        else if (proj.OwnerType.IsEnemy)
            projectileList_Enemy.Add(proj);
    }

    public void RemoveProjectile(Projectile proj)
    {
        projectileList_Enemy.Remove(proj);
        projectileList_Friendly.Remove(proj);
    }

    /// <summary>At once and without effects, because the picture cuts to another scene.</summary>
    public void ReleaseShots()
    {
        foreach (var shot in (Projectile[])[.. projectileList_Friendly, .. projectileList_Enemy])
            Pooled.Release(shot.Host);
    }

    /// <summary>How dangerous a spot is: each enemy shot counts from 1 right above it to 0 at the distance.</summary>
    public float CalculateHazardWeight(Vector3 pointOfInterest, float minDistanceSq)
    {
        var weight = 0f;
        foreach (var shot in projectileList_Enemy)
        {
            var distanceSq = QOR.Math.SqrMagnitudeXZ(shot.Transform.Position - pointOfInterest);
            if (distanceSq < minDistanceSq)
                weight += (minDistanceSq - distanceSq) / minDistanceSq;
        }

        return weight;
    }

    void WarmUpProjectileAssets(List<ProjectileDef> defs)
    {
        List<SceneObject?> effects = [];
        foreach (var id in defs.Select(def => def.FriendlyID))
        {
            if (GetProjectilePrefabByID(id).Alive?.Below<Projectile>().Alive is not { } shot)
                continue;

            shot.EnumerateWarmUpVFX(effects);
            effects.AddRange(
                GetMuzzleFlashPrefabByID(id), GetMuzzleChargePrefabByID(id), GetProjectileImpactPrefabByID(id));
        }

        GameAssetManager.Instance.TouchMaterials(effects.OfType<SceneObject>().Distinct());
    }

    SceneObject? Template(string? path) => ProjectileAssets?.GetAssetRef(path)?.GetAsset<SceneObject>();
}
