using Dravon.Desktop;

namespace Dravon.Bench;

/// <summary>The engine's share of a start: its first picture, beside a window that only wipes itself.</summary>
static class WindowBench
{
    public static Action? Named(string measurement) => measurement switch
    {
        "empty-window" => EmptyWindow,
        "first-picture" => FirstPicture,
        "start" => Start,
        "home" => HomeBench.Home,
        "landing" => LandingBench.Land,
        _ => null,
    };

    [Measurement("empty-window")]
    static void EmptyWindow()
    {
        Window.Plan(new() { Display = Display.Window });
        Window.Open(fitDesktop: false);
        Screen.Current!.BeginStep(wanted: true);
        GraphicsDevice.Current!.Clear(Colour.Black);
        Window.Show();
        Report();
    }

    [Measurement("first-picture")]
    static void FirstPicture() => GameLoop.Run(new()
    {
        Content = [Repository.Content, Repository.Samples],
        DataFolder = Directory.CreateDirectory(Path.Combine(Repository.Root, "artifacts", "bench-data")).FullName,
        FirstScene = "SampleSplash",
        PictureSize = (DrawScene.Width, DrawScene.Height),
        FirstPictureShown = Report,
    });

    /// <summary>The program itself, as it is shipped, up to its logo.</summary>
    [Measurement("start")]
    static void Start() => GameProgram.Run(
        new() { Home = Repository.Root, Data = Path.Combine(Repository.Root, "artifacts", "bench-data") }, Report);

    static void Report()
    {
        GraphicsDevice.Current!.Gl.Finish();
        Probe.ReportStart();
        Window.Quit();
    }
}
