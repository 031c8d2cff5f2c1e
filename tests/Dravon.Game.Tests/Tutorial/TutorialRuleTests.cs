/*
 * Checks the tutorial against a whole game that is played in-process: scripts are parsed, lesson
 * flags saved and reloaded, guide pages turned, and the pointing hand and the reminders provoked.
 * Most cases begin with AtHome, which hands back a started game that the caller disposes, then
 * drive it with Run scripts or Driver calls and read the outcome from singletons such as Lessons,
 * Profile and Guide. Game time passes only through waits, so their lengths and their order are
 * part of what is checked. IsActive, IsDrawn, SetVisibility and TrackElement are static members of
 * UITutorialArrow, brought in by the using below.
 */
using Dravon.Server;
using static Dravon.UITutorialArrow;

namespace Dravon.Game.Tests;

/// <summary>The steps' status, the guides' texts, the hand and the reminders.</summary>
public sealed class TutorialRuleTests
{
    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    static ProfileManager Profile => ProfileManager.Instance;

    /// <summary>
    /// Looked up afresh on each use, so it follows the dialog that exists at that moment; the
    /// result is null once the dialog is gone, despite the operator that silences the compiler.
    /// </summary>
    static TutorialDialog Guide => TutorialDialog.FindDialogObject("UIRoot:TutorialDialog")!;

    /// <summary>
    /// The junior profile is laid down first and the caller's change second, so a case can override
    /// what LessonSteps.Junior has set. Both run before the game starts; a later change to the
    /// player has to go through game.Edit.
    /// </summary>
    static PlayedGame AtHome(Action<PlayerProfile>? prepare = null)
    {
        var game = PlayedGame.Start(
            player =>
            {
                LessonSteps.Junior(player);
                prepare?.Invoke(player);
            },
            tutorial: true);
        game.Driver.Wait(0.5f); // the island has looked for a lesson
        return game;
    }

    /// <summary>
    /// Sides alternate from startSide 0, and an explicit side restarts the alternation from there.
    /// A skin ID stays in force until another replaces it, hence B1x after A0x. In the last case A
    /// is put on side 1, and both 7 and "left" come out as side 0; for C that is not the turn it
    /// would have had after B.
    /// </summary>
    [Theory]
    [InlineData("A<SWAP>B<SWAP><SKIN:0>C<SWAP>D", "A0 B1 C0 D1")]
    [InlineData("A<SWAP><SWAP>B", "A0 B0")] // an empty line takes its turn
    [InlineData("<SKINID:x>A<SWAP>B<SWAP><SKINID:y>C", "A0x B1x C0y")]
    [InlineData("<SKIN:1>A<SWAP><SKIN:7>B<SWAP><SKIN:left>C", "A1 B0 C0")]
    public void The_sides_take_turns_unless_a_line_names_its_own(string text, string script) => Assert.Equal(
        script.Split(' '),
        ConversationText.Script(ConversationText.Pieces(text), startSide: 0)
            .Select(line => $"{line.Text}{line.Side}{line.SkinID}"));

    /// <summary>
    /// The tag counts in either case, two tags in a row yield no empty page between them, and the
    /// line break after the second tag does not become part of "three".
    /// </summary>
    [Fact]
    public void Empty_pages_and_leading_line_breaks_are_dropped() =>
        Assert.Equal(["one", "two", "three"], ConversationText.ParseMessage("one<cr><cr>two<CR>\nthree"));

