/*
 * Fires a mech's rigless guns by turning their transforms in code. While the mech rises,
 * EvaluateWeight looks for loose weapons, and TakeOver moves each to a latch, hooks its events and
 * records it in latched. AdjustAim then turns whatever is in that list, and firing is on only
 * while the mech strafes. Latching has to happen during the rise, because nothing here looks for
 * weapons in any other state.
 */
namespace Dravon;

/// <summary>For a mech whose weapons have no rigs: it takes each as it is, and turns it towards the squad itself.</summary>
public sealed class AIAction_MechBossFire : AIAction_Fire2
{
    static readonly string[] ColourCodes = ["RED", "GRN", "BLU", "PUR", "YEL"];

    /// <summary>How far from the leader what it throws may come down.</summary>
    public float MortarAcc = 2;

    /// <summary>How far above the target a weapon aims: a red, a green, a blue, a purple and a yellow one.</summary>
    public List<float> WeaponOffsets = [0, 20, 0, 20, 20];

    readonly List<(Transform Weapon, float AimHighOffset)> latched = [];
    Vector3? vCurrentTargetPosition;
    Vector3 vTargetVel;

    public override string ActionTokenName => "mechbossfire";

    bool Strafes => Mech.Strafing.Has(CurrentState);

    public override void InitialiseAction()
    {
        Delaymin = Delaymax = 0;
        base.InitialiseAction();
        EnableFiring(false);
        ProjectileHeightClamp = null;
    }

    public override int EvaluateWeight()
    {
        var fights = !OwnerBrain.IsDead && DravonGameController.Instance.GetMode() == DravonGameController.GameMode.SectionPlay;
        // An empty list keeps the search going through the rise; the first weapon latched ends it.
        if (fights && latched.Count == 0 && Mech.Spawning.Has(CurrentState))
            ReparentWeapons();

        EnableFiring(fights && Strafes);
        return fights && Strafes ? ActionWeights.BACKGROUND : 0;
    }

    /// <summary>
    /// Does nothing, since TakeOver subscribes to each weapon itself.
    /// </summary>
    protected override void RegisterWeaponFireCallbacks()
    {
    }

    protected override void AdjustAim()
    {
        // The first call starts at the target itself, and later ones trail behind it.
        var target = Vector3.SmoothDamp(vCurrentTargetPosition ?? VTargetPosition, VTargetPosition, ref vTargetVel, 0.5f);
        vCurrentTargetPosition = target;
        foreach (var (weapon, aimHighOffset) in latched)
        {
            // Outside the strafe a gun eases back to the pose of its latch. In the strafe, or
            // without an animator, it turns a quarter of the way to the raised target per call.
            weapon.Alive?.Rotation = Anim != null && !Strafes
                ? Quaternion.SlerpClamped(weapon.Rotation, weapon.Parent!.Rotation, 0.1f)
                : Quaternion.SlerpClamped(weapon.Rotation, Quaternion.Look(target + Vector3.Up * aimHighOffset - weapon.Position), 0.25f);
        }
    }

    void ReparentWeapons()
    {
        var latches = Mech.LatchPoints(OwnerBrain);
        foreach (var loose in Mech.LooseWeapons())
        {
            if (Mech.LatchFor(loose, latches, latched.Count) is not { } latch)
                continue;

            Mech.Adopt(loose);
            if (loose.Host.Below<WeaponProjectile>().Alive is { } weapon)
                TakeOver(weapon, latches[latch]!);
            loose.Host.Active = false;
        }

        if (latched.Count > 0)
            (OwnerBrain.FindAIAction("hit") as AIAction_Hit)?.UpdateFlashTintComponents();
    }

    void TakeOver(WeaponProjectile weapon, Transform latch)
    {
        Mech.Latch(weapon.Transform, latch);
        weapon.OnCreateProjectile += ProjectileCreatedCallback;
        weapon.OnCreateThrown += (_, firer) => Mech.AimThrow(firer, MortarAcc);
        Fighter.Alive?.ListWeapon(weapon);
        foreach (var marker in weapon.Host.AllBelow<TargetMarker>())
        {
            marker.BuildingOwner = OwnerBrain.OwnerBuilding;
            marker.SetOwnerObject(OwnerBrain.Host);
        }

        weapon.Host.Below<VehicleWeapon>().Alive?.Enabled = false;
        weapon.Host.GetOrAdd<HitInfoRedirector>().Target = OwnerBrain.Host;

        // A name without a code gives -1, which ElementAtOrDefault turns into an offset of 0. PUR
        // is index 3 and aims 20 higher, unless the name also contains Beam.
        var colour = Array.FindIndex(ColourCodes, weapon.Name.Contains);
        var isBeam = colour >= 0 && ColourCodes[colour] == "PUR" && weapon.Name.Contains("Beam");
        latched.Add((weapon.Transform, isBeam ? 0 : WeaponOffsets.ElementAtOrDefault(colour)));
    }
}
