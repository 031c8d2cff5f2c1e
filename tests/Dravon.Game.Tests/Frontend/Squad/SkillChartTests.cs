/*
 * Plays the skill chart and its dialog with scripted taps and compares what the screen shows with
 * what the profile holds. Open starts a game with a prepared captain and goes to the chart; a test
 * then taps ranks in the dialog, leaves it with back and reads the chart's totals through Footer.
 * Ranks wait on the dialog until it is left or the top rank is reached, so the order of tap, back
 * and check matters. The line segments and frame colours are checked without starting a game.
 */
using Dravon.Server;
using Segment = Dravon.MenuMode_Attributes.Segment;

namespace Dravon.Game.Tests;

public sealed class SkillChartTests
{
    const string Click = "tap \"UI Purchase Button\"\n", RankUp = $"{Click}wait 0.5\n";
    /// <summary>
    /// Two taps 0.3 seconds apart count as one rank: the first test follows this with two RankUps,
    /// four taps in all, and expects three points to be spent.
    /// </summary>
    const string DoubleClick = $"{Click}wait 0.3\n{Click}wait 0.2\n";

    [Fact]
    public void Three_ranks_go_as_one_command_open_the_next_skill_and_come_back_for_gems()
    {
        using var game = Open();
        var (points, gems) = (game.Profile.HeroPoints, game.Player.Commodity(Commodities.Gem));
        game.Run("screenshot skills-empty.png\ntap \"Skill: attributeSkTempo\"\nwait 0.6\nscreenshot skill-locked.png");
        Assert.Equal(("Needs Steady Aim rank 3", ""), (Prompt(1), Prompt(2))); // his level is high enough
        game.Run($"{RankUp}back\nwait 0.6\ntap \"Skill: attributeSkPurple\"\nwait 0.6");
        Assert.Equal(("Needs Ember Lore rank 3", "Needs captain level 15"), (Prompt(1), Prompt(2)));
        game.Run("back\nwait 0.6");
        // Added only after the visits to the locked skills, so its count covers the purchase
        // alone. It must stay at 0 while the dialog is open and reach 1 after back, however many
        // ranks were taken.
        var commands = new SceneObject("Counter").Add<CommandCounter>();

        game.Run($"tap \"Skill: attributeSkAim\"\nwait 0.6\n{DoubleClick}{RankUp}{RankUp}screenshot skill-pending.png");
        Assert.Equal((0, ($"{points - 3}", "3")), (commands.Count, Footer())); // the chart behind counts along
        game.Run("back\nwait 1\nscreenshot skills-spent.png");
        Assert.Equal((1, true), (commands.Count, game.Profile.HasCard("attributeSkAim_3")));

        game.Run($"tap \"Skill: attributeSkTempo\"\nwait 0.6\n{RankUp}back\nwait 1");
        var spent = points - game.Profile.HeroPoints;
        Assert.Equal(($"{points - spent}", $"{spent}"), Footer());
        game.Run("tap \"Button: Tab BaseSkills\"\nwait 0.5");
        game.Run($"tap \"Skill: attributeBsHammer\"\nwait 0.6\n{RankUp}back\nwait 1");
        game.Run("screenshot skills-base.png\ntap \"Button: Tab HeroSkills\"\nwait 0.5");
        game.Run("tap \"Button: ReclaimPoints\"\nwait 1");
        if (ModalPurchaseConfirmationDialog.IsShowing())
            game.Run("tap \"Button: Purchase\"\nwait 1");
        // Reclaiming on the hero tab returns only that tab's points. The one spent on the base
        // skill stays spent, hence points - 1, while the total for this tab falls to 0.
        Assert.Equal(($"{points - 1}", "0"), Footer());

        game.Run("tap \"Button: Close\"\nwait for \"Button: Review\"");
        game.Restart();
        Assert.Equal((points - 1, gems - 50), (game.Profile.HeroPoints, game.Player.Commodity(Commodities.Gem)));
        Assert.Null(AttributeCardDefinition.GetCard("attributeSkTempo"));
        Assert.Empty(game.Problems);

        static string? Prompt(int line) =>
            ModalSkillDialog.FetchDialog()!.Host.Need<UITextBlock>($"TextBlock: Prompt{line}").Text;
    }

