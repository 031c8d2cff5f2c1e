namespace Dravon;

/// <summary>Rocks a car on its springs when it is shot. It sleeps whenever it has come to rest.</summary>
public sealed class CarWobble : Script
{
    const float RestingForce = 0.0001f;

    public float DampeningForce = 1.2f, ReboundForce = 12, HitForce = 0.5f;

    /// <summary>How much chance bends the direction of a hit.</summary>
    public float Wobble = 0.1f;

    /// <summary>Keeps it from tipping to the front and the back.</summary>
    public bool LockZaxis;

    /// <summary>Keeps it from tipping to its sides.</summary>
    public bool LockXaxis;

    public bool Localrotation;
    [RefersTo(NameKind.Sound)] public string AudioPlayOnHit = "";
    public bool WobbleActive = true;

    /// <summary>Only their shots move it.</summary>
    public Weapon.OwnerType WobbleOnType = Weapon.OwnerType.PlayerHuman;

    WobbleSpring spring;
    float currentYRot;

    public Vector2 RotationForce => spring.RotationForce;

    protected override void OnStarted()
    {
        var angles = Localrotation ? Transform.LocalEulerAngles : Transform.EulerAngles;
        (spring, currentYRot) = (new WobbleSpring(angles.XZ), angles.Y);
        if (Get<Body>() != null)
            return;

        var body = Host.Add<Body>();
        (body.IsKinematic, body.UseGravity) = (true, false);
    }

    protected override void OnStep()
    {
        if (spring.RotationForce.Length() < RestingForce)
        {
            Enabled = false;
            return;
        }

        spring.Advance(ReboundForce, DampeningForce);
        if (LockZaxis)
            spring.CurrentRot.X = spring.InitialRot.X;
        if (LockXaxis)
            spring.CurrentRot.Y = spring.InitialRot.Y;

        var rotation = Quaternion.Euler(spring.CurrentRot.X, currentYRot, spring.CurrentRot.Y);
        if (Localrotation)
            Transform.LocalRotation = rotation;
        else
            Transform.Rotation = rotation;
    }

    [Callable]
    public void WobbleCar(HitInfo hit)
    {
        if (!WobbleActive || hit.AttackingObject.Alive is not Projectile shot || shot.OwnerType != WobbleOnType)
            return;

        spring.Push(shot.Transform.Forward, Transform.EulerAngles.Y, HitForce, Wobble);
        Enabled = true;
        if (AudioPlayOnHit.Length > 0)
            Audio.Post(AudioPlayOnHit, Host);
    }
}
