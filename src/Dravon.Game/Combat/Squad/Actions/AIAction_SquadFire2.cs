using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon;

/// <summary>
/// The active member fires by himself, straight up the picture, at buildings that are seen from above.
/// </summary>
/// <remarks>Only the height of his aim follows a target: sideways it is the player who aims.</remarks>
public class AIAction_SquadFire2 : AIAction_SquadMember
{
    /// <summary>What the squad shoots at.</summary>
    public const TargetType Prey = TargetType.EnemyTroop | TargetType.EnemyTurret | TargetType.Projectile;

    /// <summary>A target counts as ahead within this share of the picture's width.</summary>
    const float Lane = 0.1f;

    /// <summary>Without it he fires as he faces, which looks slanted near the picture's sides.</summary>
    public bool PerspectiveCompensate = true;

    /// <summary>Weapons with this in their name are held back, and the others too while the filter is on.</summary>
    public string WeaponFilter = "";

    public bool WeaponFilterOn;

    /// <summary>Without it the filter never holds back the other weapons.</summary>
    public bool WeaponFilterExlude = true;

    /// <summary>The filter is on while this skill is active.</summary>
    public string WeaponFilterOnSpecial = "";

    /// <summary>If the picture's top is further than the first from the camera, he aims the second ahead.</summary>
    public float OkrayDist = 60, MissedAimDist = 20;

    readonly List<bool> activeByColour = [];

    /// <summary>Of the guns in his hands, and where they are when nobody holds them so.</summary>
    readonly List<(Transform Tip, Vector3 Place)> muzzles = [];

    AIAction_SquadSurfaceMods? surfaceMods;

    public override string ActionTokenName => "squadfire2";

    protected CameraManager.ShooterCamMode CamMode { get; private set; }

    /// <summary>The fight is on, and nothing holds this character back.</summary>
    protected bool MayFire => Mode == DravonGameController.GameMode.SectionPlay && !IsBuildingBeingDestroyed()
        && !CameraTravels && Squad.GetSlowMoAllowed() && OwnerBrain.IAmActive;

    /// <summary>The nearest marker above a point, which is given in shares of the playfield.</summary>
    public static TargetMarker? GetBestTargetMarker(Vector3 normalised, TargetType allowed, float xTolerance)
    {
        var (best, least) = (default(TargetMarker), 2f);
        foreach (var marker in TargetMarkerManager.Instance.ListActiveTM)
        {
            var way = (Playfield.ShareOf(marker.VScreenPos) - normalised).XY;
            if (marker.Matches(allowed) && way.Y >= 0 && way.Y < least && MathF.Abs(way.X) <= xTolerance)
                (best, least) = (marker, way.Y);
        }

        return best;
    }

