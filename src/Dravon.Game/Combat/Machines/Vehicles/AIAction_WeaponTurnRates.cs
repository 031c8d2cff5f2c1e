namespace Dravon;

/// <summary>Lets rigs turn as fast as the patterns of their weapons say.</summary>
/// <remarks>"vehicleweapons" beside it needs updateTurnRates=false, or has the last word.</remarks>
public sealed class AIAction_WeaponTurnRates : MachineAction
{
    readonly List<ArmedRig> rigs = [];
    bool hasSetupVehicleWeapons;

    public override string ActionTokenName => "weaponturnrates";

    public override int EvaluateWeight()
    {
        if (!FightIsOn)
        {
            hasSetupVehicleWeapons = false;
            return 0;
        }

        if (!hasSetupVehicleWeapons)
        {
            SetupVehicleWeapons();
            return ActionWeights.BACKGROUND;
        }

        foreach (var rig in rigs)
            rig.UpdateTurnRates();
        return ActionWeights.BACKGROUND;
    }

    /// <summary>It is done anew until every rig has a weapon.</summary>
    void SetupVehicleWeapons()
    {
        rigs.Clear();
        foreach (var rig in OwnerBrain.Host.AllBelow<VehicleWeapon>())
            rigs.Add(new ArmedRig(rig, (rig.PitchObject.Alive ?? rig.Transform).Host.Below<WeaponProjectile>()));
        hasSetupVehicleWeapons = rigs.TrueForAll(static rig => rig.Weapon != null);
    }
}
