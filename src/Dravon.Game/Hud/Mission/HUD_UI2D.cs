namespace Dravon;

/// <summary>What is shown over a fight. It also owns the game's speed, for it slows time while the player chooses.</summary>
/// <remarks>Its static operations act on the registered HUD, and do nothing without one.</remarks>
public sealed partial class HUD_UI2D : HUD_ElementBase
{
    public const string ElementName = "HUD_UI2D";
    public const int SlotCount = SquadManager.CardsPerBank;

    UIRoot? uiRoot;
    bool bound;

    static HUD_UI2D() => GameLoop.OnReset(ResetFight);

    /// <summary>Null while no mission is loaded.</summary>
    public static HUD_UI2D? Registered => HUDManager.GetHUDElement<HUD_UI2D>(ElementName);

    protected override void OnCreated() => Bind();

    protected override void OnStep()
    {
        UpdatePause();
        if (PauseManager.Instance.GamePaused)
            return;

        UpdateSlowMotion();
        ReleaseHeldButton();
        UpdateForcedFullSpeed();
        if (SquadSelectShows)
            UpdateSlots();
        UpdateHealth();
        UpdateTimer();
        UpdateLoot();
        UpdateFoes();
        UpdateOnboarding();
        UpdateTimeWarning();
        hintBox.Update();
        UpdateMechWeaponTimer();
    }

    protected override void OnDisabled()
    {
        if (GameLoop.Quitting)
            return;

        foreach (var slot in slots)
            slot.Card.CleanUp();
        surrenderButton.GetUIButton().Alive?.OnLeave(default); // as a click it could give up a raid that is won
    }

    protected override void OnDestroyed() => ResetFight();

    public override void Show(bool bShow)
    {
        // The fight talks to it before it first shows; the registry's first word comes earlier still.
        Bind();
        IsShowing = bShow;
        if (bShow)
            OnLevelStart();
    }

    /// <summary>Lays the HUD out at once.</summary>
    public void ForceUpdate() => uiRoot.Alive?.ForceUpdate();

    /// <summary>What the fight reads without an instance must not outlast the mission.</summary>
    static void ResetFight()
    {
        (TimeScale, forceFullSpeed) = (1, 0);
        (heldButton, skillPulseActive) = (null, false);
        OnBoardingLevel = None;
    }

    /// <summary>From pixels to the units of the HUD's canvases.</summary>
    internal static Vector2 ToCanvas(Vector2 pixels) =>
        pixels * UIManager.AspectCorrecUIReferenceSize.ToVector() / new Vector2(Window.Width, Window.Height);

    void Bind()
    {
        if (bound)
            return;

        bound = true;
        uiRoot = Host.Below<UIRoot>();
        BindSquad();
        BindHealth();
        BindTimer();
        BindLoot();
        BindStage();
        BindBoss();
        BindOnboarding();
        BindPause();
    }

    void OnLevelStart()
    {
        SetBoosterDesc("");
        StartOnboarding();
        StartSlots();
        StartLoot();
        StartTimer();
        ShowEnemyKillsHUD(null);
        StartStages();
        StartHealth();
        ShowBossHealthHUD(false, DamageElement.Undefined);
        HideAllMechWeapon();
        UpdateInUse();
    }
}
