namespace Dravon;

/// <summary>A guard arrives in a flash of his colour.</summary>
public sealed class AI_ActionTeleportSpawn : AIAction
{
    static readonly int AnimVar_BumpStart = Animator.Hash("BumpStart");

    float exittimer;
    bool spawnTeleportEffect;

    public override string ActionTokenName => "teleport";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (exittimer, spawnTeleportEffect) = (0.05f, true);
    }

    public override bool RemoveActionOnDeactivate() => true;

    public override void PostWeaponAdd()
    {
        OwnerBrain.Host.SetLayer((int)Layers.User_Enemy, below: true);
        foreach (var weapon in Weapons)
            weapon.Alive?.Host.SetLayer((int)Layers.User_Bullet_PassThrough, below: true);

        var crouches = OwnerBrain.SpawnNode.Alive is EnemyBaseSpawn spawn && spawn.Crouch switch
        {
            EnemyBaseSpawn.CrouchState.NoCrouch => false,
            EnemyBaseSpawn.CrouchState.CanCrouch => Rng.Range(0, 100) < 50,
            EnemyBaseSpawn.CrouchState.AlwaysCrouch => true,
        };
        Anim.Alive?.SetFloat(AIAction_Fire.AnimID_CrouchFire, crouches ? 1 : 0);
        Anim.Alive?.SetTrigger(AnimVar_BumpStart);
        OwnerBrain.Host.Below<TintChildMaterials>().Alive?.IsActiveTarget = true;
    }

    public override int EvaluateWeight() => (exittimer -= Clock.Delta) > 0 ? ActionWeights.INTRO : ActionWeights.NEVER;

    public override void BrainLateUpdate()
    {
        if (spawnTeleportEffect)
            OwnerBrain.ShowEffect("VFXSpawn", OwnerBrain.Element);
        spawnTeleportEffect = false;
    }
}
