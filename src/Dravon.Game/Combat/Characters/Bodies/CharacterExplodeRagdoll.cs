namespace Dravon;

/// <summary>Hands a figure's bones over to physics: thrown by a blast, or going on as its last clip moved them.</summary>
public sealed class CharacterExplodeRagdoll : Script, IPoolRecycleable
{
    const float RestingSpeed = 0.5f;

    /// <summary>Switched off while physics has the bones.</summary>
    public Animator? CharacterExplodeAnim;

    public float DefaultExplosionForce = 1100, DefaultUpMod = 200;
    public float ExplosionRadius = 1000;

    /// <summary>Pulls each limb down, on top of its weight.</summary>
    public float GravityEnhancer = 15;

    /// <summary>At the release every limb takes the motion of the first, not its own.</summary>
    public bool SingleForce;

    /// <summary>The last step's motion is handed over as a speed.</summary>
    public bool ScaleTime = true;

    public ForceMode ForceMode = ForceMode.VelocityChange;

    [AlsoNamed("rotateAnimToExplosion")] public bool TurnsToExplosion = true;

    readonly List<RagdollPart> parts = [];
    Vector3 vExplosionLocation;
    float explosionForce, explosionUpMod;

    /// <summary>The physics steps until the blast: the bodies need one to come loose.</summary>
    int explodeMe = -1;

    bool trackAnimMovement;

    public bool Ragdolled { get; private set; }

    protected override void OnStarted()
    {
        if (parts.Count == 0)
            InitRagdoll();
    }

    protected override void OnFixedStep()
    {
        if (!Ragdolled)
            return;

        foreach (var part in parts)
        {
            if (part == null)
                continue;

            if (explodeMe == 0)
                part.Body.Explode(explosionForce, vExplosionLocation, ExplosionRadius, explosionUpMod);
            if (part.Body.Velocity.Length() > RestingSpeed) // a limb that is pushed never falls asleep
                part.Body.Push(Vector3.Down * GravityEnhancer);
        }

        explodeMe = Math.Max(explodeMe - 1, -1);
    }

    protected override void OnLateStep()
    {
        if (!trackAnimMovement || Ragdolled || CharacterExplodeAnim == null)
            return;

        if (!CharacterExplodeAnim.ApplyRootMotion)
            Transform.Position += CharacterExplodeAnim.DeltaPosition;
        foreach (var part in parts)
            part.Alive?.Track();
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
    }

    public void PoolObject_OnDestroy() => StopRagdoll();

    /// <summary>Finds the limbs, and leaves them to the animator.</summary>
    public void InitRagdoll()
    {
        parts.Clear();
        foreach (var body in Host.AllBelow<Body>(inactive: false))
        {
            // What it carries has bodies too, and drops by itself.
            if (body.Name.Contains("PF_") || body.Host.Above<Weapon>() != null)
                continue;

            parts.Add(body.Host.GetOrAdd<RagdollPart>());
            parts[^1].Join(this, body);
        }

        if (CharacterExplodeAnim != null && CharacterExplodeAnim.Host != Host)
        {
            var rig = CharacterExplodeAnim.Transform;
            (rig.LocalPosition, rig.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        }

        SetRagdolled(false, bForce: true);
        RagdollManager.Instance.AddRagdoll(this);
    }

    public void SetRagdolled(bool ragdolled, bool bForce)
    {
        if (Ragdolled == ragdolled && !bForce)
            return;

        CharacterExplodeAnim.Alive?.Enabled = !ragdolled;
        foreach (var part in parts)
        {
            part.Alive?.Body.IsKinematic = !ragdolled;
            if (Ragdolled && !ragdolled)
                part.Alive?.ReturnToSkeleton();
        }

        Ragdolled = ragdolled;
    }

    /// <summary>A negative force or lift stands for the default.</summary>
    public void ApplyWorldExplosion(Vector3 vLocation, float fForce, float fUpMod)
    {
        vExplosionLocation = vLocation;
        (explosionForce, explosionUpMod) = (fForce >= 0 ? fForce : DefaultExplosionForce, fUpMod >= 0 ? fUpMod : DefaultUpMod);
        End(ragdolled: true);
        explodeMe = 1;
    }

    /// <summary>Notes how the limbs move from now on, for <see cref="ReleaseRagdoll"/>.</summary>
    public void BeginDeathAnim()
    {
        trackAnimMovement = true;
        foreach (var part in parts)
            part.Alive?.BeginTracking();
    }

    public void BeginDeathAnim(Vector3 vLocation, bool rotateToLocationOverride)
    {
        vExplosionLocation = vLocation;
        if (TurnsToExplosion && rotateToLocationOverride)
            RotateAnimToExplosion(vLocation);
        BeginDeathAnim();
    }

    public void RotateAnimToExplosion(Vector3 vLocation) => Transform.LookAt(vLocation with { Y = Transform.Position.Y });

    public void ReleaseRagdoll()
    {
        End(ragdolled: true);
        var scale = ScaleTime && Clock.Delta > 0 ? 1 / Clock.Delta : 1;
        foreach (var part in parts)
            part.Alive?.Body.Push((SingleForce ? parts[0] : part).Movement * scale, ForceMode);
    }

    /// <summary>The figure is whole again, and its animator's.</summary>
    public void StopRagdoll() => End(ragdolled: false);

    public bool IsAtRest() => parts.TrueForAll(static part => part == null || part.Body.IsSleeping);

    public Body? GetRandomRigidBody() => parts.FirstOrDefault().Alive?.Body;

    void End(bool ragdolled)
    {
        SetRagdolled(ragdolled, bForce: false);
        (trackAnimMovement, explodeMe) = (false, -1);
        RagdollManager.Instance.RemoveRagdoll(this);
    }
}
