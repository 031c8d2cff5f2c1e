/*
 * Opens a mission: creates the squad, sends off the boat, sets camera, HUD, rendering and music,
 * and starts the level time. Begin does this setup once; Update then waits for the first move
 * while keeping the level timer going. MoveOff chooses the next mode by whether the current
 * section is already finished, and End refreshes the squad's controllers whichever mode follows.
 */
using static Dravon.DravonGameController;

namespace Dravon;

/// <summary>The squad lands, and the clock is set.</summary>
public sealed class GameMode_Start(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    const float SecondsBeforeFirstMove = 5;
    const float ShadowDistance = 50;
    const int MaxShaderDetail = 200;

    public override void Begin(int previousMode)
    {
        SquadController.Instance.CreateSquad();
        GameCtrl.InitRouteSection();
        LaunchBoat();

        CameraManager.ResetMode(DravonSettings.Instance.CameraMode);
        DravonHUDController.SetMode(DravonHUDController.HUDMode.Game);
        RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(
            LevelBuilder.Instance.GetRequiredRenderSettingsMode(), modeEditor: false);
        EnemyManager.ClearEnemyList();
        Quality.ShadowDistance = ShadowDistance;
        ShaderManager.Instance.SetGlobalMaximumLOD(MaxShaderDetail);

        SetLevelTime();
        Audio.Post("Music/AttackOpponent", action: AudioAction.Stop);
        PlayFromStart("Music/Mission");
        Audio.Post("Amb/Island");
    }

    public override void Update()
    {
        // Comes first, so that a dead squad is neither moved off nor has its timer updated here.
        if (FinishIfSquadIsDead())
            return;

        // A camera in Proxy mode holds the squad back, however long the five seconds are over.
        if (ModeTime > SecondsBeforeFirstMove && CameraManager.GetMode() != CameraManager.CameraMode.Proxy)
            MoveOff();
        MissionManager.UpdateLevelTimer();
    }

    public override void End(int nextMode) => SquadController.Instance.RefreshSquadControllers(forceCleanUp: true);

    static void SetLevelTime()
    {
        // An open PVP session wins over a mission. No mission, or a base test, falls through to
        // PvpAttackTime.
        if (PVPManager.Instance.PVPSessionOpen)
            MissionManager.SetLevelTime(PVPManager.Instance.GetPVPRemainingAttackTime(), pVe: false);
        else if (MissionManager.ActiveMissionInstance is { IsBaseTestMission: false } mission)
            MissionManager.SetLevelTime(mission.GetPVEMissionTime(), pVe: true);
        else
            MissionManager.SetLevelTime(MetaConstsManager.MetaConsts.PvpAttackTime, pVe: false);
    }

    void LaunchBoat()
    {
        // The tests stop at the first failure, so with no prefab, ground position or rotation
        // DropOffHelicopter keeps its value.
        if (GameResourceHolder.Instance.Alive?.IntroPrefabs is [var boat, ..]
            && GameCtrl.CurrentGridCellGroundPos(out var pier)
            && GameCtrl.CurrentRouteSectionFacingRotation(out var inland))
            GameCtrl.DropOffHelicopter = boat.Copy(pier, inland, SceneManager.GetPartition(PartitionID.VFX));
    }

    void MoveOff()
    {
        if (!GameCtrl.SectionFinished())
        {
            GameCtrl.SetMode(GameMode.SectionPlay);
            return;
        }

        // The members' cursors have to move with the camera's, so they must be known by now.
        SquadController.Instance.RefreshSquadControllers(forceCleanUp: true);
        GameCtrl.StepRouteSection();
        GameCtrl.SetMode(HUD_UI2D.OnBoardingLevel == 1 ? GameMode.Tutorial : GameMode.SectionTransition);
    }
}
