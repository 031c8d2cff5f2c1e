using static Dravon.WeaponProjectile;

namespace Dravon;

public sealed partial class WeaponDatabase
{
    /// <summary>One weapon. Times are in seconds.</summary>
    public class WeaponDBItem
    {
        public string? FriendlyID;

        /// <summary>Of its template, without the extension.</summary>
        public string? PrefabPath;

        /// <summary>Conditions of buffs compare this text, which need not name a known type.</summary>
        public string? WeaponType;

        /// <summary>Weapons that are loaded together with this one.</summary>
        public string[]? SubWeapons;

        public float DamageSplit;

        /// <summary>The bone that carries it; empty for the hand.</summary>
        public string? ParentNode;

        public string? FireMode;
        public string? ElementType;

        /// <summary>How it is held; for equipment, the bone that it hangs on.</summary>
        public string? AnimType;

        public string? ProjectileID;

        /// <summary>A bullet pattern or the name of one; empty for plain shots.</summary>
        public string? ProjectilePattern;

        public bool ProjectileKillOffScreen;

        /// <summary>For a thrown weapon, its time of flight.</summary>
        public float WarmupTime;

        public float BulletsPerSecond;
        public float Spread;

        /// <summary>Projectiles in each shot.</summary>
        public int BlastCount;

        public float BulletSpeed, BulletLifetime;
        public float SplashRadius, SplashLifetime;
        public int ClipCapacity;
        public float ReloadTimeMin, ReloadTimeMax;

        /// <summary>In the hands of the member that the player leads.</summary>
        public float ReloadPlayerTimeMin, ReloadPlayerTimeMax;

        [RefersTo(NameKind.Sound)]
        public string? SoundShot, SoundShotReload;

        public bool SoundShotLooping;

        /// <summary>The shot of the other members of the squad.</summary>
        [RefersTo(NameKind.Sound)]
        public string? SoundShotSquad;

        WeaponType? weaponTypeEnum;
        FireMode? fireModeEnum;
        DamageElement? elementTypeEnum;

        public WeaponType GetWeaponType() =>
            (weaponTypeEnum ??= Named<WeaponType>(WeaponType)) ?? WeaponDatabase.WeaponType.Undefined;

        public FireMode GetFireMode() =>
            (fireModeEnum ??= Named<FireMode>(FireMode)) ?? WeaponProjectile.FireMode.Undefined;

        public DamageElement GetDamageElement()
        {
            elementTypeEnum ??= Named<DamageElement>(ElementType);
            if (elementTypeEnum == null)
                Log.Warn($"Weapon {FriendlyID} Has invalid element type {ElementType}");
            return elementTypeEnum ?? DamageElement.Undefined;
        }

        public float GetWeaponAnimIndex() => AnimType switch
        {
            "SH" => 1,
            null or "" or "FL" => 2,
            _ => 0,
        };

        /// <summary>Its own id, then those of its sub-weapons.</summary>
        public List<string> AllWeapons() => [FriendlyID ?? "", .. SubWeapons ?? []];

        /// <summary>Takes over everything but the sub-weapons.</summary>
        public void Copy(WeaponDBItem src)
        {
            FriendlyID = src.FriendlyID;
            PrefabPath = src.PrefabPath;
            WeaponType = src.WeaponType;
            DamageSplit = src.DamageSplit;
            ParentNode = src.ParentNode;
            FireMode = src.FireMode;
            ElementType = src.ElementType;
            AnimType = src.AnimType;
            ProjectileID = src.ProjectileID;
            ProjectilePattern = src.ProjectilePattern;
            ProjectileKillOffScreen = src.ProjectileKillOffScreen;
            WarmupTime = src.WarmupTime;
            BulletsPerSecond = src.BulletsPerSecond;
            Spread = src.Spread;
            BlastCount = src.BlastCount;
            BulletSpeed = src.BulletSpeed;
            BulletLifetime = src.BulletLifetime;
            SplashRadius = src.SplashRadius;
            SplashLifetime = src.SplashLifetime;
            ClipCapacity = src.ClipCapacity;
            ReloadTimeMin = src.ReloadTimeMin;
            ReloadTimeMax = src.ReloadTimeMax;
            ReloadPlayerTimeMin = src.ReloadPlayerTimeMin;
            ReloadPlayerTimeMax = src.ReloadPlayerTimeMax;
            SoundShot = src.SoundShot;
            SoundShotReload = src.SoundShotReload;
            SoundShotLooping = src.SoundShotLooping;
            SoundShotSquad = src.SoundShotSquad;
            (weaponTypeEnum, fireModeEnum, elementTypeEnum) = (null, null, null);
        }

        /// <summary>Most texts repeat in each colour of a weapon.</summary>
        public void OnAfterDeserialize()
        {
            Intern(ref FriendlyID, nameof(FriendlyID));
            Intern(ref PrefabPath, nameof(PrefabPath));
            Intern(ref WeaponType, nameof(WeaponType));
            Intern(ref ParentNode, nameof(ParentNode));
            Intern(ref FireMode, nameof(FireMode));
            Intern(ref ElementType, nameof(ElementType));
            Intern(ref AnimType, nameof(AnimType));
            Intern(ref ProjectileID, nameof(ProjectileID));
            Intern(ref ProjectilePattern, nameof(ProjectilePattern));
            Intern(ref SoundShot, nameof(SoundShot));
            Intern(ref SoundShotReload, nameof(SoundShotReload));
            Intern(ref SoundShotSquad, nameof(SoundShotSquad));
            GlobalStringCache.Strings(SubWeapons, typeof(WeaponDBItem), nameof(SubWeapons));

            static void Intern(ref string? text, string name) =>
                text = GlobalStringCache.String(text, typeof(WeaponDBItem), name);
        }

        static T? Named<T>(string? name) where T : struct, Enum =>
            name != null && EnumHelper.Contains<T>(name) ? Enum.Parse<T>(name) : null;
    }

    /// <summary>The copy of a definition that one weapon in the world is bound to.</summary>
    public sealed class WeaponInstance : WeaponDBItem
    {
        public WeaponInstance(WeaponDBItem src) => Copy(src);
    }
}
