namespace Dravon.Game.Tests;

/// <summary>
/// A headless loop with a screen written in the test, and a finger that works in the screen's own units.
/// </summary>
sealed class Screen : IDisposable
{
    readonly TempFolder folder = new();
    readonly LogWatch log = new();
    Vector2 finger;

    /// <param name="content">The one child of the root "Root".</param>
    /// <param name="beside">Further roots. The camera is "Camera".</param>
    /// <param name="width">Of a window that is 960 high.</param>
    public Screen(string content, string beside = "", bool hd = false, int width = 640)
    {
        folder.Write("Screen.scene", $"""
            <Scene name="Screen">
              <Object name="Top">
                <Camera name="Camera" />
                <UIRoot name="Root" cameraUI="Camera">{content}</UIRoot>
                {beside}
              </Object>
            </Scene>
            """);
        Loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content, Repository.Samples, folder.Path],
            PictureSize = hd ? (1280, 1920) : (width, 960),
        });
        InputManager.UseTouches = true;
        Scene.Load("Screen");
        Loop.Step();
    }

    public LoopSession Loop { get; }

    public UIRoot Root => Get<UIRoot>("Root");

    public UIElement this[string name] => Get<UIElement>(name);

    public T Get<T>(string name)
        where T : Component => SceneObject.Named("Top")!.Below<T>(name)!;

    /// <summary>Where an element is drawn, in reference units from the top left.</summary>
    public Rect Box(string name)
    {
        var box = UIUtility.CalculateRenderRect(this[name], uiSpace: true);
        return new(Rounded(box.Min), Rounded(box.Size));

        static Vector2 Rounded(Vector2 v) =>
            Vector2.Round(v / UIManager.DefinitionScalar * 10) / 10 + Vector2.Zero; // no -0
    }

    /// <summary>Writes down the events of buttons as "Name:event".</summary>
    public List<string> Watch(params string[] names)
    {
        List<string> events = [];
        foreach (var button in names.Select(Get<UIButton>))
        {
            button.OnClickEvent += control => events.Add($"{control.Name}:click");
            button.OnReleaseEvent += control => events.Add($"{control.Name}:release");
            button.OnLeaveEvent += control => events.Add($"{control.Name}:leave");
            button.OnLongClickEvent += control => events.Add($"{control.Name}:long");
        }

        return events;
    }

    public Screen Step(int count = 1)
    {
        Loop.Step(count);
        return this;
    }

    public Screen Down(float x, float y, bool hard = false)
    {
        Input.SimulateFinger(0, ToPixels(finger = new(x, y)), down: true, hard);
        return Step(3);
    }

    public Screen Move(float x, float y, int steps = 10, float stepSeconds = 1f / Clock.Rate)
    {
        var from = finger;
        for (var i = 1; i <= steps; i++)
        {
            Input.SimulateFinger(0, ToPixels(finger = Vector2.Lerp(from, new(x, y), (float)i / steps)), down: true);
            Loop.Step(1, stepSeconds);
        }

        return this;
    }

    /// <summary>Long enough for the finger to throw nothing when it lifts.</summary>
    public Screen Rest() => Step(12);

    public Screen Up()
    {
        Input.SimulateFinger(0, ToPixels(finger), down: false);
        return Step(3);
    }

    public Screen Tap(float x, float y) => Down(x, y).Up();

    public Screen Wheel(float x, float y, float notches)
    {
        Input.SimulateMouse(ToPixels(new(x, y)));
        Input.SimulateWheel(notches);
        return Step(60);
    }

    public void Dispose()
    {
        Loop.Dispose();
        folder.Dispose();
        log.Dispose();
        Assert.Empty(log.Problems);
    }

    static Vector2 ToPixels(Vector2 point) => new Vector2(point.X, 960 - point.Y) * UIManager.DefinitionScalar;
}
