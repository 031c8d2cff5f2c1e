/*
 * Plays sessions in which troops are asked for and given inside a cartel, seen from the asking and
 * the giving side. Each test prepares a profile in the callback of PlayedGame.Start, works the
 * dialogs through tap scripts, and then reads the outcome from the message shown, the headquarters
 * or the player's commodities. The scripts depend on their order, because each tap needs the
 * dialog that the one before it opened. Where a test restarts the game, what it reads afterwards
 * has outlived the session.
 */
using Dravon.Server;
using static Dravon.Game.Tests.CartelSteps;

namespace Dravon.Game.Tests;

public sealed class CartelTroopTests
{
    [Fact]
    public void Who_is_alone_in_a_cartel_is_told_that_nobody_hears_the_request()
    {
        using var game = PlayedGame.Start(player =>
        {
            Loner(player);
            player.State<CartelLedger>().Charters["own"] = new("Gulls", "Ahoy", 3, MetaCartel.Accessibility.InviteOnly, 0);
            CartelMembership.Enter(player, "own");
        });
        // Loads a cartel that is not the player's, so the message below must rest on the player's
        // own cartel and not on the one looked at last.
        game.Succeed(done => game.Profile.RequestCartelData("cartel0", done)); // a look at another

        game.Run("""
            tap "Building:HQ"
            tap "Button:RequestTroops"
            wait 1
            tap "Button: Send"
            """);
        game.Confirm("TROOPS_Request_RequestUnheard_Title");
    }

    [Fact]
    public void Troops_asked_for_at_the_headquarters_arrive_within_ten_minutes_and_guard_it()
    {
        using var game = PlayedGame.Start(Member, pictures: true);
        game.Run("""
            tap "Building:HQ"
            tap "Button:RequestTroops"
            wait 1
            screenshot troops-request.png
            tap "Button: Edit Text"
            type " Hats, too."
            tap "Button: Send"
            """);
        game.Confirm("TROOPS_Request_RequestSent_Title");

        game.Restart(away: TimeSpan.FromMinutes(10));
        Assert.True(ProfileManager.Instance.GetHQTroopInfo(out var used, out var limit));
        // The troops must fill the headquarters to its limit, not merely be present.
        Assert.Equal(limit, used);
        game.Run("""
            tap "Building:HQ"
            tap "Button:RequestTroops"
            wait 1
            screenshot troops-housed.png
            """);
        var message = ModalTroopRequestDialog.FetchDialog()!.Host.Need<UISystemText>("SystemText");
        // Typing adds to the text already in the box: "Any guards to spare?" and " Hats, too."
        // make one message, and it must have survived the restart.
        Assert.Equal("Any guards to spare? Hats, too.", message.Text);
        game.Run("back\nwait 1");

        game.StartMission("pvpBaseTest");
        // Wins one fight after another until the host's name contains "HQ". That last fight is
        // left running, since the guard is looked for among its living enemies.
        while (!game.WaitForFight().Host.Name.Contains("HQ", StringComparison.OrdinalIgnoreCase))
            game.WinFight();
        game.WaitUntil(
            () => SceneObject.All<AIBrain>(inactive: false)
                .Any(brain => brain.EnemyCard?.AttributeFID.HasPrefix("attributeTroop") == true),
            "a guard from the cartel");
        game.Run("wait 2\nscreenshot troops-guard.png");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_members_request_in_the_chat_is_filled_and_stays_so()
    {
        using var game = PlayedGame.Start(Member, pictures: true);
        game.OpenChatAt("Cartel");
        game.Run("""
            tap "Button: Action"
            tap "Troop: attributeTroopRunner"
            tap "Troop: attributeTroopRunner"
            tap "Button: Donate"
            wait 2
            screenshot troops-given.png
            """);
        // Two taps picked two runners, so the first row with a progress bar, the request, shows 2
        // of 4.
        Assert.Equal("2 / 4", game.ChatRows.First(row => row.Below("Progress Bar") != null).Shows("ValueText"));

        game.Restart();
        // Two troops at 5 XP each give 10 XP; both numbers are read after the restart, so they
        // come from the stored profile.
        Assert.Equal((2, 10), (game.Player.Commodity("commodityDonateTroop"), game.Player.Commodity(Commodities.XP)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_troop_whose_training_ends_in_the_open_dialog_is_given_at_its_new_level()
    {
        using var game = PlayedGame.Start(player =>
        {
            Member(player);
            // The upgrade takes one minute and the script skips two between the pick and the
            // donation, so the level changes while the troop is already chosen.
            player.StartUpgrade(player.FindByFID("attributeTroopRunner_1")!, TimeSpan.FromMinutes(1));
        });
        game.OpenChatAt("Cartel");
        game.Run("""
            tap "Button: Action"
            tap "Troop: attributeTroopRunner"
            skip 2m
            tap "Button: Donate"
            wait 1
            """);

        Assert.Equal("", Message);
        Assert.Equal(1, game.Player.Commodity("commodityDonateTroop"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Picks_stop_at_the_limit_and_a_donation_pays_for_each_troop_that_found_room()
    {
        // The id is known only once the callback has posted the request, so it is assigned there;
        // the starting value is needed because the compiler cannot see that the callback runs
        // before the use below.
        MetaID request = MetaID.None;
        using var game = PlayedGame.Start(
            player =>
            {
                Member(player);
                request = CartelChat.Of(player)
                    .AskForTroops(ChatAuthor.Of(player.CartelMembers()[0], null), player.Now, "", 4).InternalID!;
            },
            pictures: true);
        var (oil, xp) = (game.Player.Commodity(Commodities.Oil), MenuMode_Helpers.GetHeroXP());

        // The chat has not heard yet that others have filled most of it.
        var slotsLeft = -1;
        // Opened directly with outdated numbers: the dialog believes 10 slots are free, while the
        // request posted above has room for 4. The limit of 5 therefore stops the picks, and the
        // request's room decides what is accepted.
        ModalTroopDonateDialog.InvokeAsync(
            request, donatedCount: 0, donatedLimit: 5, slotsRemaining: 10, slots => slotsLeft = slots);
        game.Run("""
            wait 1
            screenshot troops-donate.png
            tap "Troop: attributeTroopRunner"
            tap "Button: Reset"
            """);
        // Reset has cleared the first pick, so six taps start from zero and the sixth runs into
        // the limit of 5.
        for (var tap = 0; tap < 6; tap++)
            game.Driver.Tap("Troop: attributeTroopRunner");
        game.Run("""
            wait 0.3
            screenshot troops-donate-limit.png
            tap "Button: Donate"
            """);
        game.Confirm("TROOPS_Donate_PartialChange_Title");

        // The callback counts the picks, not the accepted troops: 10 - 5 = 5.
        Assert.Equal(5, slotsLeft);
        // Only the 4 troops that found room count: 4 * 40 = 160 oil is spent and 4 * 5 = 20 XP is
        // earned, with nothing for the fifth.
        Assert.Equal(
            (oil - (4 * 40), xp + (4 * 5)), (game.Player.Commodity(Commodities.Oil), MenuMode_Helpers.GetHeroXP()));
        Assert.Empty(game.Problems);
    }
}