    /// <summary>The marker that, in the picture, lies closest to a level line of fire.</summary>
    public static TargetMarker? GetBestTargetMarker2(
        Vector3 position, Vector3 direction, TargetType allowed, float tolerance)
    {
        if (CameraManager.GetMainCamera().Alive is not { } camera)
            return null;

        var (best, least) = (default(TargetMarker), float.MaxValue);
        var end = position + direction.Flat.Normalized * 30;
        foreach (var marker in TargetMarkerManager.Instance.ListActiveTM)
        {
            if (!marker.Matches(allowed))
                continue;

            var way =
                Shares(camera.WorldToScreen(ClosestPointOnLine(position, end, marker.VWorldPos)) - marker.VScreenPos);
            if (MathF.Abs(way.X) <= tolerance && way.Length() < least)
                (best, least) = (marker, way.Length());
        }

        return best;
    }

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        surfaceMods = OwnerBrain.FindAIAction("squadsurfacemods") as AIAction_SquadSurfaceMods;
    }

    public override void PostWeaponAdd()
    {
        foreach (var weapon in Weapons)
        {
            weapon.Alive?.OnFireEvent += WeaponFiredCallback_Brain;
            weapon.Alive?.OnCreateProjectile += ProjectileCreatedCallback;
            weapon.Alive?.OnCreateThrown += ThrownCreatedCallback;
            if (weapon.Alive is { RightHandLocator: not null, WeaponTipLocator.Alive: { Transform: var tip } })
                muzzles.Add((tip, tip.LocalPosition));
        }
    }

    public override void OnRemove()
    {
        foreach (var weapon in Weapons)
        {
            weapon.Alive?.OnFireEvent -= WeaponFiredCallback_Brain;
            weapon.Alive?.OnCreateProjectile -= ProjectileCreatedCallback;
            weapon.Alive?.OnCreateThrown -= ThrownCreatedCallback;
        }

        foreach (var (tip, place) in muzzles)
            tip.Alive?.LocalPosition = place;
        muzzles.Clear();
    }

    /// <summary>Weapons named "ACTIVE_" fire only at buildings of their own colour.</summary>
    public override void OnNewCoverPoint(BuildingController buildingController)
    {
        CamMode = buildingController.GetCameraViewType();
        var colour = buildingController.GetBuildingColourElement();
        activeByColour.Clear();
        activeByColour.AddRange(Weapons
            .Select(weapon => weapon.Alive?.WeaponDBInstance?.FriendlyID ?? "")
            .Select(id => !id.Contains("ACTIVE_") || colour.Contains("Undefined") || id.Contains(colour)));
    }

    public override int EvaluateWeight() => IsFromAbove(CamMode) ? Fire_BaseEvaulation() : 0;

    public override void BrainAwakeUpdate()
    {
        if (WeaponFilterOnSpecial.Length > 0)
            WeaponFilterOn = SquadSkillManager.Instance.IsSkillActive(WeaponFilterOnSpecial);
        CentreMuzzles();
        FireWeapons();
        Anim.Alive?.SetFloat(AIAction_Fire.AnimID_CrouchFire, 1);
    }

    public override string ActionStatus() => $"{BasicStatus()}\nFilterOn:{WeaponFilterOn} {WeaponFilter}";

    protected int Fire_BaseEvaulation()
    {
        if (IsActiveSquadMember())
        {
            UpdatePlayerStats(AIBrain.PressDown(0));
            if (!OwnerBrain.IsDead)
                OwnerBrain.SetOwnerBuilding(fallbackToActiveBuilding: true);
            if (!OwnerBrain.IsDead && MayFire)
                return ActionWeights.BACKGROUND;
        }

        StopFiringWeapons();
        return 0;
    }

    protected virtual Vector3 GetFireAtPosition(WeaponProjectile weapon)
    {
        var body = OwnerBrain.Transform;
        if (!PerspectiveCompensate || CameraManager.GetMainCamera().Alive is not { } camera)
            return body.Position + body.Forward * 1e9f;

        var (origin, point) = weapon.WeaponTipLocator.Alive?.Transform.Alive is { } tip
            ? (tip.Position, tip.Position + body.Forward * MissedAimDist)
            : (body.Position, body.Position + Vector3.Up + body.Forward * 30);
        var ray = camera.ScreenRay(new Vector2(camera.WorldToScreen(origin).X, Window.Height));
        if (ray.Hits(new Plane(Vector3.Up, -origin.Y), out var distance) && distance < OkrayDist)
            point = ray.At(distance);

        if (TargetAhead(weapon).Alive is { } target)
        {
            var way = target.VWorldPos - origin;
            point.Y += Vector3.Distance(point, origin) * way.Y / MathF.Max(way.Flat.Length(), 1);
        }

        return point;
    }

    static Vector2 Shares(Vector3 pixels) => pixels.XY / new Vector2(Playfield.Width, Window.Height);

    TargetMarker? TargetAhead(WeaponProjectile weapon)
    {
        OwnerBrain.CalculateNormalisedScreenPositon();
        return weapon.GetBulletPattern().Alive?.MuzzleFlashController.Alive is { } muzzle
            && weapon.Host.ActiveInHierarchy
            ? GetBestTargetMarker2(
                muzzle.Transform.Position, (weapon.MuzzleFlashController.Alive ?? muzzle).Transform.Forward, Prey, Lane)
            : GetBestTargetMarker(OwnerBrain.VNormalisedScreen, Prey, Lane);
    }

    /// <summary>He carries his gun to one side, but a player aims by him: shots leave before his middle.</summary>
    void CentreMuzzles()
    {
        var body = OwnerBrain.Transform;
        foreach (var (tip, place) in muzzles)
        {
            if (tip.Alive == null)
                continue;

            tip.LocalPosition = place; // from where it was last, it would sink off the gun bit by bit as he turns it
            tip.Position -= body.Right * Vector3.Dot(tip.Position - body.Position, body.Right);
        }
    }

    /// <summary>Without a filter, a weapon that is held back by its colour holds back all after it.</summary>
    void FireWeapons()
    {
        var skip = false;
        for (var i = 0; i < Weapons.Count; i++)
        {
            if (Weapons[i].Alive is not { } weapon)
                continue;

            weapon.Get<WeaponLookForward>().Alive?.SetParentTransform(OwnerBrain.Transform);
            if (WeaponFilter.Length > 0)
                skip = weapon.Name.Contains(WeaponFilter) ? !WeaponFilterOn : WeaponFilterExlude && WeaponFilterOn;
            skip |= i < activeByColour.Count && !activeByColour[i];
            if (skip)
                Silence(weapon, hideMuzzleFlash: false);
            else
                UpdateFiring(weapon);
        }
    }

    void UpdateFiring(WeaponProjectile weapon)
    {
        if (weapon.GetCurrentClipAmmo() < 1)
            weapon.ForceFullReload();
        if (surfaceMods is { EffectSmoke: true } || !IsWeaponReady(weapon))
            return;

        var point = GetFireAtPosition(weapon);
        if (weapon.UsesBulletPatterns())
        {
            weapon.WeaponTipLocator.Alive?.Transform.LookAt(point);
            weapon.EnableBulletPatternFiring(true, point);
        }
        else
        {
            weapon.FireMultiple(point, 1);
        }
    }

    void WeaponFiredCallback_Brain(int numberShotsFired, WeaponProjectile firer)
    {
        // A member has one such action for each kind of view, and all of them hear every shot.
        if (ActionWeight <= 0)
            return;

        Anim.Alive?.SetTrigger(AIAction_Fire.AnimID_Shot);
        if (IsActiveSquadMember())
            MissionManager.Instance.Mission_shtf[SquadIndex]++;
    }

    /// <summary>A grenade goes off beside the target that it misses, not far behind.</summary>
    void ProjectileCreatedCallback(Projectile shot, WeaponProjectile firer)
    {
        if (ActionWeight > 0 && shot.ProjectileDamageType == Projectile.Splash && TargetAhead(firer).Alive is { } target)
            shot.SetLifeTime((target.VWorldPos - shot.Transform.Position).Flat.Length() / shot.Speed);
    }

    void ThrownCreatedCallback(WeaponThrown thrown, WeaponProjectile firer) => AimThrown(thrown, firer, otherRange: 0);
}

