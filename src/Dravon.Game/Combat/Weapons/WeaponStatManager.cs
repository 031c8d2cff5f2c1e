using static Dravon.Weapon;

namespace Dravon;

/// <summary>Counts the shots, hits and kills of a mission, for each weapon and for each kind of owner.</summary>
public sealed class WeaponStatManager : MonoSingletonAuto<WeaponStatManager>
{
    readonly List<WeaponStat> weaponStats = [];
    readonly Dictionary<string, WeaponStat> weaponStatMap = [];
    readonly Dictionary<OwnerType, WeaponStat> globalOwnerStats = [];
    readonly List<Kill> allKills = [];

    public static void ResetWeaponStats()
    {
        Instance.allKills.Clear();
        Instance.weaponStats.Clear();
        Instance.weaponStatMap.Clear();
        foreach (var owner in Enum.GetValues<OwnerType>())
            Instance.globalOwnerStats[owner] = new WeaponStat(owner);
    }

    /// <returns>The index of its record, which weapons of the same name and owner share.</returns>
    public static int RegisterWeapon(Weapon weapon)
    {
        var (stats, key) = (Instance.weaponStats, $"{weapon.Host.Name}_{weapon.Owner}");
        if (!Instance.weaponStatMap.TryGetValue(key, out var stat))
        {
            stat = new WeaponStat(weapon.Owner, weapon.WeaponDBInstance?.FriendlyID ?? "", stats.Count);
            stats.Add(Instance.weaponStatMap[key] = stat);
        }

        return stat.StatIndex;
    }

    /// <summary>The weapon counts one for each call, its owner all the shots.</summary>
    public static void RegisterShotFired(int statIndex, int shotCount)
    {
        if (OfWeapon(statIndex) is not { } stat)
            return;

        stat.ShotsFired++;
        OfOwner(stat.WeaponOwner)?.ShotsFired += shotCount;
    }

    public static void RegisterProjectilesFired(int statIndex, int projectileCount)
    {
        if (OfWeapon(statIndex) is not { } stat)
            return;

        stat.ProjectilesFired += projectileCount;
        OfOwner(stat.WeaponOwner)?.ProjectilesFired += projectileCount;
    }

    public static void RegisterShotHit(int statIndex, HitInfo hit)
    {
        if (OfWeapon(statIndex) is not { } stat)
            return;

        var owner = OfOwner(stat.WeaponOwner);
        if (hit.ReceivingCollider.Alive?.Host.Layer is (int)Layers.User_Player or (int)Layers.User_Enemy)
        {
            stat.ShotsHit++;
            owner?.ShotsHit += 1;
        }

        stat.CountOutcome(hit);
        owner?.CountOutcome(hit);
        if (hit.HitKill)
            RegisterKill(hit);
    }

    public static void RegisterExplosionHit(HitInfo hit)
    {
        OfOwner(hit.AttackSource switch
        {
            AttackSource.Crew_Slot0 => OwnerType.PlayerHuman,
            AttackSource.Crew_Slot1 or AttackSource.Crew_Slot2 => OwnerType.PlayerAI,
            AttackSource.Enemy or AttackSource.Unknown => OwnerType.Unknown,
        })?.CountOutcome(hit);
        if (hit.HitKill)
            RegisterKill(hit);
    }

    public static void RegisterKill(HitInfo hit) => Instance.allKills.Add(new Kill(
        QOR.Math.Truncate(MissionManager.MissionTimeElapsed(), 2),
        (hit.AttackingObject as Projectile).Alive?.WeaponDBInstance?.FriendlyID ?? ""));

    public static List<Kill> CopyKillList() => [.. Instance.allKills];

    public static WeaponStat[] GetRawWeaponStats(OwnerType owner) => Instance.GetWeaponStatsByOwner(owner);

    public static int GetTotalKills(OwnerType owner) => GetRawWeaponStats(owner).Sum(stat => stat.TotalKills);

    public static int GetEnemyKills(OwnerType owner) => GetRawWeaponStats(owner).Sum(stat => stat.EnemyKills);

    public static int GetShotsFired(OwnerType owner) => GetRawWeaponStats(owner).Sum(stat => stat.ShotsFired);

    public static int GetCivilianKills(OwnerType owner) => OfOwner(owner)?.CivilianKills ?? 0;

    public static float GetShotHitPercentage(OwnerType owner)
    {
        var stats = GetRawWeaponStats(owner);
        var launched = stats.Sum(stat => stat.ProjectilesFired);
        return launched == 0 ? 0 : QOR.Math.Round(100f * stats.Sum(stat => stat.ShotsHit) / launched, 2);
    }

    public static int Global_GetProjectilesFired(OwnerType owner) => OfOwner(owner)?.ProjectilesFired ?? 0;

    public static int Global_GetShotsFired(OwnerType owner) => OfOwner(owner)?.ShotsFired ?? 0;

    public static int Global_GetShotsHit(OwnerType owner) => OfOwner(owner)?.ShotsHit ?? 0;

    public static int Global_GetEnemyKills(OwnerType owner) => OfOwner(owner)?.EnemyKills ?? 0;

    public static int Global_GetEnemyShieldKills(OwnerType owner) => OfOwner(owner)?.EnemyShieldKills ?? 0;

    public static int Global_GetDamageCash(OwnerType owner) => OfOwner(owner)?.DamageCash ?? 0;

    public static void Global_SetDamageCash(OwnerType owner, int cash) => OfOwner(owner)?.DamageCash = cash;

    /// <returns>The records themselves, in the order of their registration.</returns>
    public WeaponStat[] GetWeaponStatsByOwner(OwnerType owner) =>
        [.. weaponStats.Where(stat => stat.WeaponOwner == owner)];

    static WeaponStat? OfWeapon(int statIndex) =>
        statIndex >= 0 && statIndex < Instance.weaponStats.Count ? Instance.weaponStats[statIndex] : null;

    /// <returns>Null before the first reset.</returns>
    static WeaponStat? OfOwner(OwnerType owner) => Instance.globalOwnerStats.GetValueOrDefault(owner);

    /// <param name="TimeStamp">Since the mission began.</param>
    /// <param name="WeaponID">Empty unless a projectile killed.</param>
    public readonly record struct Kill(float TimeStamp, string WeaponID);

    /// <summary>The counters of one weapon or, without an id, of all weapons of one kind of owner.</summary>
    public sealed class WeaponStat(OwnerType weaponOwner, string weaponID = "", int statIndex = 0)
    {
        public int ShotsFired, ShotsHit, ProjectilesFired;
        public int TotalKills, CivilianKills, EnemyKills, EnemyShieldKills;

        /// <summary>What the scenery was worth that it destroyed.</summary>
        public int DamageCash;

        public OwnerType WeaponOwner => weaponOwner;

        public string WeaponID => weaponID;

        public int StatIndex => statIndex;

        internal void CountOutcome(HitInfo hit)
        {
            if (hit.HitDestructibleDestroyed)
                DamageCash += hit.DamageCash;
            if (!hit.HitKill)
                return;

            TotalKills++;
            if ((hit.HitBonus & HitBonus.Civilian) != 0)
            {
                CivilianKills++;
                return;
            }

            EnemyKills++;
            if (hit.HitKillShield)
                EnemyShieldKills++;
        }
    }
}
