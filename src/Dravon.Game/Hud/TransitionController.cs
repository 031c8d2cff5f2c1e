namespace Dravon;

/// <summary>One way of covering the screen, run by the <see cref="TransitionManager"/>.</summary>
public abstract class TransitionController : Script
{
    bool holdTransition;

    /// <summary>From the start until the stop, also while it holds.</summary>
    public bool Running { get; private set; }

    /// <summary>Set by the transition when it has reached its end.</summary>
    [Runtime]
    protected bool Complete { get; set; }

    public void StartTransitionIn(bool hold)
    {
        (Running, Complete, holdTransition) = (true, false, hold);
        DoStartTransitionIn();
    }

    public void StartTransitionOut(bool hold)
    {
        (Running, Complete, holdTransition) = (true, false, hold);
        DoStartTransitionOut();
    }

    public void UpdateTransition() => DoUpdateTransition();

    public void StopTransition()
    {
        Running = false;
        DoStopTransition();
    }

    public bool TransitionComplete() => DoTransitionComplete();

    public bool TransitionHolding() => holdTransition;

    protected override void OnStep() => UpdateTransition();

    protected abstract void DoStartTransitionIn();

    protected abstract void DoStartTransitionOut();

    protected abstract void DoUpdateTransition();

    protected abstract void DoStopTransition();

    protected abstract bool DoTransitionComplete();
}