/// <summary>The same in the shallow view and against vehicles.</summary>
public sealed class AIAction_SquadFire3 : AIAction_SquadFire2
{
    public override string ActionTokenName => "squadfire3";

    public override int EvaluateWeight() => IsFromAbove(CamMode) ? 0 : Fire_BaseEvaulation();
}

/// <summary>A helper of the squad fires in every view, whoever is active.</summary>
public sealed class AIAction_SquadFireSupport : AIAction_SquadFire2
{
    /// <summary>The child of the character at which its weapons sit.</summary>
    public string TipName = "";

    /// <summary>It fires only while this skill is active.</summary>
    public string ActiveOnSkill = "";

    public override string ActionTokenName => "squadfiresupport";

    public override void PostWeaponAdd()
    {
        if (TipName.Length > 0 && OwnerBrain.Host.Below(TipName).Alive is { } tip)
        {
            foreach (var weapon in Weapons)
                weapon.Alive?.Transform.Position = tip.Transform.Position;
            if (Weapons.FirstOrDefault().Alive?.WeaponDBInstance is { } first)
                OwnerBrain.Host.Below<MaterialColorTintMessage>().Alive?.SetElement(first.GetDamageElement());
        }

        base.PostWeaponAdd();
    }

    public override int EvaluateWeight()
    {
        if (MayFire && (ActiveOnSkill.Length == 0 || SquadSkillManager.Instance.IsSkillActive(ActiveOnSkill)))
            return ActionWeights.BACKGROUND;

        StopFiringWeapons();
        return 0;
    }
}
