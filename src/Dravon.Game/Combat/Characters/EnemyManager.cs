using System.Text;

namespace Dravon;

/// <summary>The characters of the level, of both sides: their definitions, their making and their roster.</summary>
public sealed partial class EnemyManager : MonoSingletonAuto<EnemyManager>
{
    const float DriverPause = 0.1f;

    float newEnemyTimeout;
    float totalAccuracy;
    int lastNumActiveEnemies, numActiveFrameCount, lastNumAliveEnemies, numAliveFrameCount;
    int dbgMaximumActiveEnemies = -1;

    /// <summary>Those with a brain, in the order in which they were spawned. Entries may have been destroyed.</summary>
    public List<EnemyBaseController> EnemyList { get; } = [];

    static Transform Partition => SceneManager.GetPartition(PartitionID.Enemy).Transform;

    protected override void OnCreate()
    {
        foreach (var name in (string[])["OnSceneReady", "OnLevelAwake", "OnLevelExit"])
            EventManager.AddListener(name, (_, _) => EnemyList.Clear());
    }

    protected override void OnStep() => newEnemyTimeout -= Clock.Delta;

    protected override void OnLateStep() => ClearFrameSpawnCount();

    public static void AddToEnemyList(EnemyBaseController enemy) => Instance.EnemyList.AddUnique(enemy);

    public static void RemoveFromEnemyList(EnemyBaseController enemy) => Instance.EnemyList.Remove(enemy);

    public static void ClearEnemyList() => Instance.EnemyList.Clear();

    public static void EnemyHasDied() => Instance.newEnemyTimeout = MathF.Max(Instance.newEnemyTimeout, DriverPause);

    /// <summary>Says yes to one driver at a time.</summary>
    public static bool CanActivateDriver()
    {
        if (Instance.newEnemyTimeout > 0 || MissionManager.Instance.IsBossTimeLimitUp())
            return false;

        Instance.newEnemyTimeout = DriverPause;
        return true;
    }

    /// <summary>
    /// Those that count against the mission's limit, as of the first call in this step: the guards who stand and fight.
    /// Guns do not, for an island may have more of them than the limit allows.
    /// </summary>
    public static int GetNumActiveEnemies()
    {
        var manager = Instance;
        if (manager.numActiveFrameCount == Clock.Frame)
            return manager.lastNumActiveEnemies;

        (manager.numActiveFrameCount, manager.lastNumActiveEnemies) = (Clock.Frame, 0);
        foreach (var enemy in manager.EnemyList)
        {
            if (IsGuardAtWork(enemy))
                manager.lastNumActiveEnemies++;
        }

        return manager.lastNumActiveEnemies;
    }

    /// <summary>That of most guards who stand and fight; null if nobody does.</summary>
    public static DamageElement? ColourOfGuards()
    {
        Span<int> guards = stackalloc int[(int)DamageElement.YELLOW + 1];
        var most = DamageElement.Undefined;
        foreach (var enemy in Instance.EnemyList)
        {
            if (IsGuardAtWork(enemy) && enemy.AiBrain!.Element is >= 0 and var colour
                && ++guards[(int)colour] > (most < 0 ? 0 : guards[(int)most]))
                most = colour;
        }

        return most < 0 ? null : most;
    }

    /// <summary>Everybody who fights the squad just now, guns too.</summary>
    public static void ListFoes(List<AIBrain> into)
    {
        into.Clear();
        foreach (var enemy in Instance.EnemyList)
        {
            if (IsFoeAtWork(enemy))
                into.Add(enemy.AiBrain!);
        }
    }

    /// <summary>As of the first call in this step.</summary>
    public static int GetNumAliveEnemies() => CountOnce(
        ref Instance.lastNumAliveEnemies, ref Instance.numAliveFrameCount, static character => !character.IsDead());

    public static int GetTotalNumEnemies() => Count(static _ => true);

    /// <summary>Adds a shot to the sum that all characters share; each full hundred is a hit.</summary>
    public bool TimeToHitPlayer(float accuracy)
    {
        totalAccuracy += accuracy;
        if (totalAccuracy <= 100)
            return false;

        totalAccuracy -= 100;
        return true;
    }