    [Fact]
    public void The_whole_status_is_written_back_in_its_order_and_still_after_a_reboot_has_dropped_a_write()
    {
        // Filled inside the callback, because the profile's own flags can be read only while the
        // player is being prepared; the expectation at the end needs them again.
        string[] known = [];
        using var game = AtHome(player =>
        {
            var data = player.State<ClientData>();
            known = data.Texts;
            // Foreign and malformed entries go in front of the real ones. Of these, c:2 is
            // expected back as c:1, while d and e:f:1 have no readable name and number and are
            // expected to vanish.
            data.Texts = ["a:1", "b:0", "c:2", "d", "e:f:1", .. known];
        });

        Lessons.Reset("generalBuff");
        // Kept so that the reboot can be noticed: the wait ends when this old controller has been
        // destroyed and therefore compares equal to null.
        var menus = MenuController.Instance;
        ServerErrorHandler.ForceRestart();
        game.WaitUntil(() => menus == null, "the reboot");
        game.WaitForFrontEnd();
        // The reboot came right after the first reset and lost it, so it is made again, together
        // with a second one. The wait that follows lets both be written before the game restarts
        // from what was saved.
        Lessons.Reset("generalBuff");
        Lessons.Reset("firstVIP");
        game.Run("wait 1");
        game.Restart();

        // Order matters here: the added entries first, then the known flags in their old sequence.
        // Only the two reset lessons differ, their last character being exchanged, so firstVIP:1
        // becomes firstVIP:0.
        Assert.Equal(
            ["a:1", "b:0", "c:1", .. known.Select(flag => flag is "generalBuff:1" or "firstVIP:1" ? $"{flag[..^1]}0" : flag)],
            Profile.ClientData!);
        Assert.True(Lessons.IsActive("firstVIP") && Lessons.IsComplete("enterName_1"));
        // A name without a flag is in none of the three states, so "not complete" must not be read
        // as "active" or "pending".
        Assert.False(Lessons.IsComplete("unheardOf") || Lessons.IsActive("unheardOf") || Lessons.IsPending("unheardOf"));
    }

