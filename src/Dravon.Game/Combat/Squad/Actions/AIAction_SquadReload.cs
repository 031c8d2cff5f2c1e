namespace Dravon;

/// <summary>Refills the main weapon round by round: when it is empty and the finger is up, or when asked to.</summary>
public sealed class AIAction_SquadReload : AIAction_SquadMember
{
    WeaponProjectile? mainWeapon;
    float bulletReplenishTime, bulletReplenishTimer;

    public bool ActiveReloading { get; private set; }

    public override string ActionTokenName => "squadreload";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        mainWeapon.Alive?.Reload(0);
        if (IsActiveSquadMember())
            HUD_UI2D.ShowReloadPrompt(false, true);
    }

    public override void PostWeaponAdd()
    {
        mainWeapon = Weapons.FirstOrDefault();
        if (mainWeapon != null)
            bulletReplenishTime = mainWeapon.GetReloadTime() / Math.Max(mainWeapon.GetClipCapacity(), 1);
    }

    public override int EvaluateWeight()
    {
        if (mainWeapon == null)
            return 0;

        if (OwnerBrain.GetRouteHandler() is { RunOnActive: true })
            mainWeapon.Reload(0);
        if (ActiveReloading)
            return ActionWeights.BACKGROUND;

        var rounds = mainWeapon.GetCurrentClipAmmo();
        if (IsActiveSquadMember() && SquadSkillManager.Instance.ManualReloadRequested)
        {
            SquadSkillManager.Instance.ManualReloadRequested = false;
            if (rounds < mainWeapon.GetClipCapacity())
                BeginReload();
        }
        else if (IsActiveSquadMember() && rounds == 0)
        {
            HUD_UI2D.ShowReloadPrompt(true, false);
            StopFiringWeapons(hideMuzzleFlash: false);
        }

        if (rounds < 1 && !AIBrain.Press(0))
            BeginReload();
        return 0;
    }

    public override void BrainAwakeUpdate()
    {
        bulletReplenishTimer -= Clock.Delta;
        if (bulletReplenishTimer > 0 || mainWeapon == null)
            return;

        bulletReplenishTimer += bulletReplenishTime;
        mainWeapon.IncrementClipAmmo(1);
        ActiveReloading = mainWeapon.GetCurrentClipAmmo() < mainWeapon.GetClipCapacity();
    }

    public override string ActionStatus() => $"{BasicStatus()} reloading {ActiveReloading}";

    void BeginReload()
    {
        if (IsActiveSquadMember())
            HUD_UI2D.ShowReloadPrompt(false, false);
        (ActiveReloading, bulletReplenishTimer) = (true, bulletReplenishTime);
    }
}
