namespace Dravon;

/// <summary>Keeps its object where the squad is on the route, and after a victory where its leader stands.</summary>
public sealed class SquadTracker : Script
{
    protected override void OnLateStep()
    {
        if (!DravonGameController.ValidInstance)
            return;

        if (LevelController.LevelExiting && LevelController.CurrentMode == LevelController.Mode.MissionComplete
            && SquadController.Instance.GetActiveSquadMember().Alive is { } leader)
            (Transform.Position, Transform.Rotation) = (leader.Transform.Position, leader.Transform.Rotation);
        else if (DravonGameController.Instance.CameraRouteHandler.GetRouteLocationFromSection(out var location))
            (Transform.Position, Transform.Rotation) =
                (location.Pos, Quaternion.Euler(0, location.Yaw * Maths.RadToDeg, 0));
    }
}
