/*
 * Checks how XUIButton turns the events of a UIButton into looks and handler calls, on a screen
 * with two buttons from the same template. Install wraps button A and logs its clicks in calls;
 * Tap raises the events directly, while ScaleAfter lets time pass before it reads the size. Each
 * test gets a new instance, so the log starts empty.
 */
using static Dravon.XUIButton;

namespace Dravon.Game.Tests;

public sealed class ButtonTests : IDisposable
{
    readonly Screen screen = new("""
        <UIStackPanel>
          <Use template="Assets/Interface/Widgets/Button" name="A" />
          <Use template="Assets/Interface/Widgets/Button" name="B" />
        </UIStackPanel>
        """);

    readonly List<string> calls = [];

    UIButton A => screen.Get<UIButton>("A");

    UIBorder Plate => A.Host.Below<UIBorder>("Border")!;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void The_plate_follows_the_finger_and_a_disabled_button_only_explains_itself()
    {
        var button = Install(StateType.AnimateGraphics);
        button.SetDisabledEventHandler(_ => calls.Add("why"));

        A.OnClick(default);
        Assert.Equal("Button_Green down", Plate.AtlasSprite);
        A.OnLeave(default);
        Assert.Equal("Button_Green", Plate.AtlasSprite);

        button.DisableButton();
        Assert.Equal("Basic button", Plate.AtlasSprite);
        Tap();
        button.EnableButton();
        Tap();

        Assert.Equal(["why", "click"], calls);

        // Whatever it sold may go, and come back, while the finger is on it.
        A.OnClick(default);
        // The button is disabled and enabled again with the press still open, and the finger
        // leaves in between. It must come back with its normal plate, not the pressed one.
        button.DisableButton();
        A.OnLeave(default);
        button.EnableButton();
        Assert.Equal("Button_Green", Plate.AtlasSprite);
    }

    [Fact]
    public void A_copy_of_a_bound_button_has_its_own_text_and_handler()
    {
        Install(StateType.AnimateGraphics).SetText("Row 0");
        // Copied after A has its text and handlers, so the copy must neither share the text nor
        // pass its tap on to A's handler.
        var copy = A.Host.Copy(A.Parent!.Host).Get<UIButton>()!;
        var button = new XUIButton(copy, _ => calls.Add("copy"));
        button.SetText("Row 1");
        button.InstallEventHandlers();

        copy.OnClick(default);
        copy.OnRelease(default);
        Tap();

        Assert.Equal(("Row 0", "Row 1"), (TextOf(A), TextOf(copy)));
        Assert.Equal(["copy", "click"], calls);

        static string TextOf(UIButton row) => row.Host.Below<UITextBlock>("TextBlock")!.Text;
    }

    [Fact]
    public void A_new_colour_is_what_the_states_work_from_until_the_button_is_restored()
    {
        var button = Install(StateType.AnimateBorderColours);
        button.SetBorderColour(new(0.25f, 0.5f, 0));

        A.OnClick(default);
        // The pressed look doubles the colour that was set: 0.25 and 0.5 become 0.5 and 1.
        // Restoring goes back to white, the colour before SetBorderColour.
        Assert.Equal((new Colour(0.5f, 1, 0), new Vector2(0.9f)), (Plate.VertexColour, A.Scale));

        button.RestoreToOriginal();
        Assert.Equal((Colour.White, Vector2.One), (Plate.VertexColour, A.Scale));
    }

    [Fact]
    public void Delayed_looks_come_late_and_an_early_release_cancels_the_pressed_one()
    {
        var button = Install(StateType.AnimateSize);
        button.SetPressedStateDelay(0.2f);
        screen.Step(5);

        Tap();
        // Press and release came without a step between them, well within the delay of 0.2
        // seconds, so the pressed look must not turn up later.
        Assert.Equal(1, ScaleAfter(20));

        button.SetReleasedStateDelay(0.2f);
        screen.Down(100, 30);
        // The steps add up, as the pair is evaluated from left to right: nothing has changed after
        // 10 steps, and after 15 the delay is over.
        Assert.Equal((1, 0.9f), (ScaleAfter(10), ScaleAfter(5)));
        screen.Up();
        Assert.Equal((0.9f, 1), (ScaleAfter(10), ScaleAfter(5)));
    }

    [Fact]
    public void A_radio_button_stays_down_until_it_is_deselected()
    {
        var button = Install(StateType.AnimateSizeTween);
        button.SetHoldEventHandler(_ => calls.Add("hold"));
        button.SetIsRadioButton();

        Tap();
        Assert.Equal(0.9f, ScaleAfter(30));
        button.DeselectRadioButton();

        Assert.Equal(1, ScaleAfter(30));
        // With the button set as a radio button, the tap reached the hold handler and not the
        // click handler that Install had given it.
        Assert.Equal(["hold"], calls);
    }

    [Fact]
    public void A_wrapper_that_is_bound_again_drives_the_new_element()
    {
        var button = Install(StateType.AnimateGraphics);

        button.Bind(screen.Get<UIButton>("B"), null);
        button.DisableButton();

        // A keeps its normal plate, so the wrapper has let go of it and disabled only B.
        Assert.Equal("Button_Green", Plate.AtlasSprite);
        Assert.Equal("Basic button", screen["B"].Host.Below<UIBorder>("Border")!.AtlasSprite);
    }

    XUIButton Install(StateType stateType)
    {
        var button = new XUIButton(A, _ => calls.Add("click"), stateType);
        button.InstallEventHandlers();
        return button;
    }

    /// <summary>
    /// No time passes between the two events, which makes this the shortest possible tap.
    /// </summary>
    void Tap()
    {
        A.OnClick(default);
        A.OnRelease(default);
    }

    float ScaleAfter(int steps)
    {
        screen.Step(steps);
        return A.Scale.X;
    }
}
