namespace Dravon;

public sealed partial class HUD_UI2D
{
    const float TimeScaleSlow = 0.05f;

    /// <summary>For each step: down takes 7 of them, up 19.</summary>
    const float TimeScaleRateUp = 0.05f, TimeScaleRateDown = 0.15f;

    const float FixedStep = 0.02f;

    /// <summary>After a swap or a skill, so that the player sees what came of it.</summary>
    const float FullSpeedSeconds = 1;

    static readonly (string Target, AudioAction Action, float Slow)[] SlowMix =
    [
        ("Group_Music_InGame", AudioAction.Volume, 0.5f),
        ("Group_Sfx_Ingame", AudioAction.Pitch, 0.25f),
        ("Group_Sfx_Ingame", AudioAction.Volume, 0.4f),
        ("Amb/Rain", AudioAction.Pitch, 0.25f),
        ("Amb/Rain", AudioAction.Volume, 0.4f),
        ("Group_Sfx_Ingame_Hud", AudioAction.Volume, 0),
    ];

    static float forceFullSpeed;

    float timeScaleTarget = 1;
    bool slowMoActive;

    public static float TimeScale { get; private set; } = 1;

    /// <summary>The scale for a clock that must not slow down with the game.</summary>
    public static float RealSpeed => 1 / TimeScale;

    bool FullySlow => timeScaleTarget == TimeScaleSlow && TimeScale == TimeScaleSlow;

    public static void SetSlowMotion(bool toSlowMotion)
    {
        if (Registered.Alive is not { } hud)
            return;

        // The squad goes on asking while the level closes, and the game would keep that pace without it.
        toSlowMotion &= !LevelController.LevelExiting;
        hud.timeScaleTarget = toSlowMotion ? TimeScaleSlow : 1;
        if (hud.slowMoActive != toSlowMotion)
            hud.SwitchSlowMotion(toSlowMotion);
    }

    public static void ForceSlowMoOff(bool bInstant)
    {
        if (Registered.Alive is not { } hud)
            return;

        hud.timeScaleTarget = 1;
        if (bInstant)
        {
            hud.SetPaused(false);
            TimeScale = 1;
        }

        hud.SwitchSlowMotion(false);
        hud.UpdateSlowMotion();
    }

    /// <summary>Whether slow motion is barred just now.</summary>
    public static bool ForceFullSpeed() => OnBoardingLevel == MoveLesson || forceFullSpeed > 0;

    static void ToggleSlowMoAudio(bool toSlowMo)
    {
        foreach (var (target, action, slow) in SlowMix)
            Audio.Post(target, action: action, value: toSlowMo ? slow : 1);
        Audio.Post("Amb/SlowMo", action: toSlowMo ? AudioAction.Play : AudioAction.Stop);
    }

    static void UpdateForcedFullSpeed()
    {
        if (forceFullSpeed <= 0)
            return;

        SetSlowMotion(false);
        forceFullSpeed -= Clock.Delta;
    }

    void SwitchSlowMotion(bool toSlowMo)
    {
        ToogleSlowMoHUD(toSlowMo);
        ToggleSlowMoAudio(toSlowMo);
        slowMoActive = toSlowMo;
    }

    void ToogleSlowMoHUD(bool toSlowMo)
    {
        SetSquadSelectVisibility(toSlowMo);
        uiGridBooster.SetShown(toSlowMo && !string.IsNullOrEmpty(uiTextBlockBoosterDesc.Text));
        if (toSlowMo)
            MissionManager.Instance.Mission_slomo++;
    }

    void UpdateSlowMotion()
    {
        var rate = timeScaleTarget > TimeScale ? TimeScaleRateUp : TimeScaleRateDown;
        TimeScale = Maths.MoveTowards(TimeScale, timeScaleTarget, rate);
        (Clock.Scale, Clock.FixedDelta) = (TimeScale, TimeScale * FixedStep);
    }
}
