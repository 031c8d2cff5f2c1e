namespace Dravon;

/// <summary>A beaten guard falls over, blinks and is sent home.</summary>
public class AIAction_Death : AIAction
{
    const int BlownOver = 5, OverTheLedge = 6;

    public static readonly int AnimID_Death = Animator.Hash("Death");
    public static readonly int AnimVar_DeadTrigger = Animator.Hash("DeadTrigger");

    static readonly List<int> Falls = [1, 2, 3, 4], BlownOverOnly = [BlownOver];

    /// <summary>Shared, so that those who fall one after the other fall differently.</summary>
    static int deathAnim;

    /// <summary>Until he is gone. A negative time is the usual one, and lets him turn to suit his fall.</summary>
    public float DeathTime = -1;

    public bool ForceBossDeath;

    /// <summary>The numbers of the falls to choose from; empty for those that suit the last hit.</summary>
    public List<int> DeathAnims = [];

    /// <summary>His stage hears of it only when he is gone.</summary>
    public bool DelayDeathMessage;

    /// <summary>How long his weapon lies about.</summary>
    public float WeaponDrop = 1.5f;

    /// <summary>Falls to the ground on which his post stands.</summary>
    public bool DropToFloor;

    TintChildMaterials? hitTint;

    static AIAction_Death() => GameLoop.OnReset(() => deathAnim = 0);

    public override string ActionTokenName => "death";

    protected bool HitByExplosion { get; private set; }

    /// <summary>Where the killing hit came from, if that is known.</summary>
    protected Vector3? KilledFrom { get; private set; }

    /// <param name="cry">A sound of which there is a woman's too.</param>
    public static void Cry(AIBrain brain, string cry)
    {
        var skin = brain.Get<CharacterSkinInstance>().Alive?.OwnerSkinFactory?.ArchetypeDefinition();
        Audio.Post(skin?.FriendlyID == "archetypeFEML" ? $"{cry}_Female" : cry, brain.Host);
    }

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        WorkIn(AIBrainManager.ActionModes.Death, new ALM_Death(this));
    }

    public override int EvaluateWeight() => OwnerBrain.IsDead && OwnerBrain.OkToDieReact ? ActionWeights.DEATH : 0;

    public override bool ActionProcessHit(HitInfo hitInfo)
    {
        HitByExplosion = false;
        if (OwnerBrain.IsDead)
        {
            Anim.Alive?.StopMatching();
            KilledFrom = hitInfo.AttackingObject.Alive?.Transform.Position;
            if (hitInfo.GetHitDamage() != HitInfo.REMOVE_DAMAGE)
            {
                HitByExplosion = hitInfo.Type == HitInfo.DamageType.Explosion && OwnerBrain.OkToShoot;
                MissionManager.Instance.RegisterEnemyKill();
            }
        }

        hitTint = hitTint.Alive ?? OwnerBrain.Host.Below<TintChildMaterials>();
        if (hitInfo.AttackerIsPlayer() && OwnerBrain.OkToDamage)
            hitTint.Alive?.FlashMe(Colour.White);
        return false;
    }

    /// <summary>Chooses the fall, and turns the body to suit it.</summary>
    public int GetDeathAnim()
    {
        var falls = DeathAnims is [_, ..] ? DeathAnims : HitByExplosion ? BlownOverOnly : Falls;
        var fall = falls[deathAnim++ % falls.Count];
        if (DeathTime >= 0)
            return fall;

        DeathTime = 3;
        if (fall == OverTheLedge)
            RotateToTrigger();
        if (fall == BlownOver)
        {
            RotateToHitPoint();
            OwnerBrain.NormaliseCalcFrom = AIBrain.NormalisedCalc.FromFeet;
        }

        return fall;
    }

    void RotateToTrigger()
    {
        if (OwnerBrain.SpawnNode != null)
            OwnerBrain.Transform.Rotation = OwnerBrain.SpawnNode.Transform.Rotation;
    }

    void RotateToHitPoint()
    {
        if (KilledFrom is { } blast)
            OwnerBrain.Transform.Rotation = Quaternion.Euler(0, (blast - OwnerBrain.Transform.Position).Heading, 0);
    }
}

/// <summary>Holds the body where it fell, and lets it blink ever faster in its last second.</summary>
public sealed class ALM_Death(AIAction_Death death) : AIActionLogicMode(death)
{
    static readonly int AnimVar_BossDeadTrigger = Animator.Hash("BossDeadTrigger");
    static readonly int AnimVar_HitFloorTrigger = Animator.Hash("HitFloorTrigger");

    float fadeOutTime;
    float? floorHeight;
    Vector3 vWorldDeathPosition;

    EnemyBaseController? Fallen => OwnerBrain.OwnerEnemyController;

    public override void Begin(int previousMode)
    {
        floorHeight = OwnerBrain.SpawnNode.Alive?.Transform.Position.Y
            ?? OwnerBrain.OwnerBuilding.Alive?.Transform.Position.Y;
        vWorldDeathPosition = OwnerBrain.Transform.Position;
        OwnerBrain.Host.SetLayer((int)Layers.User_Bullet_PassThrough, below: true);
        OwnerBrain.OkToShoot = false;
        OwnerBrain.DisableTargetMarkers();
        if (OwnerBrain.SpawnNode.Alive is EnemyBaseSpawn spawn)
            spawn.OnSpawnedEnemyDestroyed();
        if (!death.DelayDeathMessage)
            Fallen.Alive?.SignalActionSceneOnDeath();
        OwnerBrain.OwnerBuilding.Alive?.OnEnemyDeath(Fallen);

        var fall = death.GetDeathAnim();
        OwnerBrain.OwnerAnim.Alive?.SetTrigger(
            death.ForceBossDeath ? AnimVar_BossDeadTrigger : AIAction_Death.AnimVar_DeadTrigger);
        OwnerBrain.OwnerAnim.Alive?.SetFloat(AIAction_Death.AnimID_Death, fall);
        Fallen.Alive?.DetachWeapon(death.WeaponDrop);
        fadeOutTime = death.DeathTime;
        AIAction_Death.Cry(OwnerBrain, "NSV/NME_Die");
    }

    public override void Update()
    {
        var height = death.DropToFloor ? OwnerBrain.Transform.Position.Y : vWorldDeathPosition.Y;
        if (death.DropToFloor && floorHeight is { } floor)
        {
            if (height - floor < 0.2f)
                OwnerBrain.OwnerAnim.Alive?.SetTrigger(AnimVar_HitFloorTrigger);
            height = Maths.Lerp(height, floor, 0.4f);
        }

        OwnerBrain.Transform.Position = vWorldDeathPosition with { Y = height };
        Fallen.Alive?.HealthComponent.Alive?.ClearHealthBar();
        if (fadeOutTime <= 0)
            return;

        fadeOutTime -= Clock.Delta;
        if (fadeOutTime <= 0)
            death.LogicController.SetLogicMode((int)AIBrainManager.ActionModes.Inactive);
        else if (fadeOutTime < 1)
            OwnerBrain.SetRender(MathF.Sin(20 / fadeOutTime) > 1 - 2 * fadeOutTime, bForce: false);
    }

    public override void End(int nextMode)
    {
        if (death.DelayDeathMessage)
            Fallen.Alive?.SignalActionSceneOnDeath();
        OwnerBrain.HandleRemoval();
    }
}
