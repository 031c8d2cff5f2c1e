using System.Formats.Tar;
using System.IO.Compression;
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Short forms of what <c>bench/run</c> plays at length.</summary>
public sealed class PlayedThroughTests
{
    [Theory]
    [InlineData("isle14", 0, 15)] // a flak on the way, whose gun is beaten before its building
    [InlineData(null, 9, 15)] // a captain with a tank, guns on the Town Hut and a mech
    public void The_fair_player_wins_a_stage_with_the_squad_that_it_is_made_for(string? mission, int stage, int level)
    {
        var outcome = new RaidTrial(mission, stage, level).Play(seed: 2);

        Assert.True(outcome.Won, $"{outcome}");
        Assert.Empty(outcome.Problems);
    }

    [Theory]
    [InlineData("squad", "gifts come")]
    [InlineData("boosts", "timers end")]
    [InlineData("headquarters' defence", "all is spent")]
    [InlineData("building", "the headquarters grows")]
    public void An_open_page_shows_what_it_would_show_if_it_were_opened_now(string page, string happening)
    {
        var visited = Page.All.Single(one => one.Name == page);
        using var game = PlayedGame.Start(visited.Player);

        Assert.Empty(new SecondLook(game, visited).After(happening));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_new_player_gets_through_her_first_sitting_and_is_welcomed_back_the_next_day()
    {
        using var game = Campaign.Start(seed: 1, out var campaign);

        campaign.Sit(TimeSpan.FromMinutes(19));
        game.Restart(TimeSpan.FromDays(1), wait: false);
        campaign.Sit(TimeSpan.Zero);

        Assert.Empty(campaign.DeadEnds);
        Assert.True(game.Player.GetHQLevel() >= 2 && campaign.Quests >= 5, campaign.Standing);
        Assert.Empty(game.Problems);
    }

    /// <summary>docs/server.md tells how to add the next one.</summary>
    [Theory]
    [InlineData("2026-12-30")]
    public void A_game_that_an_older_version_has_saved_goes_on_with_all_that_is_in_it(string version)
    {
        using var game = Campaign.Start(seed: 1, out var campaign);
        var (file, owned) = (game.Folder["server/profiles.db"], new List<MetaID>());
        campaign.ComeBack(day: 3, beforehand: () =>
        {
            File.Delete(file);
            using var save = File.OpenRead(Path.Combine(Repository.Root, "tests", "saves", $"{version}.tar.gz"));
            using var unpacked = new GZipStream(save, CompressionMode.Decompress);
            TarFile.ExtractToDirectory(unpacked, game.Folder.Path, overwriteFiles: true);
            using var profiles = new Database(file, patience: TimeSpan.Zero);
            owned = profiles.Read("select id from cards", row => new MetaID(row.Text(0)));
        });
        Assert.DoesNotContain(owned, id => game.Player.FindCard(id) == null);
        Assert.Null(game.FindDisagreement());

        campaign.Sit(TimeSpan.Zero);
        campaign.ComeBack(day: 4, beforehand: () => { });

        Assert.Null(game.FindDisagreement());
        Assert.Empty(campaign.DeadEnds);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_failure_that_its_sender_does_not_heed_is_shown_all_the_same()
    {
        using var game = PlayedGame.Start();
        game.Driver.Wait(5);

        game.Transport.SetMsgNonce(-1);
        game.Profile.RequestPvPHeartBeat();

        game.WaitUntil(() => Window.Asking, "a word about it", seconds: 5);
    }

    [Fact]
    public void Whatever_a_monkey_does_nothing_breaks_and_home_can_be_reached()
    {
        using var game = Monkey.Start(PreparedPlayers.Captain, seed: 1, out var monkey);

        monkey.Play(actions: 300);

        Assert.True(monkey.GoesHome(), monkey.Whereabouts);
        Assert.Null(game.FindDisagreement());
        Assert.Empty(monkey.Faults);
    }
}
