/*
 * Finds what a shot strikes, tells the struck object, and ends the flight. RaycastUpdate looks
 * along the path and OnTriggerEntered reacts to contact; both pass what they find to
 * HandleCollision, which sends the hit on and calls Impact if the shot is stopped. Hit is the
 * other direction: the shot itself takes damage until its health is used up, and then also goes to
 * Impact. Impact raises DeathTimeOut above 0, and from then on Hit and OnTriggerEntered refuse
 * further contacts. The shot reuses one HitInfo for the hits it deals.
 */
namespace Dravon;

public partial class Projectile
{
    public const string Splash = "Splash";

    const string HealthKey = "projectilehealth=";
    const float ShortestRay = 0.25f, BeamLength = 20.25f;

    /// <summary>
    /// One bit for each layer number, as IsOn tests them.
    /// </summary>
    const int Characters = 1 << (int)Layers.User_Player | 1 << (int)Layers.User_Enemy;
    const int Ground = 1 << (int)Layers.Default | 1 << (int)Layers.User_HitProxy;
    const int Scenery = Ground | 1 << (int)Layers.User_CarSurface | 1 << (int)Layers.User_DestroySurface;
    const int Squad = 1 << (int)Layers.User_Player | 1 << (int)Layers.User_NearRenderEnemy;
    const int StopsSquadShots = Scenery | 1 << (int)Layers.User_Enemy;

    /// <summary>All shots share it: nothing that a hit sets off makes another shot test its path.</summary>
    static readonly List<RayHit> RayHits = [];

    public bool Raycast = true;

    /// <summary>The shots of the squad can bring it down.</summary>
    public bool CanBeShot;

    /// <summary>
    /// The damage that Hit has to add up before the shot comes down; at 0 the first accepted hit is
    /// enough.
    /// </summary>
    public float WeaponHealth;

    /// <summary>The share of its rays that pass through characters.</summary>
    public float ForceMissChance;

    /// <summary>
    /// As a mask, -1 has all bits set, so it covers every layer until SetupCollisionLayers narrows
    /// it.
    /// </summary>
    public int RaycastHitLayers = -1, RaycastBlockLayers = -1;

    readonly HitInfo record = new();
    float rayCastMinSize = ShortestRay;
    float damageInflicted;
    bool bBlockingHit, fliesWide;
    bool updateOnTrigger = true;
    bool screenSpaceFlipper = true;

    bool Explodes => HitExplosiveSplash != null || ProjectileDamageType == Splash;

    /// <summary>Of each run of hits on one character, keeps the first and those on ever more important parts.</summary>
    public static void PreProcessHits(List<RayHit> hits)
    {
        // With weights 1, 3, 2 on one character, the hits with 1 and 3 stay. A collider that is no
        // bone ends the run, so the same character behind it counts anew.
        CharController? current = null;
        var (bestWeight, kept) = (-1, 0);
        for (var i = 0; i < hits.Count; i++)
        {
            if (hits[i].Collider.Get<CharacterBoneCollider>().Alive is { } bone)
            {
                var (character, weight) = (bone.GetCharController(), bone.GetRaycastSelectWeight());
                if (character == current && weight <= bestWeight)
                    continue;

                (current, bestWeight) = (character, weight);
            }
            else
            {
                current = null;
            }

            // Since kept is at most i, this overwrites no hit that is still to be read.
            hits[kept++] = hits[i];
        }

        hits.RemoveRange(kept, hits.Count - kept);
    }

    protected override void OnTriggerEntered(Collider other)
    {
        if (!updateOnTrigger || Life <= 0 || DeathTimeOut > 0)
            return;

        // A trigger gives no contact point, so the shot's position and the direction from the
        // other's centre stand in for point and normal.
        if (CollisionType == ProjectileCollisionType.Collider && !(fliesWide && IsOn(other, Characters | Squad)))
            HandleCollision(other, Position, (Position - other.Transform.Position).Normalized, blockLayer: true);
        // The first contact uses up the flag, even one that a shot flying wide passes over.
        updateOnTrigger = false;
    }

    /// <summary>
    /// Needs the owner and the damage type, and has to come before ForceMiss, whose flag it clears.
    /// Squad shots also test User_ShootableProjectile, which is not in their blocking mask: they
    /// hit such a projectile and fly on. Enemy shots are stopped by whatever layer they test.
    /// </summary>
    public void SetupCollisionLayers()
    {
        bBlockingHit = fliesWide = false;
        if (OwnerType.IsSquad)
            (RaycastHitLayers, RaycastBlockLayers) =
                (StopsSquadShots | 1 << (int)Layers.User_ShootableProjectile, StopsSquadShots);
        else if (OwnerType.IsEnemy)
            RaycastHitLayers = RaycastBlockLayers = Scenery | Squad;

        rayCastMinSize = ProjectileDamageType switch
        {
            "Beam" or "BeamSplash" => BeamLength,
            "BeamShort" => WeaponDBInstance?.SplashRadius ?? 0,
            _ => ShortestRay,
        };
    }

