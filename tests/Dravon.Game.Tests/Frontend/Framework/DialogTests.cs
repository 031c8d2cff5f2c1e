using static Dravon.ModalToolTipDialog;

namespace Dravon.Game.Tests;

/// <summary>The frame's dialogs, touched in the real game.</summary>
public sealed class DialogTests : IDisposable
{
    readonly PlayedGame game = PlayedGame.Start();
    readonly List<string> answers = [];

    public DialogTests() => game.WaitUntil(() => UIManager.Instance.ProcessControlEvents, "the first screen");

    static ModalGenericDialog Box => ModalGenericDialog.FetchDialog()!;

    static UIHelper Faders => MenuController.Instance.UIHelper;

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_back_key_asks_before_the_game_is_left()
    {
        OpenQuitDialog();
        game.Driver.Tap("TextBlock:Prompt"); // the paper is no way out
        game.Driver.Wait(1);
        game.Driver.Tap("Button: No");
        game.Driver.WaitGone("UIRoot:QuitDialog");

        OpenQuitDialog();
        game.Driver.Tap(0.5f, 0.15f);
        game.Driver.WaitGone("UIRoot:QuitDialog");
        Assert.False(Window.QuitAsked);

        OpenQuitDialog();
        game.Driver.Tap("Button: Quit");
        Assert.True(Window.QuitAsked);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Messages_take_turns_and_each_keeps_its_own_handlers()
    {
        Ask("first");
        Ask("second");
        Press("Button: Action");
        Ask("third"); // while the first fades out
        Press("Button: Action2");
        game.Driver.Wait(0.5f);
        game.Driver.Back();
        game.Driver.Wait(1);

        Assert.Equal(["first yes", "second no", "third closed"], answers);
        Assert.False(Box.Showing);
        Assert.False(Faders.FaderActive);
    }

    [Fact]
    public void Enter_says_yes_once_the_question_could_be_read_and_what_is_grave_needs_a_click()
    {
        Ask("first");
        game.Driver.Yes();
        Assert.Empty(answers);

        game.Driver.Wait(1);
        game.Driver.Yes();
        game.Driver.Wait(1);
        Box.SetActionHandler(Note("grave yes"), grave: true);
        Box.InvokeDialog("grave", "For good?", "Yes");
        game.Driver.Wait(1);
        game.Driver.Yes();
        game.Driver.Back();

        Assert.Equal(["first yes", "first closed"], answers); // the close handler of the last message stays
    }

    [Theory]
    [InlineData("Action", "first yes")]
    [InlineData("Close", "first closed")]
    public void A_double_click_answers_one_message_and_leaves_the_next_to_be_read(string button, string answer)
    {
        Ask("first");
        Ask("second");
        game.Driver.Wait(0.5f);
        var place = UILocator.Locate($"Button: {button}")!.Value.Center;

        game.Driver.TapAt(place);
        game.Driver.Wait(0.25f);
        game.Driver.TapAt(place);
        game.Driver.Wait(1);

        Assert.Equal([answer], answers);
    }

    [Fact]
    public void A_dialog_closed_early_or_twice_harms_neither_itself_nor_another()
    {
        Ask("hasty");
        game.Loop.Step(2);
        ModalGenericDialog.ForceCloseDialog();
        game.Driver.Wait(1);

        OpenQuitDialog();
        Box.DismissDialogI();
        game.Driver.Wait(1);
        Assert.True(Faders.FaderActive);

        Ask("calm");
        game.Driver.Wait(0.5f);
        Assert.All(Box.Host.AllBelow<UIBorder>(), border => Assert.Equal(1, border.VertexColour.A));
        Assert.False(game.Driver.Sees("Button: Quit"));

        var reverted = false;
        MenuController.Instance.RevertToModeViaBackButton(5, () => reverted = true);
        game.Driver.Wait(1);
        Assert.True(reverted);
        Assert.Equal(["hasty closed", "calm closed"], answers);
        Assert.False(UIRoot.IsModalActive() || Faders.FaderActive);

        // The way back gives up on a dialog that does not close.
        Box.SetCloseHandler(null, autoDismissOnClose: false);
        Box.InvokeDialog("Stubborn", "", "OK");
        MenuController.Instance.RevertToModeViaBackButton(5, () => reverted = false);
        game.WaitUntil(() => !reverted, "the way back to give up", seconds: 5);
    }

    [Fact]
    public void Dialogs_over_each_other_close_in_any_order_and_never_take_the_controls_along()
    {
        string[] buttons = ["Button: Quit", "Button: Action", "Button: Option 1"];
        foreach (var order in (int[][])[[0, 1, 2], [0, 2, 1], [1, 0, 2], [1, 2, 0], [2, 0, 1], [2, 1, 0]])
        {
            var open = OpenThree();
            foreach (var (closed, next) in order.Index())
            {
                if (next == order[closed..].Max())
                    game.Driver.Back(); // the player can only close the uppermost
                else
                    open[next].DismissDialogI();
                game.Driver.Wait(0.5f);

                Assert.False(open[next].Showing);
                if (closed < 2)
                    Assert.True(game.Driver.Sees(buttons[order[(closed + 1)..].Max()]), string.Join(", ", order));
            }

            ExpectFreeScreen();
        }

        var left = OpenThree();
        MenuController.SetMode(MenuController.MenuModes.Archipelago);
        game.WaitUntil(() => MenuController.GetMode() == MenuController.MenuModes.Archipelago, "the map");
        foreach (var dialog in left)
            dialog.DismissDialogI();
        game.WaitUntil(() => MenuController.IsFreeForInput, "the controls");
        ExpectFreeScreen();
        Assert.Empty(game.Problems);

        ModalDialogBase[] OpenThree()
        {
            OpenQuitDialog();
            Ask("over it");
            var menu = ModalPopupMenuDialog.FetchDialog()!;
            menu.InvokeDialog(new(0, 5000), "Mirabel", [("Visit", Note("visit"))]);
            game.Driver.Wait(0.5f);
            return [ModalQuitDialog.FetchDialog()!, Box, menu];
        }

        void ExpectFreeScreen()
        {
            game.Driver.Wait(0.5f); // the darkening fades last
            Assert.True(MenuController.IsFreeForInput);
            Assert.False(UIRoot.IsModalActive() || Faders.FaderActive);
            Assert.True(game.Driver.Sees("Button: Map"));
        }
    }

    [Fact]
    public void A_server_wait_takes_touches_and_keys_at_once_and_shows_its_box_only_later()
    {
        Ask("behind");
        game.Driver.Wait(0.5f);

        UIHelper.ShowServerWaitDialog(1);
        game.Driver.Back();
        Assert.False(game.Driver.Sees("Button: Action") || UIHelper.WaitDialogIsActive());
        game.Driver.Wait(0.6f);
        UIHelper.ShowServerWaitDialog(1); // does not start the countdown again
        game.Driver.Wait(0.6f);
        Assert.True(UIHelper.WaitDialogIsActive());

        UIHelper.DismissServerWaitDialog();
        Press("Button: Action");
        Assert.Equal(["behind yes"], answers);
    }

    [Fact]
    public void The_popup_menu_stays_on_the_screen_and_answers_once()
    {
        MenuController.Instance.StartCoroutine(MenuController.Instance.EnsureGroupLoaded("Dialogs"));
        game.WaitUntil(() => !MenuController.Instance.ResourceBusy(), "the dialogs");
        ModalPopupMenuDialog.FetchDialog()!.InvokeDialog(
            new(0, 5000), "Mirabel", [("Visit", Note("visit")), ("Kick", Note("kick"))]);

        Press("Button: Option 2");
        ModalPopupMenuDialog.FetchDialog()!.Host.Below<UIButton>("Button: Option 1")!.OnRelease(default);

        game.Driver.WaitGone("UIRoot:PopupMenu");
        Assert.Equal(["kick"], answers);
    }

    [Fact]
    public void A_tip_ends_at_any_tap_or_with_its_text_and_a_locked_area_needs_one_back_key()
    {
        ShowTip(new Vector2(0.5f, 0.2f), "Gold", closeDelegate: () => answers.Add("tapped"));
        game.Driver.Wait(0.3f);
        game.Driver.Tap(0.6f, 0.115f); // the sea
        game.Driver.WaitGone("UIRoot:ToolTip");

        game.Run("tap \"Grid:XP\"\nwait 0.1\ntap \"Grid:XP\"\nwait 0.5"); // a double click
        Assert.True(game.Driver.Sees("UIRoot:ToolTip"));
        game.Run("tap \"Grid:XP\"\nwait 0.5");
        Assert.False(game.Driver.Sees("UIRoot:ToolTip"));

        // Two locked islands say the same.
        ShowTip(new Vector2(0.2f, 0.2f), "Locked");
        game.Run("wait 0.3\ntap 0.6 0.115");
        ShowTip(new Vector2(0.8f, 0.4f), "Locked");
        game.Driver.Wait(0.5f);
        Assert.True(game.Driver.Sees("UIRoot:ToolTip"));

        ShowTip(new Vector2(0.5f, 0.2f), "3s", updateDelegate: () => "", closeDelegate: () => answers.Add("over"));
        game.Loop.Step();

        var flares = new SceneObject("Camera: Flares Cards").Add<Camera>();
        ModalNewLockedAreaDialog.Show("ButtonIcon_Squad", "Squad", "", "", () => answers.Add("squad"));
        ModalNewLockedAreaDialog.Show("ButtonIcon_GetCards", "Cards", "", "", () => answers.Add("cards"));
        Assert.False(flares.Enabled);
        game.Driver.Back();

        Assert.True(flares.Enabled);
        Assert.Equal(["tapped", "over", "cards"], answers);
        OpenQuitDialog();
    }

    [Fact]
    public void A_round_icon_tells_its_name_to_a_pointer_that_rests_there_unless_it_has_clicked()
    {
        game.Driver.WaitFor("Button: Free Gems");
        var icon = Driver.Locate!("Button: Free Gems")!.Value.Center;
        PointAt(icon);
        Assert.True(game.Driver.Sees("UIRoot:ToolTip"));
        PointAt(icon / 2);
        Assert.False(game.Driver.Sees("UIRoot:ToolTip"));

        Input.SimulateMouse(icon);
        game.Driver.Wait(0.1f);
        Input.SimulateButton(MouseButton.Left, down: true);
        game.Driver.Wait(1);
        Assert.False(game.Driver.Sees("UIRoot:ToolTip"));

        void PointAt(Vector2 place)
        {
            Input.SimulateMouse(place);
            game.Driver.Wait(1);
        }
    }

    void Ask(string title)
    {
        Box.SetActionHandler(Note($"{title} yes"));
        Box.SetAction2Handler(Note($"{title} no"));
        Box.SetCloseHandler(Note($"{title} closed"));
        Box.InvokeDialog(title, "Really?", "Yes", "No", null);
    }

    Action<UIControl> Note(string answer) => _ => answers.Add(answer);

    void Press(string button)
    {
        game.Driver.Wait(0.5f);
        game.Driver.Tap(button);
    }

    void OpenQuitDialog()
    {
        game.Driver.Back();
        game.Driver.WaitFor("Button: Quit");
        game.Driver.Wait(0.3f);
    }
}
