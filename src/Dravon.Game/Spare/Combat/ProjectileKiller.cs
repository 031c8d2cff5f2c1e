namespace Dravon;

/// <summary>Shoots down the enemy's shots once they are behind a line.</summary>
public sealed class ProjectileKiller : Script
{
    public bool IsActive = true, KillEnemyProjectiles = true;

    /// <summary>Stands on the line and looks at the side on which shots are left alone.</summary>
    public Transform? KillTransform;

    protected override void OnStep()
    {
        if (!IsActive || !KillEnemyProjectiles || KillTransform == null)
            return;

        var (position, forward) = (KillTransform.Position, KillTransform.Forward);
        foreach (var shot in ProjectileManager.Instance.EnemyProjectiles)
        {
            if (shot != null && Vector3.Dot(forward, position - shot.Transform.Position) > 0)
                shot.ForceHitDestroy();
        }
    }
}
