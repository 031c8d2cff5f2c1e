namespace Dravon;

/// <summary>Shakes the bones of a gun that is hit. Its rig steps it.</summary>
public sealed class TurretHitReact : Script
{
    /// <summary>Part of the names of the bones that shake, for when none are listed.</summary>
    public string WobbleBoneName = "wobble";

    public List<WobbleBone> WobbleBones = [];
    public float DampeningForce = 1.2f, ReboundForce = 12, HitForce = 0.5f;

    /// <summary>How much chance bends the direction of a hit.</summary>
    public float Wobble = 0.1f;

    WobbleSpring spring;

    /// <summary>The bones show this, the spring's speed, and not its position.</summary>
    public Vector2 RotationForce => spring.RotationForce;

    protected override void OnStarted()
    {
        spring = new WobbleSpring(Transform.LocalEulerAngles.XZ);
        ProcessWobbleList();
        foreach (var bone in WobbleBones)
            bone.SetInitialRot();
    }

    public void ApplyHit(Vector3 direction) => spring.Push(direction, Transform.EulerAngles.Y, HitForce, Wobble);

    public void UpdateHitReact()
    {
        spring.Advance(ReboundForce, DampeningForce);
        foreach (var bone in WobbleBones)
        {
            if (bone.IsAnimBone)
                bone.SetInitialRot();
            bone.UpdateWobble(spring.RotationForce);
        }
    }

    public void ProcessWobbleList()
    {
        if (WobbleBones.Count == 0)
            WobbleBones.AddRange(Host.PartsNamed(WobbleBoneName).Select(bone => new WobbleBone { WobbleTransform = bone }));
    }
}
