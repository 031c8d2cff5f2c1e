namespace Dravon;

/// <summary>Pauses and resumes a running level.</summary>
public sealed class PauseManager : MonoSingletonAuto<PauseManager>
{
    /// <summary>The application has gone to the background, or an error dialog is open.</summary>
    public bool AppIsPaused { get; private set; }

    public void OnApplicationPause(bool pauseStatus) => AppIsPaused = pauseStatus;

    protected override void OnAppPause(bool paused) => OnApplicationPause(paused);
}
