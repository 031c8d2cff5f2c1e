/*
 * Drives the sample screen with a simulated finger: it scrolls the lists, drags a row to a new
 * place, then opens and closes a dialog. The steps build on each other, since each starts from the
 * scroll position and finger state the last one left. Driver handles whole gestures, while the
 * local Slide leaves the finger down so that the held state can be looked at and pictured.
 */
namespace Dravon.Game.Tests;

/// <summary>Plays the sample screen as a player would, and leaves pictures of it.</summary>
public class SampleScreenTests
{
    [Fact]
    public void The_sample_screen_scrolls_reorders_and_asks()
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(
            new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });
        InputManager.UseTouches = true;
        Scene.Load("SampleScreen");
        var driver = new Driver(loop, Repository.Pictures);
        // The dialog is not active yet, so the search has to include inactive objects.
        var dialog = SceneObject.Named("UIRoot:Dialog", inactive: true)!;
        var lists = SceneObject.Named("UIRoot:Lists")!;
        var ask = lists.Below<UIButton>("Button:Ask")!;
        ask.OnReleaseEvent += _ => dialog.Active = true;
        dialog.Below<UIButton>("Button:No")!.OnReleaseEvent += _ => dialog.Active = false;

        driver.Screenshot("ui-lists.png");
        Assert.False(driver.Sees("Button:Card6") || driver.Sees("Row10") || driver.Sees("Button:Shop"));
        driver.Drag("Button:Card4", "Button:Card1");
        driver.WaitFor("Button:Card6");
        driver.Drag(new Vector2(0.3f, 0.5f), new(0.3f, 0.58f), seconds: 1);
        driver.Wait(1);

        var handle = UILocator.Locate(lists.Below("Row2")!.Below<UIDragControl>()!)!.Value.Center;
        // Finger positions count upwards from the bottom, so taking 200 away moves the row down.
        Slide(handle, handle - new Vector2(0, 200));
        driver.Screenshot("ui-reordering.png");
        Input.SimulateFinger(0, handle - new Vector2(0, 200), down: false);
        driver.Wait(1);
        Assert.Equal("Row2", lists.Below<UIStackPanel>("Rows")!.Children[3].Name);

        var button = UILocator.Locate(ask)!.Value.Center;
        // The same point twice is a press held still for 41 steps.
        Slide(button, button);
        Assert.Equal("Button_Green down", ask.Host.Below<UIBorder>()!.AtlasSprite);
        driver.Screenshot("ui-pressed.png");
        Input.SimulateFinger(0, button, down: false);
        driver.WaitFor("Button:No");
        Assert.Equal("Button_Green", ask.Host.Below<UIBorder>()!.AtlasSprite);
        driver.Screenshot("ui-modal.png");
        // While the dialog is open, Sees must not report what lies beneath it.
        Assert.False(driver.Sees("Button:Map") || driver.Sees("TextBlock:Title"));
        driver.Tap("Button:No");
        driver.WaitFor("Button:Map");

        Assert.Empty(log.Problems);

        void Slide(Vector2 from, Vector2 to)
        {
            for (var i = 0; i <= 40; i++)
            {
                // The clamped share reaches 1 at i = 20, so the finger rests at the target for the
                // remaining 20 steps. It stays down, and the caller has to lift it.
                Input.SimulateFinger(0, Vector2.LerpClamped(from, to, i / 20f), down: true);
                loop.Step();
            }
        }
    }
}
