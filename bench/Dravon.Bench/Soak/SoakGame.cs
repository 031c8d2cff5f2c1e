using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>The game as it is shipped, with a captain who raids and runs errands, and a monkey who opens all the rest.</summary>
sealed class SoakGame : IDisposable
{
    const int ActionsARound = 60;

    /// <summary>As few as a slow machine shows.</summary>
    const int StepsPerPicture = 4;

    readonly Campaign captain;
    readonly Monkey monkey;
    readonly List<string> deadEnds = [];

    public SoakGame(int seed)
    {
        Game = Campaign.Start(seed, out captain, pictures: true, PreparedPlayers.Explorer, AsShipped);
        monkey = new Monkey(Game, seed) { IsTame = true };
        Loop.StepsPerPicture = StepsPerPicture;
        captain.Noted += Console.Error.WriteLine;
    }

    public static LoopOptions AsShipped =>
        new() { Content = [Repository.Content], ContentParts = AssetManager.OwnPackage };

    public PlayedGame Game { get; }

    public LoopSession Loop => Game.Loop;

    /// <summary>The warnings and errors of client and server, and what could not be done.</summary>
    public IReadOnlyList<string> Errors => [.. Game.Problems, .. captain.DeadEnds, .. deadEnds];

    /// <summary>Begins and ends on the home island, with one raid in between.</summary>
    public void PlayRound()
    {
        monkey.Play(ActionsARound);
        if (!monkey.GoesHome())
            deadEnds.Add(monkey.Whereabouts);

        captain.LookIn();
    }

    public void Dispose() => Game.Dispose();
}
