using static Dravon.LevelController;

namespace Dravon;

/// <summary>One mode of the <see cref="DravonGameController"/>.</summary>
public abstract class GameLogicMode(DravonGameController gameCtrl) : LogicMode
{
    /// <summary>Degrees and metres a second, on average. A picture that whips past faster makes some people sick.</summary>
    const float CalmTurn = 75, CalmSpeed = 36;

    protected DravonGameController GameCtrl => gameCtrl;

    protected static void ViewFight(BuildingController? building)
    {
        if (building != null)
            CameraManager.Instance.ShooterCameraMode = building.GetCameraViewType();
        CameraManager.SetMode(CameraManager.CameraMode.Shooter);
    }

    protected static void PlayFromStart(string music)
    {
        Audio.Post(music, action: AudioAction.ResetSequence);
        Audio.Post(music);
    }

    /// <summary>The time for the way to the next building, or more if the camera has far to turn or to fly.</summary>
    protected float CalmTime(float time)
    {
        var route = gameCtrl.CameraRouteHandler;
        return MathF.Max(time, MathF.Max(route.GetSectionTurn() / CalmTurn, route.GetSectionPathLength() / CalmSpeed));
    }

    /// <summary>Gives the building that is next its full strength.</summary>
    protected BuildingController? BoostSectionBuilding()
    {
        var building = gameCtrl.GetSectionBuilding(destroyedCheck: true);
        building.Alive?.ApplyBoosts();
        building.Alive?.SetBoostEffects();
        return building;
    }

    /// <summary>Turns camera, music and HUD to the building that is next.</summary>
    protected void PresentSectionBuilding()
    {
        if (gameCtrl.GetSectionBuilding(destroyedCheck: true).Alive is not { } building)
            return;

        ViewFight(building);
        if (building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeHomeBase)
        {
            PlayFromStart("Music/Mission_FinalStage");
            Audio.Post("Music/Mission", action: AudioAction.Stop);
        }

        if (building.ActiveCard?.IsEmptyVehicleBunker() == false)
            HUD_UI2D.ShowNextStage(building);
    }

    protected void Finish(LevelExitReason reason)
    {
        gameCtrl.SetMode(DravonGameController.GameMode.Complete);
        EndLevel(reason);
    }

    /// <returns>Whether it has ended the level.</returns>
    protected bool FinishIfSquadIsDead()
    {
        if (!SquadController.Instance.IsSquadDead(healthCheck: false))
            return false;

        Finish(LevelExitReason.MissionFail_squadDead);
        return true;
    }
}

/// <summary>No fight is going on, or its time has run out.</summary>
public sealed class GameMode_None(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    public override void Begin(int previousMode)
    {
        if (DravonHUDController.ValidInstance)
            DravonHUDController.SetMode(DravonHUDController.HUDMode.None);
    }
}

/// <summary>The fight is decided, and the level's own modes take over.</summary>
public sealed class GameMode_Complete(DravonGameController gameCtrl) : GameLogicMode(gameCtrl);

/// <summary>The front end has the screen.</summary>
public sealed class GameMode_Editor(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    const float ShadowDistance = 150;

    public override void Begin(int previousMode) => Quality.ShadowDistance = ShadowDistance;
}
