using System.Text.RegularExpressions;
using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>Leaves a picture of each screen and dialog that a monkey finds, and names those that he did not.</summary>
static partial class Gallery
{
    const int Rounds = 8, ActionsARound = 100;

    static readonly Action<PlayerProfile>[] Players = [PreparedPlayers.LessonsDone, Member, Raided];

    [Measurement("gallery")]
    static void Run(string language = "English")
    {
        GameTypes.Register();
        var folder = Directory.CreateDirectory(Path.Combine(Repository.Pictures, "gallery", language));
        HashSet<string> taken = [];
        foreach (var (seed, prepare) in Players.Index())
        {
            using var game = Open(prepare, seed, language);
            var monkey = new Monkey(game, seed) { IsTame = true };
            monkey.Discovered += name =>
            {
                if (!taken.Add(name))
                    return;

                game.Driver.Wait(1.2f);
                game.Driver.Screenshot(Path.Combine(folder.FullName, $"{taken.Count:D3} {NotForFiles().Replace(name, " ")}.png"));
            };
            for (var round = 0; round < Rounds && (round == 0 || monkey.GoesHome()); round++)
                monkey.Play(ActionsARound);

            Probe.Report("errors", Games.Tell(language, monkey.Faults));
        }

        var missed = Directory.EnumerateFiles(Workbench.Content, "*.scene", SearchOption.AllDirectories)
            .SelectMany(scene => Roots().Matches(File.ReadAllText(scene)), (_, root) => root.Groups[1].Value)
            .Except(taken)
            .Order();
        Console.Error.WriteLine($"Not met: {string.Join(", ", missed)}");
        Probe.Report("pictures", taken.Count);
    }

    static PlayedGame Open(Action<PlayerProfile> prepare, int seed, string language)
    {
        var game = PlayedGame.Start(pictures: true, prepare: player =>
        {
            player.Seed((ulong)seed);
            prepare(player);
        });
        LanguageManager.SetLanguageAndStore(language);
        game.Greetings = true;
        game.Restart(away: TimeSpan.FromHours(seed * 13), wait: false);
        game.WaitUntil(() => MenuController.IsOnAScreen, "the front end");
        Rng.Seed(seed);
        return game;
    }

    static void Member(PlayerProfile player)
    {
        PreparedPlayers.Captain(player);
        CartelMembership.Enter(player, player.World.Cartels[0].ID);
    }

    static void Raided(PlayerProfile player)
    {
        PreparedPlayers.Explorer(player);
        Barges.Send(dock: 0, strength: 8, player);
    }

    [GeneratedRegex("<UIRoot name=\"(UIRoot[^\"]*)\"")]
    private static partial Regex Roots();

    [GeneratedRegex(@"\W+")]
    private static partial Regex NotForFiles();
}
