namespace Dravon;

// Later: what the squad's controller and the mission's clock ask of characters and their spawn points.
public partial class CharController
{
    public virtual bool IsActive() => true;
}

public partial class EnemyBaseController
{
    public void Hit(HitInfo hit)
    {
    }

    public void RefreshLayers()
    {
    }
}

public partial class EnemyBaseSpawn
{
    [Runtime] public SceneObject? Enemy { get; set; }

    [Runtime] public EnemyBaseController? EnemyController { get; set; }
}

public sealed partial class PlayerBaseSpawn
{
    public void SetPlayerSpawn()
    {
    }

    public void EnableSidekickSpawner(bool enable)
    {
    }
}

public sealed partial class EnemyManager
{
    public List<EnemyBaseController> EnemyList { get; } = [];
}
