using static SDL.SDL3;

namespace Dravon.Engine;

public static partial class GameLoop
{
    /// <summary>The program: opens the window and steps by the clock until the player quits.</summary>
    /// <returns>The exit code: 0, or 1 if there can be no window.</returns>
    public static int Run(LoopOptions options)
    {
        Begin(options, null);
        try
        {
            Window.Open(options with { Display = Display.Window }, fitDesktop: true);
        }
        catch (IOException e)
        {
            Log.Error("The window cannot be opened", e);
            Window.Apologise($"Dravon needs a screen with OpenGL 3.3. A newer graphics driver may help.\n\n{e.Message}");
            End();
            return 1;
        }

        Mixer.WantsDevice = true;
        LoadFirstScene(options);
        Step(1f / Clock.Rate, drawn: true);
        Window.Show();
        options.FirstPictureShown?.Invoke();
        Window.Decorate();

        RunPaced();
        End();
        return 0;
    }

    static void RunPaced()
    {
        const uint PausedNapMs = 50;
        var (pacer, governor) = (new Pacer(Clock.Real), new DetailGovernor());
        while (!Window.QuitAsked)
        {
            if (Paused)
            {
                SDL_Delay(PausedNapMs);
                Window.Pump();
                continue;
            }

            if (pacer.TimeLeft(Clock.Real, Window.MonitorSetsBeat) is > 0 and var left)
                SDL_DelayPrecise((ulong)(left * 1e9));

            var began = Clock.Real;
            var (steps, seconds) = pacer.Take(began, Window.MonitorSetsBeat);
            for (var i = 1; i <= steps && !Paused && !Window.QuitAsked; i++)
                Step(seconds, drawn: i == steps, stepsDue: steps - i + 1);

            Window.Show();
            if (Screen.Current!.ShowedWorld)
                governor.Note(Clock.Real - began, waited: !GraphicsDevice.Current!.IsSoftware);
        }
    }
}
