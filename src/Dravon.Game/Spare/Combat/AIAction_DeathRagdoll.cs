/*
 * Prepares a ragdoll once the weapon is on, then waits for the base class to give a positive death
 * weight. The first such evaluation chooses between an explosion force and the death animation,
 * and a flag keeps that choice from being made twice. An animation event named "release" can let
 * the ragdoll go later.
 */
namespace Dravon;

/// <summary>A death at which, as the spawn node and chance decide, physics throws the body about.</summary>
public sealed class AIAction_DeathRagdoll : AIAction_Death
{
    /// <summary>
    /// ForceAnimation wins if both are set.
    /// </summary>
    public bool ForceRagdoll, ForceAnimation;

    CharacterExplodeRagdoll? ragdoll;
    bool ragdollDeathActivated;

    public override string ActionTokenName => "deathragdoll";

    public override void PostWeaponAdd()
    {
        ragdoll = OwnerBrain.Host.GetOrAdd<CharacterExplodeRagdoll>();
        ragdoll.CharacterExplodeAnim = Anim;
        ragdoll.InitRagdoll();
        // Leaves the animator running after the ragdoll's setup, since the character is still
        // alive.
        Anim.Alive?.Enabled = true;
    }

    public override int EvaluateWeight()
    {
        var weight = base.EvaluateWeight();
        // The weight is passed on unchanged; evaluating it has the side effect below only at the
        // first positive value.
        if (weight <= 0 || ragdollDeathActivated)
            return weight;

        ragdollDeathActivated = true;
        if (WantsRagdoll() && !ForceAnimation)
        {
            // The blast starts one unit ahead, along the body's forward axis, of where the kill
            // came from, or of the body itself if that is unknown. An explosion raises the lower
            // bound from 700 to 900 and doubles the last factor.
            ragdoll.Alive?.ApplyWorldExplosion(
                (KilledFrom ?? OwnerBrain.Transform.Position) + OwnerBrain.Transform.Forward,
                Rng.Range(HitByExplosion ? 900f : 700, 1000),
                Rng.Range(0.5f, 1) * (HitByExplosion ? 2 : 1));
        }
        else
        {
            ragdoll.Alive?.BeginDeathAnim();
        }

        return weight;
    }

    public override void OnAnimEvent_AIBrainHandler(string s)
    {
        if (s == "release")
            ragdoll.Alive?.ReleaseRagdoll();
    }

    /// <summary>
    /// A character without an EnemyBaseSpawn node gets the ragdoll; CanRagdoll gives it 90 times in
    /// 100 after an explosion, otherwise 50.
    /// </summary>
    bool WantsRagdoll() =>
        ForceRagdoll || OwnerBrain.SpawnNode.Alive is not EnemyBaseSpawn spawn || spawn.Ragdoll switch
        {
            EnemyBaseSpawn.RagdollMode.NoRagdoll => false,
            EnemyBaseSpawn.RagdollMode.CanRagdoll => Rng.Range(0, 100) < (HitByExplosion ? 90 : 50),
            EnemyBaseSpawn.RagdollMode.AlwaysRagdoll => true,
        };
}