    /// <summary>For the rest of this flight it touches nobody, however well it was aimed.</summary>
    public void ForceMiss() => fliesWide = true;

    /// <summary>Also takes its own health from the attacker's text, if that names one.</summary>
    public void SetupDamageHandler(DamageAttacker newDamageHandler)
    {
        AttackDamageHandler = newDamageHandler;
        foreach (var word in (newDamageHandler.DamageString ?? "").Split(' '))
        {
            // "projectilehealth=40" sets the health to 40 and forgets earlier damage; a value that
            // is no whole number changes nothing.
            if (word.StartsWith(HealthKey, StringComparison.OrdinalIgnoreCase)
                && int.TryParse(word.AsSpan(HealthKey.Length), out var health))
                (WeaponHealth, damageInflicted) = (health, 0);
        }
    }

    /// <summary>Hits what lies on the path of this step.</summary>
    /// <param name="rcHitLayers">-1 for its own.</param>
    /// <param name="scaleVelocity">Below 0, the ray is short and starts so far behind it.</param>
    /// <returns>Whether something stopped it.</returns>
    public bool RaycastUpdate(int rcHitLayers = -1, float scaleVelocity = 1)
    {
        bBlockingHit = false;
        var mask = rcHitLayers == -1 ? RaycastHitLayers : rcHitLayers;
        // Drawn anew for each ray, unlike fliesWide: at 0.25 about a quarter of the rays ignore
        // characters.
        if (ForceMissChance > Rng.Value)
            mask &= ~Characters;
        if (fliesWide)
            mask &= ~(Characters | Squad);
        if (!Raycast)
            return false;

        var (origin, direction) = (Position, Transform.Forward);
        var moved = Vector3.Distance(previousPosition, origin);
        // The coming step plus the last one: speed 50 at a delta of 0.02 gives 1, and with 1
        // already moved the ray is 2 long. If something else moves the shot, its last step is
        // doubled instead.
        var length =
            ExternalMovementCalc ? 2 * moved : SpeedMultiplier * Speed * CurrentAcceleration * Clock.Delta + moved;
        // At -1 the ray starts 1 behind the shot and reaches 0.5 ahead of it, unless the minimum
        // below makes it longer.
        if (scaleVelocity < 0)
            (origin, length) = (origin + direction * scaleVelocity, 1.5f);
        length = MathF.Max(length, rayCastMinSize);

        if (ProjectileDamageType == "ScreenSpace")
        {
            // By turns along its path, and through it towards the eye, to find what it covers on the screen.
            if (screenSpaceFlipper && CameraManager.GetMainCamera().Alive is { } camera)
            {
                // Starts 20 beyond the shot as seen from the camera and runs 80 towards it, so 60
                // lie on the near side. The ground is left out here, and tested on the other turn.
                direction = (camera.Transform.Position - Position).Normalized;
                (origin, length, mask) = (origin - direction * 20, 80, mask & ~Ground);
            }
            else
            {
                (length, mask) = (length * 2, mask | Ground);
            }

            screenSpaceFlipper = !screenSpaceFlipper;
        }

        if (Physics.RayAll(new Ray(origin, direction), length, mask, RayHits) > 1)
            PreProcessHits(RayHits);
        // Goes by the order of the list: what comes after the first blocking hit is not told of
        // the shot.
        for (var i = 0; i < RayHits.Count && !bBlockingHit; i++)
        {
            if (RayHits[i].Collider.Alive is { } collider)
                HandleCollision(collider, RayHits[i].Point, RayHits[i].Normal, IsOn(collider, RaycastBlockLayers));
        }

        RayHits.Clear();
        return bBlockingHit;
    }

    /// <param name="blockLayer">It ends here, unless the hit is refused or it survives such hits.</param>
    public void HandleCollision(Collider? hitCollider, Vector3 hitPoint, Vector3 hitNormal, bool blockLayer)
    {
        if (hitCollider.Alive?.Host == Host)
            return;

        // Sent before the shot decides whether to stop, because the receiver can refuse the hit by
        // setting IgnoreHit.
        var hit = CreateExplosionHitInfo();
        (hit.HitPoint, hit.HitNormal, hit.ReceivingCollider) = (hitPoint, hitNormal, hitCollider);
        // No blast reaches what is not a target: a drum that a grenade strikes would otherwise shelter a guard for ever.
        if (hitCollider != null && (!Explodes || hitCollider.Host.Get<DestructibleColliderProxy>() != null))
            hitCollider.Host.Send(nameof(Hit), hit);

        if (ProjectileDamageType == "SurviveImpact" && hitCollider.Alive is { IsTrigger: true })
            hit.IgnoreHit = true;
        if (ProjectileDamageType == "Ricochet")
        {
            // Flies on from the hit point in a random direction over the ground, with its old
            // slope.
            hit.IgnoreHit = true;
            Transform.Rotation = Quaternion.Look(Rng.OnSphere.Flat.Normalized with { Y = Transform.Forward.Y });
            Position = hitPoint;
        }

        if (hit.IgnoreHit)
        {
            bBlockingHit = false;
        }
        else if (blockLayer)
        {
            // Has to come before Impact, which spawns the blast at Position.
            Position = hitPoint;
            Impact(hit, beenShot: false);
            bBlockingHit = true;
        }
    }

