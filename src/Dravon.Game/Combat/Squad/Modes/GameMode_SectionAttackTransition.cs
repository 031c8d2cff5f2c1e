namespace Dravon;

/// <summary>Camera and squad turn to the next building of the same stop.</summary>
public sealed class GameMode_SectionAttackTransition(DravonGameController gameCtrl) : GameLogicMode(gameCtrl)
{
    const float AttackBlendTime = 0.5f;

    float turnTime;

    public override void Begin(int previousMode)
    {
        turnTime = CalmTime(AttackBlendTime);
        BoostSectionBuilding();
        SquadSkillManager.Instance.UpdateSkillEffects();
    }

    public override void Update()
    {
        if (FinishIfSquadIsDead())
            return;

        GameCtrl.SetRouteProgress(ModeTime / turnTime);
        if (ModeTime > turnTime)
        {
            // The camera has stepped back for the last building's fall, and nobody fights until it has returned.
            PresentSectionBuilding();
            GameCtrl.SetMode(DravonGameController.GameMode.SectionPlay);
        }

        MissionManager.UpdateLevelTimer();
    }
}
