namespace Dravon;

// The stage's camera, which eases between named places, and the targets that sway before a test fire.
public partial class MenuMode_SquadMember
{
    protected const string PickSquadCameraName = "PickSquadCameraPos";

    const string NormalCameraName = "NormalCameraPos", ZoomedCameraName = "ZoomedCameraPos";
    const string TestFireCameraName = "TestFireCameraPos";
    const int StageLayers = 1 << (int)Layers.Water | 1 << (int)Layers.User_UI3D;
    const int TestFireLayers =
        StageLayers | 1 << (int)Layers.User_Projectile | 1 << (int)Layers.User_Bullet_PassThrough;
    const float CameraEase = 5;
    const float TargetMarkerSpeed = 4, TargetMarkerRadius = 2;

    readonly CamShake shakeController = new();
    Dictionary<string, Transform> cameraTargets = [];
    Camera characterCamera = null!;
    Transform targetMarkerRoot = null!;
    Vector3 lerpPosition;
    float targetMarkerTime;

    /// <summary>For so long the camera stays close to a cheering member.</summary>
    float levelUpTimeout;

    protected string CurrentCameraTarget { get; set; } = NormalCameraName;

    protected virtual void SetNormalCamera()
    {
        levelUpTimeout = MathF.Max(0, levelUpTimeout - Clock.Delta);
        if (levelUpTimeout == 0 && !IsFiring)
            CurrentCameraTarget = NormalCameraName;
    }

    protected void CutTo(string cameraName)
    {
        var target = cameraTargets[CurrentCameraTarget = cameraName];
        characterCamera.Transform.Position = lerpPosition = target.Position;
        characterCamera.Transform.Rotation = target.Rotation;
    }

    void BindCamera(SceneObject scene)
    {
        string[] names = [NormalCameraName, ZoomedCameraName, TestFireCameraName, PickSquadCameraName];
        cameraTargets = names.ToDictionary(name => name, name => scene.Need(name).Transform);
        characterCamera = scene.Need<Camera>("CharacterCamera");
        targetMarkerRoot = scene.Need("TargetMarkers").Transform;
    }

    void UpdateCamera()
    {
        SetNormalCamera();
        var (eye, target) = (characterCamera.Transform, cameraTargets[CurrentCameraTarget]);
        var share = MathF.Min(CameraEase * Clock.Delta, 1);
        eye.Position = lerpPosition = Vector3.Lerp(lerpPosition, target.Position, share);
        eye.Rotation = Quaternion.Slerp(eye.Rotation, target.Rotation, share);
        if (shakeController.UpdateShake())
            eye.Position += shakeController.ShakeOffset * characterCamera.OrthographicSize;
    }

    void UpdateTargetMarkers()
    {
        targetMarkerRoot.LocalPosition = Vector3.UnitX * MathF.Sin(targetMarkerTime) * TargetMarkerRadius;
        targetMarkerTime = (targetMarkerTime + Clock.Delta * TargetMarkerSpeed) % MathF.Tau;
    }
}
