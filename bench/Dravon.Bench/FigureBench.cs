using System.Diagnostics;
using Dravon.Tests;

namespace Dravon.Bench;

/// <summary>What it costs to build a skin, to spawn a guard, and to step twelve animated ones with hit shapes.</summary>
static class FigureBench
{
    const int Figures = 12;

    [Measurement("figures")]
    static void Measure()
    {
        GameTypes.Register();
        using var loop = GameLoop.Headless(new() { Content = [Workbench.Content] });
        QOR.SceneManager.Create();
        LocalData.Load();
        new SceneObject("CommonEnemyComponents") { Active = false }.Add<Health>();
        var guards = GameAssetManager.Instance.GetAssetFactory("SK:skinTollclerk")!;
        guards.Load(null); // also holds the files of the skin that is built again and again
        loop.Step(10);

        var skin = new CharacterSkinFactory("skinTollclerk");
        Probe.Report("build_skin_us", Median(() => skin.Load(null), skin.Release));

        var node = new SceneObject("Node") { Active = false }.Add<EnemyBaseSpawn>();
        (node.UseAIBrain, node.IsArmed, node.OverrideSpawnCap) = (true, false, true);
        MapEditorManager.Instance.SetEditorCardsEnabled(true);
        MapEditorManager.Instance.AddEnemyDeck(
            node.EnemyDeck, new EnemyDeck(node.EnemyDeck, ["enemy:tollclerk|H:60|AI:guard"], false, false));
        Probe.Report(
            "spawn_us", Median(() => EnemyManager.Instance.SpawnEnemy(node), () => node.EnemyController!.DestroyEnemyAndWeapons()));

        var idle = Probe.Time(() => loop.Step(), 2000);
        var idleBytes = HeartBench.Allocated(() => loop.Step(600));
        node.UseAIBrain = false;
        for (var i = 0; i < Figures; i++)
        {
            node.Transform.Position = new Vector3(2 * i, 0, 0);
            EnemyManager.Instance.SpawnEnemy(node);
            node.EnemyController!.AutokillOnDisable = false;
            node.EnemyController.Host.Below<Animator>()!.Controller = GameAssetManager.Instance.AnimController("ENEMY_RO");
        }

        Probe.Report("step_us", Probe.Time(() => loop.Step(), 2000) - idle);
        Probe.Report("step_alloc_bytes", (HeartBench.Allocated(() => loop.Step(600)) - idleBytes) / 600);

        double Median(Action work, Action undo)
        {
            List<double> times = [];
            for (var i = 0; i < 200; i++)
            {
                var start = Stopwatch.GetTimestamp();
                work();
                times.Add(Stopwatch.GetElapsedTime(start).TotalMicroseconds);
                undo();
                loop.Step();
            }

            return Probe.Median(times);
        }
    }
}
