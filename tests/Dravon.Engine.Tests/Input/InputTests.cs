/*
 * Feeds simulated mouse, finger, key and text events into a headless loop and checks what a game
 * would read from them. Click and Press send a whole press and release without a step between, and
 * Watch then steps the loop and gathers the touches seen on the way. The later tests lay a text
 * line or a question box over the game, and check that it takes the input meant for it and lets
 * the rest through.
 */
namespace Dravon.Engine.Tests;

public sealed class InputTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless();

    public void Dispose() => loop.Dispose();

    [Fact]
    public void Two_clicks_between_two_steps_are_each_seen_to_begin_and_end_where_they_were()
    {
        Click(new(10, 20));
        Click(new(30, 40));

        // Both clicks are over before the first step, so their phases have to be kept and handed
        // out later. Six steps leave room for a surplus phase to show up.
        Assert.Equal(
            [(TouchPhase.Began, 10f), (TouchPhase.Ended, 10), (TouchPhase.Began, 30), (TouchPhase.Ended, 30)],
            Watch(6).Select(touch => (touch.Phase, touch.Position.X)));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)] // twenty pictures a second: three steps share what has gathered
    public void A_fling_has_the_speed_of_the_hand_in_every_step(int stepsPerPicture)
    {
        var hand = new Vector2(100, 100);
        Input.SimulateFinger(0, hand, down: true);
        loop.Step();

        for (var picture = 0; picture < 4; picture++)
        {
            // Two reports of 10 units fall to each step, which makes 20 units in 1/60 s, or 1200 a
            // second. With three steps to a picture, six reports arrive at once and their 60 units
            // must be shared out as 20 for each step.
            for (var report = 0; report < stepsPerPicture * 2; report++)
                Input.SimulateFinger(0, hand += new Vector2(0, 1200f / 120), down: true);
            for (var due = stepsPerPicture; due > 0; due--)
            {
                GameLoop.Step(1 / 60f, drawn: due == 1, stepsDue: due);
                Assert.Equal(1200, Input.Touches[0].Moved.Y / Input.Touches[0].Seconds, 0.5f);
            }
        }
    }

    [Fact]
    public void Alt_adds_a_mirrored_finger_that_parts_at_twice_the_speed_of_the_hand()
    {
        Input.SimulateKey(Key.LeftAlt, true);
        Input.SimulateMouse(new(300, 480));
        Input.SimulateButton(MouseButton.Right, true);
        Input.SimulateMouse(new(305, 480));
        loop.Step(2);

        var (first, second) = (Input.Touches[0], Input.Touches[1]);
        // The mirror lies at x = 270, since 2 * 270 - 305 = 235. The hand goes 5 to the right and
        // its image 5 to the left, so they part by 10 in 1/60 s, which is 600 a second.
        Assert.Equal(new Vector2(235, 480), second.Position);
        Assert.Equal(600, (first.Moved - second.Moved).X / first.Seconds, 0.5f);
        Assert.Equal(first.MaxPressure, first.Pressure);
    }

    [Fact]
    public void The_right_button_turns_a_view_that_lies_under_it_and_presses_hard_elsewhere()
    {
        // The first drag runs from 50 to 85 and stays within the view, so it turns by 35 and makes
        // no finger. The second begins outside and becomes a finger at full pressure.
        Input.TurnsAt = static point => point.X < 100;
        Assert.Equal((35, 0, 0f), DragRight(from: 50));
        Assert.Equal((0, 1, 1f), DragRight(from: 150));

        (float Turn, int Fingers, float Pressure) DragRight(float from)
        {
            Input.SimulateMouse(new(from, 20));
            Input.SimulateButton(MouseButton.Right, down: true);
            Input.SimulateMouse(new(from + 35, 20));
            loop.Step();
            var seen = (Input.Turn, Input.Touches.Length, Input.Touches is [var touch, ..] ? touch.Pressure : 0);
            Input.SimulateButton(MouseButton.Right, down: false);
            // Going back after the release must not turn the view, and it leaves the pointer clear
            // for the next drag.
            Input.SimulateMouse(new(from, 20));
            loop.Step(2);
            Assert.Equal((0, 0), (Input.Turn, Input.Touches.Length));
            return seen;
        }
    }

    [Fact]
    public void Losing_the_focus_cancels_the_touch_and_lets_go_of_the_keys()
    {
        Input.SimulateKey(Key.W, true);
        Input.SimulateButton(MouseButton.Left, true);
        Input.SimulateFocusLoss();
        // The touch has already been cancelled, so this late release must not add an Ended phase.
        Input.SimulateButton(MouseButton.Left, false);

        Assert.Equal([TouchPhase.Began, TouchPhase.Canceled], Watch(4).Select(touch => touch.Phase));
        Assert.False(Input.Held(Key.W));
    }

    [Fact]
    public void The_text_line_edits_whole_letters_and_keeps_the_keys_to_itself()
    {
        Window.Clipboard = "x\ny and more";
        var entry = TextEntry.Open("ab", new(MaxLength: 6))!;
        // One visible letter made of two code points and four chars, which just fills the limit of
        // 6. Backspace has to remove it whole, and Left then puts the caret between a and b.
        Input.SimulateText("👍🏽");
        Press(Key.Backspace, Key.Left);
        Input.SimulateKey(Key.LeftControl, true);
        Press(Key.V, Key.Escape);
        loop.Step();

        // The line break is pasted as a space, and only the four characters "x y " still fit
        // beside "ab". Escape closes the line as cancelled but leaves its text.
        Assert.Equal(("ax y b", true, false), (entry.Text, entry.Cancelled, entry.Visible));
        Assert.False(Input.BackPressed || Input.Held(Key.LeftControl));

        // With the line closed, Escape reaches the game, where it counts as pressed for a single
        // step.
        Press(Key.Escape);
        Assert.True(loop.StepUntil(() => Input.BackPressed, 3));
        loop.Step();
        Assert.False(Input.BackPressed);
    }

    [Fact]
    public void What_is_typed_after_marking_all_takes_its_place()
    {
        var entry = TextEntry.Open("Any guards?")!;
        MarkAll();
        // A modifier pressed on the way to a capital letter must not undo the marking.
        Press(Key.LeftShift);
        Input.SimulateText("Help!");
        loop.Step();
        Assert.Equal("Help!", entry.Text);

        MarkAll();
        // Right drops the marking and leaves the caret at the end, so Backspace takes only the
        // last letter.
        Press(Key.Right, Key.Backspace);
        loop.Step(2);
        Assert.Equal("Help", entry.Text);

        MarkAll();
        Press(Key.Backspace);
        loop.Step();
        Assert.Equal("", entry.Text);

        void MarkAll()
        {
            Input.SimulateKey(Key.LeftControl, true);
            Press(Key.A, Key.V); // nothing was copied, so the text stays
            Input.SimulateKey(Key.LeftControl, false);
            loop.Step();
        }
    }

    [Fact]
    public void A_click_on_the_text_line_puts_the_caret_there_and_reaches_nothing_below()
    {
        var entry = TextEntry.Open("Captain Juna")!;
        // The left edge stands for a caret before the first letter, as the text typed next shows;
        // the right edge further down stands for the end.
        Input.SimulateMouse(new(1, 20));
        Input.SimulateButton(MouseButton.Left, down: true);
        Assert.Empty(Watch(3));
        Assert.False(Input.Held(MouseButton.Left));
        Input.SimulateButton(MouseButton.Left, down: false);
        Input.SimulateText("O ");
        loop.Step();
        Assert.Equal("O Captain Juna", entry.Text);

        Click(new(Window.Width - 1, 20));
        Assert.Empty(Watch(6));
        Input.SimulateText("!");
        loop.Step();
        Assert.Equal("O Captain Juna!", entry.Text);

        // Half way up the window the click misses the line and goes to the game.
        Click(new(1, Window.Height / 2));
        Assert.NotEmpty(Watch(6));
    }

    [Fact]
    public void The_letters_of_a_text_longer_than_its_field_stay_below_the_pointer()
    {
        TextField? field = new(new(100, 300, 200, 50), TextSize: 28);
        var entry = TextEntry.Open("Mabel Grabwick the Third, of the Seven Lost Islands", new(Field: () => field))!;
        Click(new(200, 325));
        loop.Step(6);
        var clicked = entry.Caret;
        // If the first click had made the text scroll, the same point would now lie over another
        // letter.
        Click(new(200, 325));
        loop.Step(6);
        Assert.Equal(clicked, entry.Caret);
        Assert.InRange(clicked, 1, entry.Text.Length - 1);

        Click(new(285, 325));
        loop.Step(6);
        Assert.Equal(entry.Text.Length, entry.Caret);

        // Moves the caret far back from the end, so that the view has to follow it. A click near
        // the left edge must then find letters before the caret, yet not the start of the text.
        Press([.. Enumerable.Repeat(Key.Left, 30)]);
        loop.Step(6);
        var edited = entry.Caret;
        Click(new(125, 325));
        loop.Step(6);
        Assert.InRange(entry.Caret, 1, edited - 2); // the letters before the caret were in view
    }

    [Fact]
    public void A_text_line_over_a_field_follows_it_and_puts_the_caret_into_the_clicked_row()
    {
        TextField? field = new(new(100, 300, 200, 120), TextSize: 28, Wraps: true);
        var entry = TextEntry.Open("All gulls keep away from my chips", new(Field: () => field))!;
        Click(new(110, 415));
        Input.SimulateText("1");
        loop.Step(6);
        Click(new(290, 415));
        Input.SimulateText("2");
        loop.Step(6);
        Assert.StartsWith("1All", entry.Text, StringComparison.Ordinal);
        // The right end of the first row lies well before the end of the text, because the text
        // wraps.
        Assert.InRange(entry.Text.IndexOf('2'), 5, 25);

        Click(new(110, 20));
        Assert.NotEmpty(Watch(6));
        // The lambda reads this variable anew, so the line moves with it: the click at its new
        // place is caught, and with null there is no place left to catch one.
        field = new(new(0, 0, 200, 50), TextSize: 28);
        Click(new(1, 20));
        Assert.Empty(Watch(6));
        field = null;
        Click(new(1, 20));
        Assert.NotEmpty(Watch(6));
    }

    [Fact]
    public void A_question_takes_the_touches_and_is_answered_once()
    {
        var answers = new List<string?>();
        Input.SimulateFinger(0, new(5, 5), down: true);
        loop.Step();
        Window.Ask("Lost", "The connection is gone.", ["Quit", "Retry"], answers.Add);
        // The finger is still down, so the game is told that its touch is cancelled, and nothing
        // of it while the box is open.
        Assert.Equal([TouchPhase.Canceled], Watch(3).Select(touch => touch.Phase));

        Input.SimulateFinger(0, new(5, 5), down: false);
        var retry = Window.LocateAnswer("Retry")!.Value.Center;
        DoubleClick(retry);
        // The second click finds the box already answered. It must neither answer again nor fall
        // through to the game.
        Assert.Empty(Watch(6));
        Assert.Equal(["Retry"], answers);

        loop.Step(60);
        Window.Ask("Lost", "Still no connection.", ["Quit", "Retry"], answers.Add);
        Window.Ask("Again", "", ["Quit", "Yes"], answers.Add);
        loop.Step(60);
        DoubleClick(retry); // only the first box is answered
        Assert.Empty(Watch(6));
        // Escape answers the second box with null and is not passed on as BackPressed.
        Press(Key.Escape);
        Assert.False(loop.StepUntil(() => Input.BackPressed, 3));
        Assert.Equal(["Retry", "Retry", null], answers);

        static void DoubleClick(Vector2 where)
        {
            Click(where);
            Click(where);
        }
    }

    [Fact]
    public void Questions_wait_for_their_turn_and_an_answer_that_asks_goes_first()
    {
        var answers = new List<string?>();
        var entry = TextEntry.Open("mine")!;
        // Asks from within its own answer, and "Sure?" comes before the questions that were
        // already waiting.
        Window.Ask("First", "", ["Go on", "Stop"], answer =>
        {
            answers.Add(answer);
            Window.Ask("Sure?", "", ["Yes"], answers.Add);
        });
        Window.AskForText("Second", "", ["Cancel", "OK"], (button, text) => answers.Add($"{button} {text}"));
        Window.Ask("Third", "", ["Leave"], _ => Window.Quit());
        Window.Ask("Last", "", ["Never"], answers.Add);

        Click(Window.LocateAnswer("Go on")!.Value.Center);
        loop.Step(60); // or the next click is still meant for what lay there before
        Click(Window.LocateAnswer("Yes")!.Value.Center);
        loop.Step(3);
        Input.SimulateText("typed");
        // Enter presses the last button, OK. The typed text goes to the question and leaves the
        // entry opened earlier as it was.
        Press(Key.Enter);
        loop.Step(60);
        Click(Window.LocateAnswer("Leave")!.Value.Center);
        loop.Step(3);

        Assert.Equal(["Go on", "Yes", "OK typed"], answers);
        Assert.Equal(("mine", true), (entry.Text, entry.Visible));
        Assert.False(Window.Asking); // a program that ends asks nothing more
    }

    [Fact]
    public void A_question_is_not_answered_by_what_was_meant_for_the_game_below()
    {
        var answers = new List<string?>();
        // Opened only to learn where the button lies, then dropped, so that a click can be sent
        // before the real question has been up for a while.
        Window.Ask("Elsewhere", "", ["No", "Yes"], answers.Add);
        var yes = Window.LocateAnswer("Yes")!.Value.Center;
        Window.DropQuestions();
        Click(yes);
        loop.Step(3);

        Window.Ask("Notices?", "", ["No", "Yes"], answers.Add);
        Click(yes);
        Press(Key.Enter);
        loop.Step(3);
        Assert.Empty(answers);

        // After 60 steps the box accepts answers, and the same key that was ignored before now
        // chooses the last button.
        loop.Step(60);
        Press(Key.Enter);
        loop.Step(3);
        Assert.Equal(["Yes"], answers);
    }

    static void Click(Vector2 where)
    {
        Input.SimulateMouse(where);
        Input.SimulateButton(MouseButton.Left, true);
        Input.SimulateButton(MouseButton.Left, false);
    }

    static void Press(params Key[] keys)
    {
        foreach (var key in keys)
        {
            Input.SimulateKey(key, true);
            Input.SimulateKey(key, false);
        }
    }

    /// <summary>
    /// A touch that lasts for several steps is in the result once for each of them.
    /// </summary>
    List<Touch> Watch(int steps)
    {
        var seen = new List<Touch>();
        for (var i = 0; i < steps; i++)
        {
            loop.Step();
            seen.AddRange(Input.Touches);
        }

        return seen;
    }
}
