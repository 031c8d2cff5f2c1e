namespace Dravon;

/// <summary>A button of the home screen. It answers while it is switched on.</summary>
public abstract class UIHomeButton : Script
{
    const float SecondsBetweenChecks = 1;

    double nextCheck;

    protected XUIButton Button { get; } = new();

    protected override void OnEnabled()
    {
        Button.InstallEventHandlers();
        nextCheck = default;
    }

    protected override void OnStep()
    {
        if (Clock.Real < nextCheck)
            return;

        nextCheck = Clock.Real + SecondsBetweenChecks;
        Check();
    }

    protected override void OnDisabled() => Button.RemoveEventHandlers();

    /// <summary>Looks whether there is something to show, when it is switched on and then once a second.</summary>
    protected virtual void Check()
    {
    }
}