    /// <summary>One of the living defenders that fight.</summary>
    public EnemyBaseController? GetRandomEnemy()
    {
        var candidates = EnemyList.FindAll(static enemy => InPlay(enemy) && Fights(enemy) && !enemy.IsDead());
        return candidates.Count == 0 ? null : candidates[Rng.Range(0, candidates.Count)];
    }

    /// <summary>Removes the fighting defenders, without reward.</summary>
    public void KillAllActiveEnemies() => Kill(everywhere: true, null);

    /// <param name="building">Null for those that belong to none.</param>
    public void KillAllActiveEnemiesByBuilding(BuildingController? building) =>
        Kill(everywhere: false, building);

    /// <summary>Takes its fighters out from under the building, so that they outlast it.</summary>
    public void UnparentActiveEnemiesByBuilding(BuildingController? building)
    {
        foreach (var enemy in EnemyList)
        {
            if (InPlay(enemy) && Fights(enemy) && enemy.AiBrain!.OwnerBuilding == building)
                enemy.Transform.SetParent(Partition);
        }
    }

    /// <summary>Kills as the player would, rewards included.</summary>
    public void DebugKillAllActiveEnemies(bool killTurretsToo)
    {
        for (var i = 0; i < EnemyList.Count; i++)
        {
            var enemy = EnemyList[i];
            if (InPlay(enemy) && Fights(enemy) && (killTurretsToo || enemy.AiBrain!.Type != AIBrain.EnemyType.Turret))
                enemy.Hit(new HitInfo { Damage = HitInfo.REMOVE_DAMAGE, Type = HitInfo.DamageType.Explosion });
        }
    }

    /// <summary>One line about everything in the enemies' partition.</summary>
    public string GetEnemyInfoString()
    {
        dbgMaximumActiveEnemies = Math.Max(dbgMaximumActiveEnemies, GetNumActiveEnemies());
        var info = new StringBuilder($"{newEnemyTimeout:0.0}|{GetNumActiveEnemies()}|{dbgMaximumActiveEnemies}|");
        foreach (var child in Partition.Children())
        {
            var origin = child.Get<EnemyBaseController>().Alive is { } enemy
                ? enemy.SpawnNode.Alive?.Name ?? "NO SPAWN NODE"
                : child.Get<Weapon>() == null ? "NO CONTROLLER " : null;
            if (origin != null)
                info.Append($"|{child.Name} {origin}[{child.Position.X:0.0},{child.Position.Y:0.0},{child.Position.Z:0.0}]");
        }

        return info.ToString();
    }

    static bool InPlay(EnemyBaseController enemy) => enemy != null && enemy.AiBrain != null && enemy.IsActive();

    static bool Fights(EnemyBaseController enemy) =>
        enemy.AiBrain.Alive is { IsInFight: true, EnemyLoyalty: not EnemyTargetManager.Loyalty.Attacker };

    static bool IsGuardAtWork(EnemyBaseController enemy) =>
        IsFoeAtWork(enemy) && enemy.AiBrain.Alive is { CountTowardsEnemyCount: true, Type: not AIBrain.EnemyType.Turret };

    static bool IsFoeAtWork(EnemyBaseController enemy) =>
        InPlay(enemy) && Fights(enemy) && !enemy.IsDead() && !enemy.IsFlaggedForRemoval()
        && enemy.AiBrain.Alive is { Type: not AIBrain.EnemyType.Mine };

    static int CountOnce(ref int count, ref int frame, Func<CharController, bool> counts)
    {
        if (frame != Clock.Frame)
            (count, frame) = (Count(counts), Clock.Frame);
        return count;
    }

    static int Count(Func<CharController, bool> counts)
    {
        var (count, root) = (0, Partition);
        for (var i = 0; i < root.ChildCount; i++)
        {
            if (root.Child(i).Get<CharController>().Alive is { } character && counts(character))
                count++;
        }

        return count;
    }

    void Kill(bool everywhere, BuildingController? building)
    {
        for (var i = 0; i < EnemyList.Count; i++)
        {
            var enemy = EnemyList[i];
            if (!InPlay(enemy) || !(everywhere || enemy.AiBrain!.OwnerBuilding == building)
                || !(enemy.IsDead() || Fights(enemy)))
                continue;

            if (!enemy.IsDead())
                enemy.Hit(new HitInfo { Damage = HitInfo.REMOVE_DAMAGE, Type = HitInfo.DamageType.RemoveHit });
            enemy.Transform.SetParent(Partition);
        }
    }
}
