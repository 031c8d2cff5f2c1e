namespace Dravon;

/// <summary>
/// Where a camera looks: at its base point, or at something that asks for it, with a glide between them.
/// </summary>
/// <remarks>
/// In each step: set the base point, <see cref="UpdateOverride"/> if there is a target, Update, Disable.
/// </remarks>
public sealed class LookAtHandler
{
    Vector3 overrideSourcePos, overrideTargetPos;
    float overrideSourceRadius, overrideTargetRadius;
    float overrideSourceRadiusVertical, overrideTargetRadiusVertical;
    int targetID;

    public LookAtHandler() => Initialise();

    public Vector3 LookAtTargetPos { get; set; }

    /// <summary>The weight of the target against the base point.</summary>
    public Fader LookAt { get; } = new();

    /// <summary>The glide from one target to the next.</summary>
    public Fader OverrideLookAt { get; } = new();

    public bool FadeThisFrame { get; private set; }

    public bool OverrideThisFrame { get; private set; }

    Vector3 ShownOverride => Vector3.LerpClamped(overrideSourcePos, overrideTargetPos, OverrideLookAt.Fade);

    public void Initialise()
    {
        Rest(LookAt);
        Rest(OverrideLookAt);
        FadeThisFrame = OverrideThisFrame = false;
    }

    /// <summary>Asks, for this step, to look at a target.</summary>
    public void UpdateOverride(Vector3 pos, float radius, float radiusVertical, int targetID)
    {
        if (!LookAt.Enabled && LookAt.Fade <= 0)
        {
            (overrideSourcePos, overrideSourceRadius, overrideSourceRadiusVertical) = (pos, radius, radiusVertical);
            (OverrideLookAt.Enabled, OverrideLookAt.Fade) = (true, 1);
        }
        else if (targetID != this.targetID)
        {
            overrideSourcePos = ShownOverride;
            BlendRadii(out overrideSourceRadius, out overrideSourceRadiusVertical);
            (OverrideLookAt.Enabled, OverrideLookAt.Fade) = (true, 0);
        }

        (overrideTargetPos, overrideTargetRadius, overrideTargetRadiusVertical) = (pos, radius, radiusVertical);
        this.targetID = targetID;
        LookAt.Enabled = true;
    }

    public void Update()
    {
        LookAt.Update();
        OverrideLookAt.Update();
        (FadeThisFrame, OverrideThisFrame) = (LookAt.Enabled, OverrideLookAt.Enabled);
    }

    /// <summary>Ends the request: unless it is renewed, the view goes back to the base point.</summary>
    public void Disable() => LookAt.Enabled = false;

    public void BlendTargets(out Vector3 target) =>
        target = Vector3.LerpClamped(LookAtTargetPos, ShownOverride, LookAt.Fade);

    /// <summary>How much to frame around the target. The owner blends its own radius towards these.</summary>
    public void BlendRadii(out float radius, out float radiusVertical)
    {
        radius = Maths.Lerp(overrideSourceRadius, overrideTargetRadius, OverrideLookAt.Fade);
        radiusVertical = Maths.Lerp(overrideSourceRadiusVertical, overrideTargetRadiusVertical, OverrideLookAt.Fade);
    }

    static void Rest(Fader fader)
    {
        fader.EaseType = EasingFunctions.EaseType.ExpoEaseInOut;
        (fader.FadeTime, fader.Fade, fader.Enabled) = (1, 0, false);
    }
}
