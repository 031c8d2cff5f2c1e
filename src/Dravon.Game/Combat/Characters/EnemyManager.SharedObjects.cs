namespace Dravon;

public sealed partial class EnemyManager
{
    /// <summary>How a fighter holds a blade; one hand is the usual way.</summary>
    public enum AnimOverride
    {
        None,
        MeleeOneHanded = None,
        MeleeTwoHanded,
    }

    SceneObject? commonEnemyComponents;

    public Transform? ShieldPrefab { get; private set; }

    public Transform? ShieldPrefabCrew { get; private set; }

    public Transform? CrownPrefab { get; private set; }

    public void RegisterCommonComponents(SceneObject? refs) => commonEnemyComponents = refs;

    public void RegisterShieldPrefabs(Transform? shield, Transform? shieldCrew) =>
        (ShieldPrefab, ShieldPrefabCrew) = (shield, shieldCrew);

    public void RegisterCrown(Transform? crown) => CrownPrefab = crown;

    /// <summary>The object whose components every new enemy copies; null while no scene has it.</summary>
    public SceneObject? GetEnemyCommonComponents() => commonEnemyComponents =
        commonEnemyComponents.Alive ?? SceneObject.Named("CommonEnemyComponents", inactive: true);
}
