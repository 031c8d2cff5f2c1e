using Dravon.Desktop;

namespace Dravon.Bench;

/// <summary>A new player's wait: from an empty data folder, through the installation, to the first raid's landing.</summary>
/// <remarks>It takes its content from the game that ./play has built.</remarks>
static class LandingBench
{
    [Measurement("landing")]
    public static void Land()
    {
        var folder = Directory.CreateTempSubdirectory("dravon-landing");
        GameProgram.Run(new() { Home = HomeBench.Game, Data = folder.FullName }, () =>
        {
            var watcher = new SceneObject("Bench");
            watcher.KeepForever();
            watcher.Add<Watcher>();
        });
        folder.Delete(recursive: true);
    }

    sealed class Watcher : Script
    {
        readonly BootPhases phases = new();

        protected override void OnStep()
        {
            phases.Step();
            if (Window.Asking)
                Console.Error.WriteLine($"The game did not start: {Window.QuestionText}");
            else if (LevelController.LevelAwake)
                Probe.ReportStart("landing_ms");
            else
                return;

            phases.End();
            Window.Quit();
            Enabled = false;
        }
    }
}
