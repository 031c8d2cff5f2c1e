namespace Dravon;

/// <summary>Any figure that can be hit: it links health, brain, animator and what the figure carries.</summary>
public partial class CharController : Script, IPauseable
{
    /// <summary>The bits of <see cref="CharMask"/>.</summary>
    [Flags]
    public enum CType
    {
        None = 0,
        MainPlayer = 1,
        SideKick = 2,
        Enemy = 4,
        ActiveEnemy = 8,
        Cop = 16,
        Crew = 32,
        Civilian = 64,
        Boss = 128,
        Dog = 256,
        Female = 512,
        Male = 1024,
        Dead = 2048,
        Armoured = 4096,
        NonArmoured = 8192,
        EnemyCrew = 16384,
        Ally = 32768,
        SpecialEvent = 65536,
    }

    public enum EventSpecialTarget
    {
        None,
        Special,
        RaidBoss,
    }

    const float NoDestinationDistance = 9999;

    static readonly int AnimSetID = Animator.Hash("AnimSet");
    static readonly int OutlineColourID = Shader.Id("_OutlineColor");

    /// <summary>It dies when its spawn node is switched off.</summary>
    public bool AutokillOnDisable = true;

    /// <summary>It gets a health bar at its first hit.</summary>
    public bool RequiresHealthHUD;

    public bool TrackSpawnPoint = true;
    public float AnimSet;
    public Colour GlowColor = new(1, 0, 0, 0.5f);
    [AlsoNamed("eventSpecialTarget")] public EventSpecialTarget EventTarget;

    IGameAssetInstance? theAssetInstance;
    Material? glowMaterial;
    Vector3 destination, destRotation;
    bool flaggedForRemoval;
    bool beenSeen;

    public LogicControllerBase LogicController { get; } = new();

    [Runtime] public CharBaseSpawn? SpawnNode { get; set; }

    [Runtime]
    public AIBrain? AiBrain
    {
        get => field = field.Alive ?? Get<AIBrain>();
        set;
    }

    public Health? HealthComponent => field = field.Alive ?? Get<Health>();

    /// <summary>How it takes damage; its spawner sets it.</summary>
    [Runtime] public DamageReceiver? DamageHandlerRef { get; set; }

    /// <summary>Bits of <see cref="CType"/>.</summary>
    [Runtime] public int CharMask { get; set; }

    /// <summary>Its first appearance is announced, and letting it go costs the score multiplier.</summary>
    [Runtime] public bool SpecialTarget { get; set; }

    [Runtime] public bool HasDestination { get; set; }

    /// <summary>Null before the first step.</summary>
    public Animator? Anim { get; private set; }

    public AnimatorState CurrentBaseState { get; private set; }

    public AnimatorState NextBaseState { get; private set; }

    /// <summary>Where the last screen test found it, in shares of the view.</summary>
    public Vector3 ViewPos { get; private set; }

    protected override void OnStarted()
    {
        HasDestination = false;
        InitWeaponAnimSet();
    }

    protected override void OnStep()
    {
        CheckVisibility();
        UpdateAnimatorRefs();
        LogicController.UpdateController();
    }

    public virtual void OnPause(bool doPause) => Enabled = !doPause;

    public virtual void SetSpawnNode(CharBaseSpawn? spawn) => SpawnNode = spawn;

    public virtual bool IsActive() => true;

    public virtual bool IsDead() => false;

    public virtual int GetCharacterTypeMask() => CharMask;

    public virtual bool IsFemale() => Is(CType.Female);

    public bool IsBoss() => Is(CType.Boss);

    public bool IsCivilian() => Is(CType.Civilian);

    public void SetIsFemale(bool on) => Mark(CType.Female, on);

    public void SetIsBoss(bool on) => Mark(CType.Boss, on);

    public void SetIsCivilian(bool on) => Mark(CType.Civilian, on);

    public bool IsSquad() => SpawnNode.Alive is PlayerBaseSpawn;

    public bool IsFlaggedForRemoval() => flaggedForRemoval;

    public void SetFlaggedForRemoval() => flaggedForRemoval = true;

