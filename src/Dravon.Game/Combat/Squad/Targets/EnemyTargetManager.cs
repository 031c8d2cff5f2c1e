namespace Dravon;

/// <summary>The two sides of a fight, each as one group of targets.</summary>
public sealed class EnemyTargetManager : MonoSingletonAuto<EnemyTargetManager>
{
    public enum Loyalty
    {
        None,

        /// <summary>The squad.</summary>
        Attacker,

        Defender,
    }

    readonly EnemyTargetGroup enemyGroupAttacker = new(Loyalty.Attacker), enemyGroupDefender = new(Loyalty.Defender);
    int enemyTargetGroupFrameCount = -1;

    public static Loyalty GetOppositeLoyalty(Loyalty loyalty) => loyalty switch
    {
        Loyalty.Attacker => Loyalty.Defender,
        Loyalty.Defender => Loyalty.Attacker,
        Loyalty.None => Loyalty.None,
    };

    public EnemyTargetGroup? GetEnemyTargetGroup(Loyalty loyalty)
    {
        EvaluateEnemyTargetGroups();
        return loyalty switch
        {
            Loyalty.Attacker => enemyGroupAttacker,
            Loyalty.Defender => enemyGroupDefender,
            Loyalty.None => null,
        };
    }

    /// <summary>Renews the active markers and both groups. Only the first call of a step counts.</summary>
    public void EvaluateEnemyTargetGroups()
    {
        if (LevelBuilder.Instance.IsEditorLevel() || enemyTargetGroupFrameCount == Clock.Frame)
            return;

        enemyTargetGroupFrameCount = Clock.Frame;
        if (CameraManager.GetMainCamera().Alive is { } camera)
            TargetMarkerManager.Instance.ProcessCoverPointActiveMarkers(camera);
        enemyGroupAttacker.EvaluateEnemyTargets();
        enemyGroupDefender.EvaluateEnemyTargets();
    }
}
