/*
 * Gives characters, enemies and their spawn nodes members that mostly answer with a fixed result:
 * several lookups return null, and the render, equipment, push and pop calls do nothing. Callers
 * must therefore cope with null and expect no effect from those calls. Health, head, action
 * element and the removal flag are really read.
 */
namespace Dravon;

// Later: all of these come with the characters and their spawning.
public partial class CharController
{
    [Runtime] public AIBrain? AiBrain;

    bool flaggedForRemoval;

    public Health? HealthComponent => Get<Health>();

    /// <summary>
    /// Comparing with true makes a figure whose health is missing or no longer alive count as not
    /// dead.
    /// </summary>
    public virtual bool IsDead() => HealthComponent.Alive?.IsDead() == true;

    public Transform? GetHead() => HeadBone;

    public bool IsFlaggedForRemoval() => flaggedForRemoval;

    public void SetFlaggedForRemoval() => flaggedForRemoval = true;

    public WeaponProjectile? GetWeaponProjectile(int index = 0) => null;

    /// <summary>
    /// The assignment is also the returned value, so distance and angle both come out as 0, and the
    /// figure does not turn.
    /// </summary>
    public float RotateTowardsDest(float turnRate, Vector3 destination, out float deltaAng) => deltaAng = 0;
}

public partial class EnemyBaseController
{
    public RouteHandler? RouteHandler => null;

    public void SetRender(bool render)
    {
    }
}

public sealed partial class EnemyManager
{
    public void CreateEnemyEquipment(string equipmentID, EnemyBaseController controller)
    {
    }
}

public abstract partial class CharBaseSpawn
{
    public string AiActions = "";
    public bool AiActionOverride;

    public ActionElement? GetActionElement() => Get<ActionElement>();
}

public partial class ActionElement
{
    public ActionScene? ParentScene => null;
}

public sealed partial class ActionSceneRecycler
{
    public void PushMinimumElementsActive(int val)
    {
    }

    public void PopMinimumElementsActive()
    {
    }
}

public sealed partial class EnemyProxySpawn
{
    public SpawnGroupController? GetSpawnGroupController() => null;

    public SpawnGroupController.ParsedSpawnGroupEntry? GetSpawnGroupEntry() => null;
}

public sealed partial class SpawnGroupController
{
    public void PushLockToSpawnGroup(ParsedSpawnGroupEntry? entry)
    {
    }

    public void PopLockToSpawnGroup()
    {
    }

    public sealed class ParsedSpawnGroupEntry;
}
