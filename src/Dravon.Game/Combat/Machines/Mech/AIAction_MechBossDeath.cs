namespace Dravon;

/// <summary>Shows the mech's health, carries it from one attempt to the next, and stages its fall.</summary>
/// <remarks>Its stage and its building hear of the death only after the clip's event "end".</remarks>
public sealed class AIAction_MechBossDeath : MachineAction
{
    /// <summary>How long the weapons that it drops lie about.</summary>
    public float WeaponDrop = 5;

    public float EndDelay = 3;

    float? endTimer;
    bool hasDied, showingHud, setupRaidBossHealth;

    public override string ActionTokenName => "mechbossdeath";

    /// <summary>The mission that keeps this mech's health from one attempt to the next.</summary>
    static MissionInstance? BossMission => MissionManager.ActiveMissionInstance is { IsBossMission: true } raid ? raid : null;

    static HUD_UI2D? Hud => HUD_UI2D.Registered;

    AIAction_MechBossFire2? FireAction => OwnerBrain.FindAIAction("mechbossfire2") as AIAction_MechBossFire2;

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (hasDied, showingHud, setupRaidBossHealth) = (false, false, BossMission != null);
        OwnerBrain.OwnerChar.Alive?.RequiresHealthHUD = false;
        Hud.Alive?.ShowEnemyKillsHUD(null);
    }

    public override int EvaluateWeight()
    {
        if (setupRaidBossHealth && Health != null && BossMission is { } raid)
        {
            Health.SetFullHealth(raid.BossHealthLeft, raid.BossHealth);
            setupRaidBossHealth = false;
        }

        if (!showingHud && OwnerBrain.OwnerChar.Alive?.DamageHandlerRef != null)
        {
            Hud.Alive?.ShowBossHealthHUD(true, OwnerBrain.Element);
            showingHud = true;
        }

        if (!OwnerBrain.IsDead)
        {
            HandleRaidHealth();
            return 0;
        }

        if (CameraManager.GetMode() == CameraManager.CameraMode.Proxy)
            Hide();
        if (!OwnerBrain.OkToDieReact)
            return 0;

        if (!hasDied)
            DoDeath();
        else if ((endTimer -= Clock.Delta) <= 0)
            ReportDeath();
        return ActionWeights.DEATH;
    }

    public override void OnAnimEvent_AIBrainHandler(string s)
    {
        if (s == "shakeDeath")
        {
            CameraManager.SetShake(duration: 3, magnitude: 5);
            OwnerBrain.Host.Below("CollapseVFX").Alive?.Active = true;
        }
        else if (s == "end" && Fighter != null)
        {
            endTimer = EndDelay;
        }
    }

    void HandleRaidHealth()
    {
        if (Health == null)
            return;

        Hud.Alive?.UpdateBossHealthHUD(Health.Value, Health.MaxHealth);
        if (BossMission is not { } raid)
            return;

        raid.BossHealthLeft = Health.Value;
        Hud.Alive?.UpdateBossBlow(raid.BossDamage);
    }

    void Hide()
    {
        OwnerBrain.SetRender(bRender: false, bForce: false);
        if (FireAction != null)
            FireAction.HideWeapons();
        else
            Fighter.Alive?.EnableWeapon(false);
    }

    void DoDeath()
    {
        HandleRaidHealth();
        (hasDied, AIBrain.MechDefeated) = (true, true);
        SquadController.Instance.SetSlowMoAllowed(false);
        FireAction?.DropWeapons();
        Fighter.Alive?.DetachWeapon(WeaponDrop);
        Anim.Alive?.SetTrigger(AIAction_Death.AnimVar_DeadTrigger);
        if (!LevelController.LevelExiting && !SquadController.Instance.IsSquadDead(healthCheck: true))
        {
            Audio.Post("Music/Mission_FinalStage", action: AudioAction.Stop);
            Audio.Post(BossMission == null ? "Music/Mission_Complete" : "Music/Mission_Complete_BOSS");
        }

        Hud.Alive?.HideMech();
        MissionManager.Instance.RegisterEnemyKill();
    }

    void ReportDeath()
    {
        endTimer = null;
        Fighter.Alive?.SignalActionSceneOnDeath();
        OwnerBrain.OwnerBuilding.Alive?.OnEnemyDeath(Fighter);
    }
}
