namespace Dravon;

/// <summary>The camera of a mission and its modes.</summary>
public sealed partial class CameraManager : MonoSingletonAuto<CameraManager>
{
    /// <summary>The camera that shows the world.</summary>
    public static Camera? GetMainCamera() => Camera.Main;

    /// <summary>The shake that was last asked for.</summary>
    public (float Duration, float Magnitude) Shake { get; private set; }

    public void SetShake(float duration, float magnitude) => Shake = (duration, magnitude);

    public enum CameraMode
    {
        None,
        Editor,
        FollowRoute,
        Proxy,
        Shooter,
    }

    public enum ShooterCamMode
    {
        TopDown,
        Shallow,
        TopDown1HEX,
        VehicleAir,
        VehicleGround,
    }

    CameraMode mode;

    public bool CameraSettingsBlend => false;

    public bool ShooterCameraBlendActive => false;

    public CameraMode GetMode() => mode;

    public bool SetMode(CameraMode newMode)
    {
        mode = newMode;
        return true;
    }

    /// <summary>Where a camera stands, and how much it sees.</summary>
    public struct CameraSettings
    {
        public Vector3 Pos, Target;
        public Quaternion Rot;
        public float Fov;
        public bool Initialised, Valid;
    }

    public Camera? LevelCamera_gameView => Camera.Main;
}
