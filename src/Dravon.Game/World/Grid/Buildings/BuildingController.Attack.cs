using static Dravon.CameraManager;

namespace Dravon;

public sealed partial class BuildingController
{
    const float LookAtRadius = 4;

    /// <summary>A straight wall is attacked from this far to one side of its middle.</summary>
    const float WallFlankDegrees = 30;

    public ShooterCamMode CameraViewType;

    ShooterCamMode vehicleMode = ShooterCamMode.VehicleAir;

    /// <summary>The anchors of the turrets that reach this building.</summary>
    public List<GridLocation> GetAttackingCells(IEnumerable<MetaCard> allBuildingCards, IslandCards islandCards) =>
        islandCards.Card(BuildingCardMetaID)?.GetAttackingCells(allBuildingCards) ?? [];

    public ShooterCamMode GetCameraViewType()
    {
        // Its fall ends the raid, and is seen from far enough away to show all of it. Until then it is never seen from
        // above, hired troops or not: they would stand at the top of the picture, under the list of the loot.
        if (IsHeadquarters)
            return HasBegunToFall ? ShooterCamMode.Shallow : CameraViewType;

        return CameraViewType switch
        {
            ShooterCamMode.VehicleAir or ShooterCamMode.VehicleGround => vehicleMode,
            ShooterCamMode.TopDown when GetBuildingHexCount() == 1 => ShooterCamMode.TopDown1HEX,
            _ => CameraViewType,
        };
    }

    /// <returns>False without a focal point.</returns>
    public bool GetLookAtTargetInfo(out Vector3 position, out float radius, out int id)
    {
        (position, radius, id) = FocalPointObject == null
            ? default
            : (FocalPointOriginal, LookAtRadius, FocalPointObject.Id);
        return FocalPointObject != null;
    }

    /// <summary>Replaces the caller's stand point by the building's own, if it has one.</summary>
    /// <param name="heading">In radians.</param>
    public bool GetSquadPositionerInfo(ref Vector3 position, ref float heading, ref Vector3 direction)
    {
        if (SquadPositioner == null)
            return false;

        position = SquadPositioner.Transform.Position;
        direction = SquadPositioner.Transform.Forward.Flat.Normalized;
        heading = SquadPositioner.Transform.EulerAngles.Y * Maths.DegToRad;
        if (mainIntactObj == null
            || Array.Find(WallPieces(), piece => piece.Neighbour == 0).Alive is not { Host.Active: true })
            return true;

        var flank = Quaternion.Euler(0, Rand.RandomInt(2) == 1 ? -WallFlankDegrees : WallFlankDegrees, 0);
        var pivot = mainIntactObj.Transform.Position;
        position = pivot + flank * (position - pivot);
        direction = flank * direction;
        heading = direction.Heading * Maths.DegToRad;
        return true;
    }

    public float GetNearestSquadDistanceToBuilding() =>
        SquadController.Instance.DistanceToNearest((mainIntactObj.Alive ?? Host).Transform.Position);

    public int GetBuildingHexCount() =>
        GetBuildingCardDefinition() is { } definition ? definition.Layout?.Length ?? 1 : 0;
}
