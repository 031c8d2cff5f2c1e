/*
 * Fades a black sheet over the screen in half a second, from clear to black on the way out and
 * back on the way in. Begin resets the timer and starts a painting loop; each update moves
 * FadeAlpha, and the loop paints whatever value it finds.
 */
namespace Dravon;

/// <summary>The fade to black and back, painted over the finished picture.</summary>
public sealed class TransitionFade : TransitionController
{
    const float FadeMaxTime = 0.5f;

    static readonly Colour FadeColor = Colour.Black;

    float fadeTimer, fadeStartAlpha, fadeEndAlpha = 1;
    bool isRunning;
    Material? fadeMaterial;

    /// <summary>1 hides everything.</summary>
    public float FadeAlpha { get; private set; }

    protected override void OnCreated()
    {
        if (Shader.Named("QOR/Unlit/VertexColourAlpha") is var shader && shader != null)
            fadeMaterial = new Material(shader);
    }

    protected override void OnDestroyed() => Destroy(fadeMaterial);

    protected override void DoStartTransitionIn() => Begin(from: 1, to: 0);

    protected override void DoStartTransitionOut() => Begin(from: 0, to: 1);

    protected override void DoUpdateTransition()
    {
        if (!isRunning)
            return;

        // Capped at the full time, so the last step lands exactly on the end value. Fading out,
        // 0.125 seconds give an alpha of 0.25.
        fadeTimer = MathF.Min(fadeTimer + Clock.Delta * TransitionManager.Instance.TimeScale, FadeMaxTime);
        FadeAlpha = float.Lerp(fadeStartAlpha, fadeEndAlpha, fadeTimer / FadeMaxTime);
        if (fadeTimer < FadeMaxTime)
            return;

        (Complete, isRunning) = (true, false);
        // A held fade keeps painting after it is complete, or the black would vanish while the
        // screen must stay covered.
        if (!TransitionHolding())
            StopAll();
    }

    protected override void DoStopTransition() => StopAll();

    protected override bool DoTransitionComplete() => Complete;

    void Begin(float from, float to)
    {
        // An earlier loop must end first, or two sheets would be painted in one frame and look
        // darker than FadeAlpha.
        StopAll();
        (FadeAlpha, fadeStartAlpha, fadeEndAlpha) = (from, from, to);
        (fadeTimer, isRunning) = (0, true);
        Run(DisplayFade());
    }

    Steps DisplayFade()
    {
        while (true)
        {
            // At once: begun at the end of a frame, it must cover that frame too. Before the picture nothing is painted.
            DrawQuad(FadeColor.WithAlpha(FadeAlpha));
            yield return Wait.EndOfFrame;
        }
    }

    void DrawQuad(Colour colour)
    {
        // Without the shader there is no material: nothing is painted, yet the fade still runs its
        // time and completes.
        if (fadeMaterial != null)
            Paint.Screen(fadeMaterial, colour);
    }
}
