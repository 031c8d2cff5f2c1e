namespace Dravon;

/// <summary>The camera travels to the next stop of the route, and there the squad runs into the picture.</summary>
public sealed class GameMode_SectionTransition(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    /// <summary>Ways of these lengths take the least and the most time.</summary>
    const float ShortWay = 15, LongWay = 90;

    /// <summary>The part of its time in which the camera gathers speed, and again that in which it slows down.</summary>
    const float Ramp = 0.25f;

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

        // The guides' words were spoken over the view of the first fight.
        var arrived = previousMode == (int)DravonGameController.GameMode.Tutorial
            && CameraManager.GetMode() == CameraManager.CameraMode.Shooter;
        travelTime = arrived ? 0 : CalmTime(TravelTime(GameCtrl.CameraRouteHandler.GetSectionPathLength()));
        SetProgress(0);
        GameCtrl.SetSquadRunOn(active: false, offCamera: false);

        squadRunOnOffCamera = !GameCtrl.IsCurrentRouteSectionAtPier(out var next) || next == null;
        if (arrived)
            CameraManager.ResetMode(CameraManager.CameraMode.Shooter); // while it settles, the squad runs into the picture
        else if (squadRunOnOffCamera)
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

    /// <summary>Even speed between two ramps: at its fastest it is a third faster than on average, and not twice as fast.</summary>
    static float Cruise(float time) => time switch
    {
        < Ramp => time * time / (2 * Ramp * (1 - Ramp)),
        > 1 - Ramp => 1 - Cruise(1 - time),
        _ => (time - Ramp / 2) / (1 - Ramp),
    };

    void SetProgress(float linear)
    {
        GameCtrl.SetRouteProgressCameraLinear(linear);
        GameCtrl.SetRouteProgressCamera(Cruise(linear));
    }
}
