namespace Dravon;

/// <summary>Lends the enemies of a scene their shared templates, and its own object as the one they copy.</summary>
public sealed class AnimatorReferences : Script
{
    public Transform? ShieldPrefab, ShieldPrefabCrew, CrownPrefab;

    protected override void OnStep()
    {
        Register(Host, ShieldPrefab, ShieldPrefabCrew, CrownPrefab);
        Host.Active = false; // its other components are only there to be copied
    }

    protected override void OnDestroyed()
    {
        if (EnemyManager.ValidInstance)
            Register(null, null, null, null);
    }

    static void Register(SceneObject? common, Transform? shield, Transform? shieldCrew, Transform? crown)
    {
        var enemies = EnemyManager.Instance;
        enemies.RegisterCommonComponents(common);
        enemies.RegisterShieldPrefabs(shield, shieldCrew);
        enemies.RegisterCrown(crown);
    }
}
