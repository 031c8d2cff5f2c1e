/*
 * Covers the screen with a grabbed picture and then fades that picture away. Starting out grabs it
 * and is complete at once, since the picture already hides what changes behind it. Starting in
 * reuses that picture, or grabs one if there is none, and the update lowers its opacity until it
 * is dropped.
 */
namespace Dravon;

/// <summary>Keeps the last picture on the screen while all behind it is swapped, and lets it fade into what has come.</summary>
public sealed class TransitionDissolve : TransitionController
{
    const float FadeSeconds = 0.3f;

    RenderTarget? still;
    float share;
    bool fading;

    protected override void OnDestroyed() => Drop();

    protected override void DoStartTransitionOut()
    {
        Take();
        (fading, Complete) = (false, true);
    }

    protected override void DoStartTransitionIn()
    {
        if (still == null)
            Take();
        fading = true;
    }

    protected override void DoUpdateTransition()
    {
        if (!fading)
            return;

        // Unscaled time keeps the fade independent of the game's clock speed. At a TimeScale of 1,
        // a step of 0.15 seconds takes off half the opacity.
        share = MathF.Max(0, share - Clock.UnscaledDelta * TransitionManager.Instance.TimeScale / FadeSeconds);
        if (share > 0)
            return;

        (Complete, fading) = (true, false);
        Drop();
    }

    protected override void DoStopTransition() => Drop();

    protected override bool DoTransitionComplete() => Complete;

    void Take()
    {
        Drop();
        share = 1;
        // With no display nothing is grabbed, but share is already 1, so the fade still takes its
        // time and completes.
        if (Window.Display == Display.None)
            return;

        still = RenderTarget.Grab();
        Run(Show(still));
    }

    void Drop()
    {
        // The painting loop ends first, so that it cannot paint a picture that has been returned.
        StopAll();
        still.Alive?.Return();
        still = null;
    }

    Steps Show(RenderTarget picture)
    {
        while (true)
        {
            Paint.Picture(picture, new Rect(0, 0, Window.Width, Window.Height), Colour.White.WithAlpha(share));
            yield return Wait.EndOfFrame;
        }
    }
}
