using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>
/// Plays, and writes which variants of its shaders the game has drawn: those of the home island, of what opens from
/// there, and of a raid. The game has them compiled before it shows them.
/// </summary>
static class ShaderListBench
{
    const int Actions = 150;
    const float SecondsAtHome = 5, SecondsAnAction = 1, MostSecondsARaid = 240;

    static readonly string[] Raids = ["isle02", "isle07", "isle12"];

    [Measurement("shaders")]
    static void List()
    {
        var drawn = new HashSet<string>();
        GameTypes.Register();
        using var game = new PlayedGame(Prepare, pictures: true, options: SoakGame.AsShipped);
        GraphicsDevice.Current!.Drawn = variant => drawn.Add(variant.ToString());
        game.Loop.StepsPerPicture = 2;
        game.WaitForFrontEnd();
        for (var rung = Quality.Ladder.Length - 1; rung >= 0; rung--)
        {
            Quality.Rung = rung;
            game.Driver.Wait(SecondsAtHome);
        }

        var home = Write("shaders/IslandShaders", "What the home island draws", drawn, []);

        var monkey = new Monkey(game, seed: 1) { IsTame = true };
        for (var action = 0; action < Actions; action++)
        {
            monkey.Play(1);
            game.Driver.Wait(SecondsAnAction);
        }

        monkey.GoesHome();
        Write("shaders/MenuShaders", "What is drawn later than that island", drawn, home);

        foreach (var raid in Raids)
        {
            game.StartMission(raid);
            var player = new FairPlayer();
            for (var step = 0; step < MostSecondsARaid * Clock.Rate && !LevelController.LevelExiting; step++)
            {
                player.Step();
                game.Loop.Step();
            }

            game.Driver.Wait(SecondsAtHome);
            game.LeaveResults();
        }

        Write("shaders/RaidShaders", "What a raid draws, beyond the home island", drawn, home);
    }

    static void Prepare(PlayerProfile player)
    {
        OpeningBench.Veteran(player);
        foreach (var raid in Raids)
            player.MissionStat(raid).BeginStage(player.Data.Missions.Find(raid)!.Stages.Count - 1);
    }

    /// <returns>Those listed; nothing is drawn any more after that.</returns>
    static HashSet<string> Write(string asset, string what, HashSet<string> drawn, HashSet<string> before)
    {
        var own = drawn.Where(variant => !before.Contains(variant)).ToHashSet();
        File.WriteAllText(Path.Combine(Workbench.Content, asset + ".asset"),
            $"<!-- {what}. bench/run shaders writes it. -->\n<ShaderList variants=\"\n  {string.Join(",\n  ", own)}\" />\n");
        Probe.Report("variants", own.Count, Path.GetFileName(asset));
        drawn.Clear();
        return own;
    }
}