    public void ClearFlaggedForRemoval() => flaggedForRemoval = false;

    public void InitWeaponAnimSet() => Anim.Alive?.SetFloat(AnimSetID, AnimSet);

    public void UpdateAnimatorRefs()
    {
        theAssetInstance ??= this.AssetInstance();
        Anim = Anim.Alive ?? theAssetInstance?.Animator;
        if (Anim != null)
            (CurrentBaseState, NextBaseState) = (Anim.Current(), Anim.Next());
    }

    public bool HasBeenSeen() => beenSeen;

    /// <param name="yBorder">The share of the view's width that does not count, at each side.</param>
    public bool OnScreen(float yBorder)
    {
        if (Camera.Main.Alive is not { } camera)
            return false;

        ViewPos = camera.WorldToViewport(Transform.Position);
        return ViewPos.X > yBorder && ViewPos.X < 1 - yBorder && ViewPos.Y is > 0 and < 1;
    }

    public void CheckVisibility()
    {
        if (beenSeen || !OnScreen(0.01f))
            return;

        beenSeen = true;
        if (SpecialTarget)
            Audio.Post("Hud/Timed_Enemy_Appear", Host);
    }

    public bool CheckStillVisible() => OnScreen(-0.1f);

    /// <summary>The first outlined material of the last renderer that has one.</summary>
    public Material? GetGlowMaterial() => glowMaterial = glowMaterial.Alive
        ?? Host.AllBelow<Renderer>().Select(renderer => Outlined(renderer).FirstOrDefault())
            .LastOrDefault(material => material != null);

    public void SetGlowColour(Colour colour) => GetGlowMaterial().Alive?.Set(OutlineColourID, colour);

    public void SetGlowColourMulti(Colour colour)
    {
        foreach (var material in Host.AllBelow<Renderer>().SelectMany(Outlined))
            material.Set(OutlineColourID, colour);
    }

    public void SetDestination(Transform? t)
    {
        if (t == null)
            ClearDestination();
        else
            SetDestinationPosRot(t.Position, t.EulerAngles);
    }

    public void SetDestinationPosRot(Vector3 pos, Vector3 rot) =>
        (destination, destRotation, HasDestination) = (pos, rot, true);

    public void ClearDestination() => HasDestination = false;

    /// <summary>The last one, also after it was cleared.</summary>
    public Vector3 Destination() => destination;

    public float RotateTowardsDest(float t) => RotateTowardsDest(t, out _);

    public float RotateTowardsDest(float t, out float deltaAng)
    {
        deltaAng = 0;
        return HasDestination ? RotateTowardsDest(t, destination, out deltaAng) : NoDestinationDistance;
    }

    /// <param name="turnRate">The share of the angle to turn by.</param>
    /// <param name="deltaAng">The whole angle, before the turn.</param>
    /// <returns>The distance over the ground.</returns>
    public float RotateTowardsDest(float turnRate, Vector3 vDest, out float deltaAng)
    {
        var way = (vDest - Transform.Position).Flat;
        deltaAng = TurnTo(float.RadiansToDegrees(MathF.Atan2(way.X, way.Z)), turnRate);
        return way.Length();
    }

    /// <summary>Turns the way that the destination faces.</summary>
    public void FaceDestination(float t, float offset)
    {
        if (HasDestination)
            TurnTo(destRotation.Y - offset, t);
    }

    static IEnumerable<Material> Outlined(Renderer renderer) => Enumerable.Range(0, renderer.MaterialCount)
        .Where(slot => renderer.SharedMaterialAt(slot).Alive?.Has(OutlineColourID) == true)
        .Select(slot => renderer.MaterialAt(slot)!);

    bool Is(CType type) => (CharMask & (int)type) != 0;

    void Mark(CType type, bool on) => CharMask = on ? CharMask | (int)type : CharMask & ~(int)type;

    float TurnTo(float heading, float share)
    {
        var angle = Maths.DeltaAngle(Transform.EulerAngles.Y, heading);
        Transform.Turn(new Vector3(0, MathF.Min(share, 1) * angle, 0));
        return angle;
    }
}
