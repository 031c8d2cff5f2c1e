using static Dravon.DravonGameController;

namespace Dravon;

/// <summary>The squad fights one building. Only the fall of the headquarters wins the mission.</summary>
public sealed class GameMode_SectionPlay(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    const float CameraCatchUpRate = 2;

    BuildingController? hqBuilding;

    public override void Begin(int previousMode)
    {
        GameCtrl.ActivateAttack();
        SquadSkillManager.Instance.OnNewCoverPoint();
        MissionManager.Instance.OnNewCoverPoint();
        LevelBuilder.Instance.GetGridCellByBuildingCategory(
            BuildingCardDefinition.BuildingSubTypeHomeBase, MissionManager.GetIslandCards(), out var cell, out _);
        hqBuilding = cell.Alive?.BuildingController;
        SquadSkillManager.Instance.UpdateSkillEffects();
    }

    public override void Update()
    {
        GameCtrl.SetRouteProgressCamera(GameCtrl.GetRouteProgressCamera() + CameraCatchUpRate * Clock.Delta);

        // The headquarters takes seconds to fall, in which neither the clock nor a last loss undoes the victory.
        if (!GameCtrl.IsRaidDecided && FinishIfSquadIsDead())
            return;

        if (hqBuilding != null && hqBuilding.Destroyed)
            Finish(LevelController.LevelExitReason.MissionComplete);
        else if (GameCtrl.GetActiveBuilding(nullIfDestroyed: true).Alive is { } building)
            Fight(building);
        else
            MoveOn();
    }

    public override void End(int nextMode)
    {
        hqBuilding = null;
        HUD_UI2D.HideOnboarding(keepOff: true);
        Projectile.DestroyAllProjectiles(false);
    }

    void Fight(BuildingController building)
    {
        if (building.IsBuildingDead())
        {
            HUD_UI2D.HideOnboarding(keepOff: true);

            // The camera steps back, and the building waits for that before it falls.
            if (building != hqBuilding)
            {
                Projectile.DestroyAllProjectiles(true);
                CameraManager.SetMode(CameraManager.CameraMode.FollowRoute);
            }
        }

        building.UpdateTroopBoosts();
        if (!GameCtrl.IsRaidDecided)
            MissionManager.UpdateLevelTimer();
    }

    void MoveOn()
    {
        if (GameCtrl.SectionFinished())
        {
            GameCtrl.StepRouteSection();
            GameCtrl.SetMode(GameMode.SectionTransition);
        }
        else
        {
            GameCtrl.StepRouteSectionAttackIndex();
            GameCtrl.SetMode(GameMode.SectionAttackTransition);
        }
    }
}
