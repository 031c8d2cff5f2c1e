namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>
    /// Looks at the stage from one of the scene's named places, and eases to the next. It comes close to a member who
    /// cheers, and shakes.
    /// </summary>
    protected sealed class StageCamera
    {
        public const string NormalCameraName = "NormalCameraPos", TestFireCameraName = "TestFireCameraPos";
        public const string PickSquadCameraName = "PickSquadCameraPos";

        const string ZoomedCameraName = "ZoomedCameraPos";
        const int StageLayers = 1 << (int)Layers.Water | 1 << (int)Layers.User_UI3D;
        const int TestFireLayers =
            StageLayers | 1 << (int)Layers.User_Projectile | 1 << (int)Layers.User_Bullet_PassThrough;
        const float CameraEase = 5, CloseUpSeconds = 1, ShakeSeconds = 1.5f;

        readonly CamShake shakeController = new();
        readonly Dictionary<string, Transform> cameraTargets;
        readonly Camera characterCamera;
        Vector3 lerpPosition;
        double closeUpEnd;

        public StageCamera(SceneObject scene)
        {
            string[] names = [NormalCameraName, ZoomedCameraName, TestFireCameraName, PickSquadCameraName];
            cameraTargets = names.ToDictionary(name => name, name => scene.Need(name).Transform);
            characterCamera = scene.Need<Camera>("CharacterCamera");
        }

        /// <summary>The place that it eases to.</summary>
        public string CurrentCameraTarget { get; set; } = NormalCameraName;

        /// <summary>It stays close to a cheering member for a moment.</summary>
        public bool IsCloseUp => Clock.Now < closeUpEnd;

        public void CutTo(string cameraName)
        {
            (CurrentCameraTarget, closeUpEnd) = (cameraName, 0);
            var (eye, target) = (characterCamera.Transform, cameraTargets[cameraName]);
            eye.Position = lerpPosition = target.Position;
            eye.Rotation = target.Rotation;
        }

        public void ShowShots(bool shown) => characterCamera.CullingMask = shown ? TestFireLayers : StageLayers;

        public void ShowCheer(float shake)
        {
            (CurrentCameraTarget, closeUpEnd) = (ZoomedCameraName, Clock.Now + CloseUpSeconds);
            shakeController.ActivateShake(ShakeSeconds, shake);
            shakeController.ShakeHold = 0;
        }

        public void ResetShake() => shakeController.ResetShake();

        public void Update()
        {
            var (eye, target) = (characterCamera.Transform, cameraTargets[CurrentCameraTarget]);
            var share = MathF.Min(CameraEase * Clock.Delta, 1);
            eye.Position = lerpPosition = Vector3.Lerp(lerpPosition, target.Position, share);
            eye.Rotation = Quaternion.Slerp(eye.Rotation, target.Rotation, share);
            if (shakeController.UpdateShake())
                eye.Position += shakeController.ShakeOffset * characterCamera.OrthographicSize;
        }
    }
}
