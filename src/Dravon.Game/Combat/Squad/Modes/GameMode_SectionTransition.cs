namespace Dravon;

/// <summary>The camera travels to the next stop of the route, and there the squad runs into the picture.</summary>
public sealed class GameMode_SectionTransition(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    /// <summary>Ways of these lengths take the least and the most time.</summary>
    const float ShortWay = 15, LongWay = 90;

    float travelTime;
    bool squadRunOnOffCamera;

    public static float TravelTime(float pathLength)
    {
        var tunables = MetaConstsManager.MetaConsts;
        return pathLength > 0
            ? Maths.Lerp(
                tunables.FollowRouteMinTime, tunables.FollowRouteMaxTime,
                Maths.InverseLerp(ShortWay, LongWay, pathLength))
            : 1;
    }

    public override void Begin(int previousMode)
    {
        var building = BoostSectionBuilding();

        travelTime = TravelTime(GameCtrl.CameraRouteHandler.GetSectionPathLength());
        SetProgress(0);
        GameCtrl.SetSquadRunOn(active: false, offCamera: false);

        squadRunOnOffCamera = !GameCtrl.IsCurrentRouteSectionAtPier(out var next) || next == null;
        if (squadRunOnOffCamera)
            CameraManager.SetMode(CameraManager.CameraMode.FollowRoute);
        else
            ViewFight(building);
        SquadSkillManager.Instance.UpdateSkillEffects();
    }

    public override void Update()
    {
        var arrived = ModeTime >= travelTime;
        SetProgress(arrived ? 1 : ModeTime / travelTime);
        if (arrived)
        {
            PresentSectionBuilding();
            GameCtrl.SetSquadRunOn(active: true, squadRunOnOffCamera);
            GameCtrl.SetMode(DravonGameController.GameMode.SectionPlay);
        }

        MissionManager.UpdateLevelTimer();
    }

    void SetProgress(float linear)
    {
        GameCtrl.SetRouteProgressCameraLinear(linear);
        GameCtrl.SetRouteProgressCamera(EasingFunctions.QuadEaseInOut(linear, 0, 1, 1));
    }
}
