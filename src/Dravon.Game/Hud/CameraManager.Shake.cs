namespace Dravon;

// Shakes and the sway of travel. Both are put on after the pose, and taken off when the picture is drawn.
public sealed partial class CameraManager
{
    public enum Weapon
    {
        SMG,
        Shotgun,
        Sniper,
    }

    const float RecoilDuration = 0.5f;
    const float ShakeRotToPosScalar = 0.3f;
    const float MotionShakeHold = 0.4f, MotionShakeScale = 0.4f;

    /// <summary>The widths of the sway's pitch, yaw and roll.</summary>
    static readonly Vector3 MotionShakeMagnitude = new(8, 8, 16);

    float motionShakeTimer;
    Vector3 motionShake, motionShakeTarget;

    public CamShake HitShake { get; } = new();

    public CamShake RecoilShake { get; } = new();

    /// <summary>Replaces the shake that runs. Both numbers are factors: 1 and 1 is a plain hit.</summary>
    public static void SetShake(float duration, float magnitude) =>
        Instance.HitShake.ActivateShake(duration, magnitude);

    /// <inheritdoc cref="SetShake"/>
    public static void TakeExplosion(float duration, float magnitude) => SetShake(duration, magnitude);

    /// <summary>The member whom the player controls is hit.</summary>
    public static void TakeHit(HitInfo hit)
    {
        if (hit.Type == HitInfo.DamageType.Explosion)
            SetShake(1.5f, 2);
        else
            SetShake(1, 1);
    }

    public static void Recoil(Weapon weapon) =>
        Instance.RecoilShake.ActivateShake(RecoilDuration, weapon == Weapon.Sniper ? 0.25f : 0.75f);

    /// <summary>The weight of the sway along a way: 0 at both ends, 1 in the middle half.</summary>
    public static float DerivativeWarpTime(float x) => MathF.Min(1, 4 * MathF.Min(x, 1 - x));

    public void ResetShake()
    {
        HitShake.ResetShake();
        RecoilShake.ResetShake();
    }

    public void ApplyCameraSettingsShake(Camera camera)
    {
        UpdateShake(camera);
        if (DravonGameController.ValidInstance && Combat.GetMode() == DravonGameController.GameMode.SectionTransition
            && !Combat.IsCurrentRouteSectionAtPier(out _))
            AddMotion(camera, DerivativeWarpTime(Combat.GetRouteProgressCamera()));
    }

    public void UpdateShake(Camera camera)
    {
        // A narrow view magnifies every move, so it gets less of them.
        var fov = camera.FieldOfView;
        var scale = fov < 60 ? Maths.Lerp(0.75f, 1, (fov - 15) / 45) : Maths.Lerp(1, 1.5f, (fov - 60) / 15);
        var offset = (Advance(HitShake) + Advance(RecoilShake)) * scale * ShakeRotToPosScalar;
        HitShake.VShake = camera.Transform.Right * offset.X + camera.Transform.Up * offset.Y;
        ApplyShakeToCamera(camera);

        static Vector3 Advance(CamShake shake) => shake.UpdateShake() ? shake.ShakeOffset : Vector3.Zero;
    }

    public void ApplyShakeToCamera(Camera camera) => camera.Transform.Position += HitShake.VShake;

    public void AddMotion(Camera camera, float damp)
    {
        if (damp <= 0)
            return;

        if (motionShakeTimer <= 0)
            (motionShakeTimer, motionShakeTarget) = (MotionShakeHold, CamShake.RandomWithin(MotionShakeMagnitude));

        camera.Transform.Turn(motionShake * MotionShakeScale * damp);
        motionShake = Vector3.LerpClamped(motionShake, motionShakeTarget, MotionShakeHold - motionShakeTimer);
        motionShakeTimer -= 2 * Clock.Delta;
    }
}
