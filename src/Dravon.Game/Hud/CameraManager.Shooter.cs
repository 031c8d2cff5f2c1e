namespace Dravon;

// Where the camera stands while a building is fought.
public sealed partial class CameraManager
{
    const float ShooterFOV = 32;

    /// <summary>The pose in which this building will be fought; false if the route does not stop for it.</summary>
    public bool GetBuildingCameraSettings(BuildingController building, out CameraSettings settings)
    {
        settings = default;
        var card = MissionManager.GetIslandCards()?.Card(building.BuildingCardMetaID);
        var stop = LevelBuilder.Instance.RouteSections?.Find(
            section => section.AttackInfo is [var first, ..] && first.BuildingLocation == card?.Location);
        if (stop == null)
            return false;

        var stand = stop.AttackInfo[0].Positioner;
        var (pos, target) = (stand.Pos, (stand.Pos + stand.Target) / 2);
        var (posOffset, targetOffset) = ShooterOffsets(building.GetCameraViewType());
        ApplyCameraOffset(ref pos, ref target, posOffset, targetOffset);
        settings = new CameraSettings
        {
            Pos = pos,
            Target = target,
            Rot = Quaternion.Look(target - pos),
            Fov = ShooterFOV,
            Initialised = true,
            Valid = true,
        };
        return true;
    }

    /// <summary>The offsets count right, up and ahead, as the pose looked over the ground before them.</summary>
    public static void ApplyCameraOffset(ref Vector3 pos, ref Vector3 target, Vector3 posOffset, Vector3 targetOffset)
    {
        var frame = Quaternion.Look((target - pos).Flat);
        pos += frame * posOffset;
        target += frame * targetOffset;
    }

    /// <summary>For the window's 9:16.</summary>
    static (Vector3 Pos, Vector3 Target) ShooterOffsets(ShooterCamMode framing) => framing switch
    {
        ShooterCamMode.TopDown => (new(0, 25, -13.5f), new(0, 3, -3)),
        ShooterCamMode.Shallow => (new(0, 10, -30), new(0, 3, 0)),
        ShooterCamMode.TopDown1HEX => (new(0, 25, -6.5f), new(0, 3, 1.5f)),
        ShooterCamMode.VehicleAir => (new(0, 22.5f, -21), new(0, 6, -3.5f)),
        ShooterCamMode.VehicleGround => (new(0, 15, -20), new(0, 2.5f, -4)),
    };
}
