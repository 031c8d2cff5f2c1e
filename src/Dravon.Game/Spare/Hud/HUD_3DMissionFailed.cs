/*
 * Hides its button at each Show and draws it once two seconds have passed since; releasing the
 * button then marks the sequence complete, which the next Show resets.
 */
namespace Dravon;

/// <summary>A bare screen of failure, for a level that shows it instead of <see cref="HUD_MissionComplete"/>.</summary>
public sealed class HUD_3DMissionFailed : HUD_ElementBase
{
    const float SecondsBeforeButton = 2;

    public UIButton UiButtonAdvance = null!;

    float sequenceTimer;

    public static HUD_3DMissionFailed? Instance => SceneObject.All<HUD_3DMissionFailed>().LastOrDefault();

    public bool SequenceComplete { get; private set; }

    /// <summary>
    /// Takes over IsShowing instead of plain true, so a release on a hidden screen completes
    /// nothing.
    /// </summary>
    protected override void OnCreated() => UiButtonAdvance.OnReleaseEvent += _ => SequenceComplete = IsShowing;

    protected override void OnStep() => UiButtonAdvance.SetDrawn((sequenceTimer += Clock.Delta) >= SecondsBeforeButton);

    public override void Show(bool bShow)
    {
        (IsShowing, SequenceComplete, sequenceTimer) = (bShow, false, 0);
        UiButtonAdvance.SetDrawn(false);
    }
}