    [Fact]
    public void Only_the_active_lessons_mission_makes_the_squad_stronger()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, tutorial: true);

        // The factor depends on the stage, falling from 2 to 1.8 and standing at 2 again in the
        // fourth. A mission that is not the active lesson's gets the neutral factor 1.
        Assert.Equal([2, 1.9f, 1.8f, 2], Enumerable.Range(0, 4).Select(stage => Lessons.GetActiveTutorialMissionScaling("boot1", stage)));
        Assert.Equal(1, Lessons.GetActiveTutorialMissionScaling("isle01", 0));
    }

    [Fact]
    public void A_page_pays_the_reward_of_a_quest_once()
    {
        using var game = AtHome();
        var gems = Profile.Gems;

        // Both pages carry the same reward tag. The first shows the reward grid, the second must
        // hide it again, and the purse grows by 5 in all, where a second payment would make it 10.
        TutorialDialog.ShowCharacterConversation(["<SKIN:0><REWARD:q01>Here.<cr><REWARD:q01>Again?"], null);
        game.Driver.WaitFor("Guide");
        var reward = Guide.Host.Need<UIGrid>("Grid: Commodity");
        Assert.Equal(("Here.", true), (Guide.PageText, reward.GetIsVisibleInHierarchy()));

        game.Run("tap \"Guide\"\nwait for \"Guide\"");
        Assert.Equal(("Again?", false), (Guide.PageText, reward.GetIsVisibleInHierarchy()));
        game.Run("tap \"Guide\"\nwait 3");
        Assert.Equal(gems + 5, Profile.Gems);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(0, "Grid:AnimatedBubble")]
    [InlineData(1, "Grid:EnemyAnimatedBubble")]
    public void The_bubble_stands_at_its_full_size_on_every_page(int side, string bubble)
    {
        using var game = AtHome();
        TutorialDialog.ShowCharacterConversation([$"<SKIN:{side}>one<cr>two"], null);

        foreach (var page in (string[])["one", "two"])
        {
            // The half second lets the bubble finish growing before it is measured. The second
            // round matters as much as the first, since the bubble is used again for the next
            // page.
            game.Run("wait for \"Guide\"\nwait 0.5");
            Assert.Equal(page, Guide.PageText);
            Assert.Equal(1, Guide.Host.Need<UIGrid>(bubble).Scale.X, tolerance: 0.01f);
            game.Driver.Tap("Guide");
        }
    }

    [Fact]
    public void A_click_meant_for_what_lay_there_before_does_not_turn_the_first_page()
    {
        using var game = AtHome();
        TutorialDialog.ShowCharacterConversation(["one<cr>two"], null);
        // Waits only for the mode, not for the guide to be ready for a tap, so the next tap, given
        // by position, lands in the short time in which it must be ignored. After WaitFor a tap on
        // the guide does turn the page.
        game.WaitUntil(() => Guide.GetGMode() == TutorialDialog.GMode.OnScreen, "the first page");
        game.Driver.Tap(0.5f, 0.3f);
        game.Driver.WaitFor("Guide");
        Assert.Equal("one", Guide.PageText);

        game.Driver.Tap("Guide");
        game.Driver.WaitFor("Guide");
        Assert.Equal("two", Guide.PageText);
    }

    [Fact]
    public void A_conversation_that_loses_its_dialog_holds_nothing_back()
    {
        using var game = AtHome();
        var finished = false;
        TutorialDialog.ShowCharacterConversation(["one", "two"], () => finished = true);
        game.Driver.WaitFor("Guide");

        // Takes the dialog away from under a conversation that has a page left. The tap on the
        // building shows that input gets through again, and the callback must not run, as the
        // conversation was not played to its end.
        EngineObject.Destroy(Guide.Host);
        game.Run("""tap "Building:HQ" """);

        Assert.False(TutorialDialog.IsActiveCheap() || finished);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_hand_waits_as_long_as_it_is_told_and_hides_with_its_target()
    {
        using var game = AtHome();
        game.Run("wait 1");

        Lesson.FreeGacha.Give();
        game.Driver.Wait(0.2f);
        // The delay is bracketed: 0.2 and 1.6 seconds after the lesson was given the hand is not
        // drawn, at 2.2 seconds it is. DrawnAfter lets time pass, so the operands must keep their
        // order.
        Assert.True(IsActive() && !DrawnAfter(1.6f) && DrawnAfter(0.4f));

        // Hiding makes the hand inactive at once. Shown again it waits anew, but shorter: not yet
        // drawn after 0.4 seconds, drawn after 0.6.
        SetVisibility(UIElement.VisibilityType.Hidden);
        Assert.False(IsActive() || DrawnAfter(1));
        SetVisibility(UIElement.VisibilityType.Visible);
        Assert.True(!DrawnAfter(0.4f) && DrawnAfter(0.2f));

        // Only the element pointed at is switched off; the hand has to notice that by itself
        // within a tenth of a second.
        TrackElement()!.Host.Active = false;
        Assert.False(DrawnAfter(0.1f));

        bool DrawnAfter(float seconds)
        {
            game.Driver.Wait(seconds);
            return IsDrawn;
        }
    }

    [Fact]
    public void The_hand_hides_behind_a_dialog_and_goes_with_its_reason()
    {
        using var game = AtHome();
        Lesson.FreeGacha.Give();
        // Longer than the delay of about two seconds before the hand is drawn.
        game.Driver.Wait(2.5f);
        Assert.True(IsDrawn);

        game.Run("back\nwait 1"); // asks whether to quit
        // A dialog in front only suppresses the drawing. The hand stays active, which is why it
        // returns without a new lesson when the dialog closes.
        Assert.True(IsActive() && !IsDrawn);
        game.Run("back\nwait 1");
        Assert.True(IsDrawn);

        Window.Ask("Bell", "May it ring?", ["Yes"], _ => { });
        game.Driver.Wait(1);
        Assert.True(IsActive() && !IsDrawn);
        game.Run("tap Yes\nwait 1");
        Assert.True(IsDrawn);

        Lesson.FreeGacha.End();
        // Ending the lesson deactivates the hand immediately, whereas the picture may take until
        // the next steps to go, hence the short wait before the second check.
        Assert.False(IsActive());
        game.Driver.Wait(0.1f);
        Assert.False(IsDrawn);
    }

    [Fact]
    public void The_hand_leaves_the_name_in_view_that_it_asks_to_confirm()
    {
        using var game = AtHome();
        // The profile from AtHome has this lesson complete, so it is opened again for the hand to
        // have a reason to point at the button.
        Lessons.Reset("enterName_1");
        TutorialDialog.OpenTutorialDialogInput("TUTORIALDIALOG_EnterName", () => { });
        game.Run("wait for \"Button: Text\"\ntap \"Button: Text\"\ntype \"Mabel\"\nwait 1");

        var name = Guide.Host.Need("Grid:Input").Need<UISystemText>("SystemText").Get<Renderer>()!.Bounds;
        var hand = SceneObject.All<UITutorialArrow>()[0].Host.Need<UIImage>("Image").Get<Renderer>()!.Bounds;

        Assert.True(IsDrawn);
        // The name's box is given the depth of the hand's. Otherwise two boxes at different depths
        // would not overlap even if the hand covered the name on screen.
        Assert.False(hand.Overlaps(name with { Min = name.Min.XY.WithZ(hand.Min.Z), Max = name.Max.XY.WithZ(hand.Max.Z) }));
    }

    [Fact]
    public void Enter_ends_the_typing_of_a_name_and_then_confirms_it()
    {
        using var game = AtHome();
        var confirmed = "";
        TutorialDialog.OpenTutorialDialogInput("TUTORIALDIALOG_EnterName", () => confirmed = Guide.InputText);
        game.Run("wait for \"Button: Text\"\nwait 0.5\nback\nwait 0.1\ntype \"\"\nwait 0.1");
        // Taken while the entry is empty. Pressing the button then changes the page's text instead
        // of accepting, and typing a name must bring this text back.
        var question = Guide.PageText;
        game.Run("tap \"Button: Action\"\nwait 0.1");
        Assert.NotEqual(question, Guide.PageText);

        game.Run("type \"Mabel\"\nwait 1");
        Assert.Equal(question, Guide.PageText);
        game.Driver.Yes();
        Assert.Equal("Mabel", confirmed);
    }

    [Fact]
    public void A_name_that_is_confirmed_with_hasty_clicks_is_not_asked_for_again()
    {
        using var game = AtHome();
        TutorialDialog.OpenTutorialDialogInput("TUTORIALDIALOG_EnterName", () => TutorialDialog.CloseTutorialDialog(null));
        game.Run("""
            wait for "Button: Text"
            tap "Button: Text"
            type "Mabel"
            wait 1
            """);
        // The place is measured once and tapped four times by position, because the button may not
        // be found any more when the dialog is already leaving. The first tap closes it; the
        // others must not open the text entry again.
        var button = Driver.Locate!("Button: Action")!.Value.Center;
        for (var click = 0; click < 4; click++)
            game.Driver.TapAt(button); // the dialog slides away under the pointer
        game.Run("wait 1");

        Assert.Null(TextEntry.Current);
        Assert.False(TutorialDialog.IsActiveCheap());
    }

    [Fact]
    public void A_mark_over_the_island_is_drawn_once_and_leaves_nothing_behind()
    {
        using var game = AtHome();
        // Marks without a root are left out, so only those that hang in a canvas tree count.
        static int Marks() => SceneObject.All<UIGrid>().Count(mark => mark.Name == "Hand Mark" && mark.Root != null);

        var mark = new HandMark();
        mark.Set(LevelBuilder.Instance.PiersObj!.Transform, Vector3.Zero, Vector3.Zero);
        game.Driver.Wait(1);
        Assert.Equal(1, Marks());

        mark.Remove();
        game.Driver.Wait(1);
        Assert.Equal(0, Marks());
    }

    [Fact]
    public void Reminders_keep_their_distance_and_come_in_their_order()
    {
        using var game = AtHome(player => player.Give(Commodities.Hero, 1));
        // With 99 the free pack's reminder is held far off, while the other two may come at any
        // time.
        var tunables = MetaConstsManager.MetaConsts;
        (tunables.MinGachaNagInterval, tunables.MinSquadLevelNagInterval, tunables.MinHeroPointsNagInterval) = (99, 0, 0);
        TutorialEventManager.ResetNagInterval();

        // Three checks pass without a reminder and the fourth brings one. Which one it was shows
        // after Yes, when the squad screen opens with the expected card.
        Assert.Equal([false, false, false, true], Enumerable.Range(0, 4).Select(_ => UITutorialArrowHelpers.CheckTutorialNags()));
        game.Run("wait 2\ntap \"Button:Yes\"\nwait for \"Button:FireToggle\"");
        Assert.Equal([Profile.FindCard("squad0001_1_1")!.IID], MenuMode_SquadMember.SquadCardList); // the first of equals

        Lessons.Hints = false;
        // Twenty checks are far more than the four that sufficed above. With hints off they must
        // not leave any count behind either, which would otherwise take effect once hints are on
        // again.
        Assert.DoesNotContain(true, Enumerable.Range(0, 20).Select(_ => UITutorialArrowHelpers.CheckTutorialNags()));
        Assert.Equal(0, Lessons.MissionsSinceAnyNag.Count);

        Lessons.Hints = true;
        Assert.False(TutorialDialog.DoSquadLevelNag()); // once is enough
    }

    /// <summary>
    /// The first two cases stand on either side of the limit: 180 medals are one too few, 181
    /// suffice. The third has the medals but the boat without its _1 level, and so no seat.
    /// </summary>
    [Theory]
    [InlineData(180, "barrackSquadGull_1", false)]
    [InlineData(181, "barrackSquadGull_1", true)]
    [InlineData(181, "barrackSquadGull", false)]
    public void A_promotion_is_recommended_only_if_medals_are_left_over_and_the_boat_has_a_seat(
        int medals, string boat, bool reminded)
    {
        using var game = AtHome(player =>
        {
            player.FindByFID("squad0001_1_1")!.FID = "squad0001_1_5";
            player.FindByFID("barrackSquadGull")!.FID = boat;
            player.FindByFID("commodityMedalBlue")!.Value = medals;
        });

        Assert.Equal(reminded, TutorialDialog.DoSquadPromoteNag());
    }

    [Fact]
    public void The_reminder_of_the_free_pack_leads_to_it()
    {
        using var game = AtHome();
        var novice = new Novice(game);

        Assert.True(TutorialDialog.DoGachaNag());
        // Acts until no lesson is given any more. The limit of five moves turns a hand that leads
        // nowhere into a failure instead of an endless loop.
        novice.PlayUntil(() => !Lesson.IsOneGiven, mostMoves: 5);

        Assert.Equal(MenuModes.Gacha, MenuController.GetMode());
    }

    [Fact]
    public void A_captain_with_an_idle_builder_and_an_empty_purse_is_sent_to_the_map()
    {
        using var game = AtHome();
        Assert.False(TutorialDialog.DoGoldNag());
        // Both currencies are emptied in the running game. The check before it shows that the same
        // captain is left alone as long as the purse is filled.
        game.Edit(player => player.FindByFID(Commodities.Gold)!.Value = player.FindByFID(Commodities.Oil)!.Value = 0);

        Assert.True(TutorialDialog.DoGoldNag());
        game.Run("wait 2\ntap \"Button:Yes\"\nwait 4");

        Assert.Equal(MenuModes.Archipelago, MenuController.GetMode());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_reminder_of_parcels_leads_to_them()
    {
        // The parcels have to be in the inbox before the game starts, so they are added while the
        // player is prepared.
        using var game = AtHome(player => Inbox.Of(player).Welcome(player));
        var novice = new Novice(game);
        game.Run("wait 3");

        Assert.True(TutorialDialog.DoInboxNag());
        novice.PlayUntil(() => !Lesson.IsOneGiven, mostMoves: 5);

        Assert.True(ModalLeftStripDialog.IsChatWindowActive() && !IsActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_unguarded_path_is_shown()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.FinishTutorial(player);
                // Without this guard one path to the island has no defence, which is what the
                // reminder looks for.
                player.Remove(player.FindByFID("buildingGuardWave_1")!);
            },
            tutorial: true);

        Assert.True(TutorialDialog.DoEmptyPathNag());
        game.Run("tap \"Guide\"\nwait 2");

        // Passes only if exactly one of the six paths is being shown; none or several would both
        // fail.
        Assert.Single(Enumerable.Range(0, 6), UIGame.Instance.GetShowingPierPath);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_path_along_guns_is_not_called_unguarded()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, tutorial: true);

        Assert.False(TutorialDialog.DoEmptyPathNag());
        Assert.Empty(game.Problems);
    }
}