    /// <summary>Another shot has hit this one.</summary>
    [Callable]
    public void Hit(HitInfo hitinfo)
    {
        if (hitinfo.AttackSource == AttackSource || DeathTimeOut > 0)
            return;

        // With a health of 30, hits of 20 and 10 bring it down at the second.
        damageInflicted += hitinfo.GetHitDamage();
        if (damageInflicted < WeaponHealth)
            return;

        var own = CreateExplosionHitInfo();
        own.HitPoint = hitinfo.HitPoint;
        Impact(own, beenShot: true);
    }

    /// <summary>
    /// Clears DeathTimeOut because Hit would otherwise return at once. The health check in Hit
    /// still holds, so the damage must have reached WeaponHealth before.
    /// </summary>
    public void ForceHitDestroy()
    {
        DeathTimeOut = 0;
        Hit(new HitInfo { AttackSource = Weapon.AttackSource.Crew_Slot0, HitPoint = Position });
    }

    public void HitWithSplashDamage()
    {
        if (!CanBeShot)
            return;

        // More than the health, so that the check in Hit cannot hold the shot back.
        damageInflicted = WeaponHealth + 10;
        ForceHitDestroy();
    }

    /// <returns>A record that is good until its next hit.</returns>
    public HitInfo CreateExplosionHitInfo()
    {
        // The same object carried the last hit, and an IgnoreHit left from it would make the next
        // one count as refused.
        record.Blank();
        (record.AttackingObject, record.AttackDamageHandler, record.Damage) = (this, AttackDamageHandler, 0);
        (record.AttackSource, record.OwnerTypeMask) = (AttackSource, OwnerTypeMask);
        if (WeaponDBInstance is { } weapon)
            (record.WeaponType, record.OwnerWeaponID) = (weapon.GetWeaponType(), weapon.FriendlyID ?? "");
        return record;
    }

    public virtual void Impact(HitInfo hitInfo, bool beenShot)
    {
        WeaponStatManager.RegisterShotHit(WeaponStatIndex, hitInfo);
        if (DeathTimeOut == 0)
        {
            // Comes before ShowImpact, which gives the effect the layer of the shot.
            if (beenShot)
                Host.SetLayer((int)Layers.User_Bullet_PassThrough, below: true);
            ShowImpact(beenShot && TimeoutEffect != null ? TimeoutEffect : ImpactEffect, hitInfo);
        }

        // A shot that was brought down does not explode.
        if (!beenShot && Explodes)
        {
            Pooled.Show(HitExplosiveSplash, hitInfo.HitPoint);
            var radius = WeaponDBInstance?.SplashRadius ?? 0;
            // A radius of 0, as without a definition, or NaN becomes 1.
            VolumeDamage.Spawn(
                Position, hitInfo.AttackDamageHandler, radius is 0 or float.NaN ? 1 : radius,
                WeaponDBInstance?.SplashLifetime ?? 0, hitInfo.AttackSource, hitInfo.OwnerWeaponID,
                hitInfo.ReceivingCollider.Alive?.Host);
        }

        ShowParts(false);
        StopFlightSound();
        // The delta can be 0; Epsilon then still lifts the value above 0, which marks the shot as
        // spent.
        DeathTimeOut += MathF.Max(Clock.Delta, float.Epsilon);
    }

    static bool IsOn(Collider collider, int layers) => (layers & 1 << collider.Host.Layer) != 0;

    void ShowImpact(SceneObject? template, HitInfo hit)
    {
        if (Pooled.Show(template, hit.HitPoint).Alive is not { } effect)
            return;

        if (effect.Layer != Host.Layer)
            effect.SetLayer(Host.Layer, below: true);
        effect.Transform.LookAt(hit.HitPoint + hit.HitNormal);
        effect.Get<MaterialColorTintMessage>().Alive?.SetElement(WeaponDBInstance?.ElementType);
    }

    void StopFlightSound()
    {
        if (AudioFlight.Length > 0)
            Audio.Post(AudioFlight, Host, AudioAction.Stop);
        // With the name gone, a second Impact does not post the stop again.
        AudioFlight = "";
    }
}
