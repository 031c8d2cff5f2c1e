namespace Dravon;

/// <summary>A beaten member falls over, and after a moment the next one who can takes his place.</summary>
public sealed class AIAction_SquadDeath : AIAction_SquadMember
{
    const float LyingSeconds = 1.5f;

    static readonly int StandingState = Animator.Hash("FullBody.Move");

    Stage deathStage = Stage.Revived;
    float delayTimer;

    enum Stage
    {
        Revived = -1,
        Lying,
        HandOver,
        TakeWeaponBack,
        Done,
    }

    public override string ActionTokenName => "squaddeath";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        WorkIn(AIBrainManager.ActionModes.Death, new ALM_SquadDeath(this));
    }

    public override int EvaluateWeight()
    {
        if (OwnerBrain.IsDead)
            return ActionWeights.DEATH;

        // With nothing heavier about it stays the active action, and its mode does not begin again by itself.
        if (deathStage != Stage.Revived)
        {
            deathStage = Stage.Revived;
            Anim.Alive?.Play(StandingState);
        }

        return 0;
    }

    void Fall()
    {
        Anim.Alive?.SetTrigger(AIAction_Death.AnimVar_DeadTrigger);
        Anim.Alive?.SetFloat(AIAction_Death.AnimID_Death, Rng.Range(0, 3));
        StopFiringWeapons();
        Fighter.Alive?.DetachWeapon(-1);
        Fighter.Alive?.HealthComponent.Alive?.ClearHealthBar();
        Fighter.Alive?.Revived = false;
        if (deathStage == Stage.Revived) // those who stood up to cheer sink back in silence
            AIAction_Death.Cry(OwnerBrain, "Squad/Fall");
        (deathStage, delayTimer) = (Stage.Lying, LyingSeconds);
    }

    void StepStage()
    {
        switch (deathStage)
        {
            case Stage.Revived when OwnerBrain.IsDead:
                Fall();
                break;
            case Stage.Lying when (delayTimer -= Clock.Delta) < 0:
                deathStage++;
                break;
            case Stage.HandOver:
                Squad.SetSquadIndexAlive(SquadIndex, false);
                if (IsActiveSquadMember() && !Squad.IsSquadDead(false))
                    Squad.GetNextActiveSquadMember();
                deathStage++;
                break;
            case Stage.TakeWeaponBack:
                if (LevelController.Instance.Alive?.ExitReason == LevelController.LevelExitReason.MissionComplete)
                    Fighter.Alive?.ReattachWeapon();
                deathStage++;
                break;
        }
    }

    sealed class ALM_SquadDeath(AIAction_SquadDeath death) : AIActionLogicMode(death)
    {
        public override void Begin(int previousMode) => death.Fall();

        public override void Update() => death.StepStage();
    }
}
