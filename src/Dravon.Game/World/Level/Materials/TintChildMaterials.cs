namespace Dravon;

/// <summary>
/// Flashes a model when it is hit, and makes a target pulse when the player has long hit nothing but still can.
/// </summary>
public sealed class TintChildMaterials : Script
{
    const string FlashKeyword = "FLASH_ON";
    const float FlashSeconds = 0.15f;
    const float HighlightPulseRate = 360;
    const float HighlightPulseMax = 540;
    const float HighlightDelay = 1.5f;
    const float SecondsBeforeHighlight = 3;

    /// <summary>For whatever must keep its colours under steady fire: buildings, guns, and the player's own member.</summary>
    public static readonly Colour SoftFlash = Colour.White with { A = 0.3f };

    // One pulse for all, so that targets blink together and any hit calms them all.
    static int updateFrame = -1;
    static float highlightPulse, highlightDelayTimer, durationSinceHit;

    /// <summary>White is no element's colour: a blue guard who pulses red would be taken for a red one.</summary>
    public Colour HighlightColor = Colour.White;

    readonly List<Material> childMaterials = [];
    float flashTimer;
    Colour flashColor;
    bool keywordsOn;

    static TintChildMaterials() => GameLoop.OnReset(() =>
    {
        updateFrame = -1;
        ResetHighlighting();
    });

    /// <summary>The player has yet to find a new target, which therefore comes in its own colours.</summary>
    [Runtime]
    public bool IsActiveTarget
    {
        get;
        set
        {
            field = value;
            if (value)
                ResetHighlighting();
        }
    }

    /// <summary>The guards and guns of buildings farther on are in sight, but out of reach.</summary>
    bool IsInReach => Host.Above<AIBrain>().Alive is not { IsInFight: false };

    protected override void OnStep()
    {
        StepPulse();
        if (IsActiveTarget && highlightPulse <= HighlightPulseMax && durationSinceHit > SecondsBeforeHighlight
            && IsInReach)
        {
            HighlightColor.A = MathF.Abs(MathF.Sin(highlightPulse * Maths.DegToRad)) * 0.5f;
            Show(HighlightColor);
            return;
        }

        // In slow motion it would outlast the choice that is made there.
        flashTimer = MathF.Max(0, flashTimer - Clock.UnscaledDelta);
        if (flashTimer > 0)
            Show(flashColor);
        else if (keywordsOn)
            SetTintKeywords(false);
    }

    /// <summary>Time stands still for who is hidden: he would finish the flash when he is shown again.</summary>
    protected override void OnDisabled()
    {
        flashTimer = 0;
        ApplyKeyword(false);
    }

    /// <summary>For whatever the player hurts, also by a blast.</summary>
    public static void ResetHighlighting() => durationSinceHit = highlightDelayTimer = highlightPulse = 0;

    /// <summary>Finds what can flash. Each renderer gets its own copies, which go with it.</summary>
    public void UpdateChildMaterials()
    {
        // What is flashing now would otherwise stay lit, if its flash ends before it is shown again.
        ApplyKeyword(false);
        childMaterials.Clear();
        using var renderers = new Scratch<Renderer>();
        Host.AllBelow(renderers.List);
        foreach (var renderer in renderers.List)
        {
            for (var slot = 0; slot < renderer.MaterialCount; slot++)
            {
                if (renderer.SharedMaterialAt(slot).Alive?.Has(MaterialProperties.FlashColor) == true)
                    childMaterials.Add(renderer.MaterialAt(slot)!);
            }
        }
    }

    /// <summary>A flash that is running keeps its time and its colour.</summary>
    public void FlashMe(Colour colour)
    {
        if (flashTimer <= 0)
            (flashTimer, flashColor) = (FlashSeconds, colour);
        Show(flashColor);
    }

    /// <summary>Other keywords of the materials stay as they are.</summary>
    public void SetTintKeywords(bool enable)
    {
        if (childMaterials.Count == 0)
            UpdateChildMaterials();
        ApplyKeyword(enable);
    }

    public void Tint(Colour colour)
    {
        foreach (var material in childMaterials)
            material.Alive?.Set(MaterialProperties.FlashColor, colour);
    }

    static void StepPulse()
    {
        if (updateFrame == Clock.Frame)
            return;

        updateFrame = Clock.Frame;
        if (highlightDelayTimer > 0)
            (highlightPulse, highlightDelayTimer) = (0, MathF.Max(0, highlightDelayTimer - Clock.Delta));
        if (highlightDelayTimer <= 0)
            highlightPulse += HighlightPulseRate * Clock.Delta;
        if (highlightPulse >= HighlightPulseMax)
            highlightDelayTimer = HighlightDelay;
        durationSinceHit += Clock.Delta;
        if (LevelController.LevelExiting)
            ResetHighlighting();
    }

    void Show(Colour colour)
    {
        if (!keywordsOn)
            SetTintKeywords(true);
        Tint(colour);
    }

    void ApplyKeyword(bool enable)
    {
        keywordsOn = enable;
        foreach (var material in childMaterials)
        {
            if (material == null || material.HasKeyword(FlashKeyword) == enable)
                continue;

            if (enable)
                material.Keywords.Add(FlashKeyword);
            else
                material.Keywords.Remove(FlashKeyword);
        }
    }
}