    [Theory]
    [InlineData("wait 0.5\ntap 0.5 0.1\nwait 0.6")]
    [InlineData("wait 3")]
    public void The_top_rank_is_sent_at_once_and_cheered_and_the_dialog_then_closes(string patience)
    {
        using var game = Open(player => player.Holds(Commodities.Hero, 99));
        // One count serves both skills, so the test relies on Aim and Grit having as many ranks as
        // the first item of the layout.
        var top = AttributeLayoutManager.Instance.HeroLayoutItems[0].MaxLevel;

        game.Run($"tap \"Skill: attributeSkAim\"\nwait 0.6\n{string.Concat(Enumerable.Repeat(RankUp, top))}");
        // This tap comes half a second after the last rank and must not close the dialog yet. No
        // back has been sent, so finding the card proves that the top rank goes out by itself.
        game.Run("tap 0.5 0.1\nwait 0.4\nscreenshot skill-mastered.png");
        Assert.True(game.Profile.HasCard($"attributeSkAim_{top}") && ModalSkillDialog.FetchDialog()!.IsOpen);
        game.Run(patience);

        Assert.False(ModalSkillDialog.FetchDialog()!.Showing);
        game.Run($"tap \"Skill: attributeSkGrit\"\nwait 0.6\n{string.Concat(Enumerable.Repeat(RankUp, top))}wait 1");
        Assert.True(game.Profile.HasCard($"attributeSkGrit_{top}") && ModalSkillDialog.FetchDialog()!.IsOpen);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Ranks_that_are_on_the_dialog_when_the_window_closes_are_kept()
    {
        using var game = Open();
        game.Run($"tap \"Skill: attributeSkAim\"\nwait 0.6\n{RankUp}{RankUp}");

        // There is no back before this: both ranks are still waiting on the open dialog when the
        // game restarts.
        game.Restart();

        Assert.True(game.Profile.HasCard("attributeSkAim_2"));
    }

    [Fact]
    public void Ranks_that_could_not_be_sent_are_taken_off_the_dialog()
    {
        using var game = Open();
        game.Run("tap \"Skill: attributeSkAim\"\nwait 0.6");
        var dialog = ModalSkillDialog.FetchDialog()!;
        var before = Shown();
        game.Run(RankUp + RankUp);
        Assert.NotEqual(before, Shown());

        game.Transport.SetMsgNonce(-5);
        game.Run("back");
        game.WaitUntil(() => Window.Asking, "the error", 10);

        Assert.Equal((true, before), (dialog.IsOpen, Shown()));

        (string?, string?) Shown() => (
            dialog.Host.Need<UITextBlock>("TextBlock: This Rank").Text,
            dialog.Host.Need<UITextBlock>("TextBlock: Hero points").Text);
    }

    [Fact]
    public void A_rank_that_the_points_do_not_reach_is_explained_and_not_counted()
    {
        using var game = Open(player => player.Holds(Commodities.Hero, 0));

        game.Run($"tap \"Skill: attributeSkAim\"\nwait 0.6\n{RankUp}wait 0.5");
        Assert.True(ModalGenericDialog.FetchDialog()!.IsOpen);
        game.Run("back\nwait 0.6\nback\nwait 1");

        Assert.Equal(("0", "0"), Footer());
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// The numbers are read in pairs of row and column steps from the start. From (0, 0), the pair
    /// 0, 2 gives a horizontal bar of length 2 and a dot at (0, 2); the pair 1, 0 gives a vertical
    /// bar from there, with no dot at its end. From (3, 4), the pair 0, 0 gives no bar but still a
    /// dot, and the -2 leads up, so its bar begins at row 1. The unpaired 7 adds nothing.
    /// </summary>
    [Fact]
    public void A_line_has_a_dot_at_each_bend_and_its_bars_begin_at_their_upper_or_left_end()
    {
        Assert.Equal([new(0, 0, 2, Horizontal: true), new(0, 2), new(0, 2, 1)], Segment.Along([0, 2, 1, 0], 0, 0));
        Assert.Equal([new(3, 4), new(1, 4, 2)], Segment.Along([0, 0, -2, 5, 7], 3, 4));
    }

    /// <summary>
    /// The first "Red" in buffReducedRed is the start of "Reduced", so that buff does not get the
    /// colour of buffRedAttack.
    /// </summary>
    [Theory]
    [InlineData("buffRedAttack", 252, 0, 62)]
    [InlineData("buffReducedRed", 255, 133, 33)] // only the first "Red" is looked at
    [InlineData("buffStorePink", 255, 57, 255)]
    public void A_skill_is_framed_in_the_colour_that_its_buff_names(string buff, byte r, byte g, byte b) =>
        Assert.Equal(Colour.FromBytes(r, g, b), MenuMode_Attributes.SkillChartCard.OutlineOf(buff));

    static PlayedGame Open(Action<PlayerProfile>? more = null)
    {
        // The delegates are joined, so the captain is prepared first and a test's own changes then
        // override him; null adds nothing.
        var game = PlayedGame.Start((Action<PlayerProfile>)PreparedPlayers.Captain + more, pictures: true);
        game.Run("wait 1\ntap \"Grid:XP/Button:Add\"\ntap \"Button: Review\"");
        game.Run("wait for \"Skill: attributeSkAim\"\nwait 1");
        return game;
    }

    static (string? Left, string? Spent) Footer()
    {
        var screen = MenuController.GetSceneRootNode("MenuScene_Attributes")!;
        return (
            screen.Need<UITextBlock>("TextBlock: SkillPoints").Text,
            screen.Need<UITextBlock>("TextBlock: PointsSpent").Text);
    }

    /// <summary>
    /// Adds up the rises in the queue's length from one late step to the next and ignores the
    /// falls. Lengths of 0, 2, 1, 2 give 2 + 0 + 1 = 3.
    /// </summary>
    sealed class CommandCounter : Script
    {
        int waiting;

        public int Count { get; private set; }

        protected override void OnLateStep()
        {
            Count += Math.Max(ServerDataManager.Instance.RequestsInQueue - waiting, 0);
            waiting = ServerDataManager.Instance.RequestsInQueue;
        }
    }
}
