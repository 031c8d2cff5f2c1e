/*
 * Reports the end of the mission, waits for the reply, then shows the result and hands over to
 * ExitAfterResult. Begin resets both fields, and hudShowing divides Update into its waiting and
 * showing phases.
 */
namespace Dravon;

/// <summary>The mission is won: the server is told, then the result is shown.</summary>
public sealed class LevelModeResults : LevelMode
{
    const float SecondsBeforeSpinner = 3.5f;

    bool hudShowing;
    float responseWait;

    public override void Begin(int previousMode)
    {
        (hudShowing, responseWait) = (false, SecondsBeforeSpinner);
        DisableAllHUDs();
        LevelAudio.ResetWithAmbience();
        if (!Array.Exists(LevelAudio.VictoryTunes, tune => Audio.IsPlaying(tune))) // a mech's fall has begun one
            Audio.Post("Music/Mission_Complete");
        Level.RequestEndMission();
    }

    public override void Update()
    {
        if (hudShowing)
        {
            ExitAfterResult();
            return;
        }

        // Stops at 0: a reply after 2 seconds comes before the spinner, one after 5 seconds finds
        // it shown since 3.5.
        responseWait = MathF.Max(0, responseWait - Clock.Delta);
        if (responseWait == 0)
            Level.ShowSpinner(true);
        if (!Level.ExitResponseValid)
            return;

        Level.ShowSpinner(false);
        hudShowing = true;
        ShowResult();
    }

    public override void End(int nextMode) => Level.ShowSpinner(false);
}
