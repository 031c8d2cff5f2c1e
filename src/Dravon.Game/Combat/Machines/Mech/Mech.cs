namespace Dravon;

/// <summary>What the actions of a mech agree on: the states of its animator, and where its weapons come from and go.</summary>
public static class Mech
{
    public const int LatchCount = 4;

    public static readonly StateSet Spawning = new("SPAWN", "SPAWNFIRSTFRAME"), Strafing = new("Strafe");

    static readonly string[] LatchNames = ["L_Turret", "R_Wrist_Prop", "R_Turret", "L_Wrist_Prop"];

    /// <returns>Null for each that the model lacks.</returns>
    public static Transform?[] LatchPoints(AIBrain mech) => Array.ConvertAll(LatchNames, name => mech.Host.Below(name).Alive?.Transform);

    /// <summary>The weapons that were spawned as enemies of their own, and that no mech has taken yet.</summary>
    public static List<EnemyBaseController> LooseWeapons() =>
        [.. EnemyManager.Instance.EnemyList.OfType<EnemyBaseController>().Where(enemy => enemy != null && enemy.Name.Contains("MECH_WEAPON"))];

    /// <summary>The weapon is an enemy no more: its own brain would carry it back to its spawn node.</summary>
    public static void Adopt(EnemyBaseController weapon)
    {
        weapon.SetRender(true);
        weapon.AiBrain.Alive?.Enabled = false; // it would still get this step
        weapon.DestroyBrain();
        weapon.Enabled = false;
        EnemyManager.RemoveFromEnemyList(weapon);
    }

    /// <summary>It takes the size of the mech.</summary>
    public static void Latch(Transform weapon, Transform latch)
    {
        CharController.Hold(weapon, latch);
        latch.Host.AtPath("CLAW").Alive?.Active = false;
    }

    /// <summary>The index of the latch that the weapon's spawn node asks for, or else <paramref name="taken"/>.</summary>
    /// <returns>Null, and the weapon is removed, if the mech has no place for it.</returns>
    public static int? LatchFor(EnemyBaseController weapon, Transform?[] latches, int taken)
    {
        var index = (weapon.SpawnNode.Alive as EnemyBrainSpawn).Alive?.SpawnIndex ?? taken;
        if (taken < LatchCount && latches.ElementAtOrDefault(index) != null)
            return index;

        Log.Error($"{weapon.Name} is left out: the mech has no free latch {index}");
        weapon.SetFlaggedForRemoval();
        weapon.UpdateRemovalCheck();
        return null;
    }

    /// <summary>What it throws comes down somewhere around the squad's leader.</summary>
    public static void AimThrow(WeaponProjectile firer, float mortarAcc)
    {
        if (AIBrainManager.MainPlayer.Alive is { } leader)
            firer.UpdateTargetPosition(leader.Transform.Position + Rng.InSphere * mortarAcc);
    }
}

/// <summary>Switches a mech's weapon off as an enemy of its own: only the mech is to drive it.</summary>
public sealed class AIAction_MechWeapon : MachineAction
{
    bool reparentedWeapons;

    public override string ActionTokenName => "mechweapon";

    public override int EvaluateWeight() =>
        OwnerBrain.IsDead ? 0 : reparentedWeapons ? ActionWeights.FORCE_REMOVE : ActionWeights.BACKGROUND;

    public override void BrainAwakeUpdate() => ReparentWeapons();

    public void ReparentWeapons()
    {
        reparentedWeapons = true;
        OwnerBrain.Host.Active = false;
    }
}
