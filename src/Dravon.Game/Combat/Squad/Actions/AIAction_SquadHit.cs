using TargetType = Dravon.TargetMarker.TargetType;

namespace Dravon;

/// <summary>Makes a member a target, decides when he can be hurt, and keeps his health bar with him.</summary>
public sealed class AIAction_SquadHit : AIAction_SquadMember
{
    /// <summary>Seconds of protection that are left. Slow motion stretches them twice over.</summary>
    public float T;

    TintChildMaterials? hitTint;

    public override string ActionTokenName => "squadhit";

    /// <summary>Guards shoot only at the leader, so that must be whoever is in the field.</summary>
    TargetType MarkerType => IsActiveSquadMember() ? TargetType.Squad | TargetType.SquadLeader : TargetType.Squad;

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        OwnerBrain.AddTargetMarker(MarkerType, assignBuilding: false, forceActive: false, forceNewType: true);
    }

    public override int EvaluateWeight()
    {
        if (T > 0)
            T -= Clock.Delta * Clock.Scale;
        OwnerBrain.OkToDamage = T <= 0 && Mode == DravonGameController.GameMode.SectionPlay
            && !IsBuildingBeingDestroyed() && !CameraTravels && (Squad.GetSlowMoAllowed() || Squad.GetMechStartup());
        foreach (var marker in OwnerBrain.TargetMarkers)
            marker.Type = MarkerType;
        if (IsActiveSquadMember() && OwnerBrain.IAmActive)
            UpdateSquadHUDPosition();
        return ActionWeights.BACKGROUND;
    }

    public override bool ActionProcessHit(HitInfo hitInfo)
    {
        if (hitInfo.GetHitDamage() <= 0)
            return false;

        hitTint = hitTint.Alive ?? OwnerBrain.Host.Below<TintChildMaterials>();
        hitTint.Alive?.FlashMe(TintChildMaterials.SoftFlash);
        Anim.Alive?.SetTrigger(AIBrainManager.AnimID_HitTrigger);
        Audio.Post("Bullet_Impact/FleshPLR", OwnerBrain.Host);
        if (!hitInfo.NoXP)
            HUDManager.Show("HUD_HitEffect", bShow: true, bForceShow: true);
        return false;
    }

    public override string ActionStatus() => $"{BasicStatus()} Can Be Hit? {OwnerBrain.OkToDamage}";

    void UpdateSquadHUDPosition()
    {
        if (CameraManager.GetMainCamera().Alive?.WorldToScreen(OwnerBrain.Transform.Position) is not { } pixel)
            return;

        var ui = UIManager.AspectCorrecUIReferenceSize;
        HUD_UI2D.SetSquadHealthMeterScreenPosition(
            ui.Width * pixel.X / Window.Width, ui.Height * (1 - pixel.Y / Window.Height));
    }
}
