using System.Diagnostics;

namespace Dravon.Bench;

/// <summary>What it costs to build a skin, to spawn an armed guard, and to step twelve animated ones with hit shapes.</summary>
static class FigureBench
{
    const int Figures = 12;
    const string Gun = "foe_carbine_BLU";

    /// <summary>A loop with the game's data and the guards' skin.</summary>
    public static LoopSession Field()
    {
        GameTypes.Register();
        var loop = GameLoop.Headless(new() { Content = [Workbench.Content] });
        QOR.SceneManager.Create();
        LocalData.Load();
        new SceneObject("CommonEnemyComponents") { Active = false }.Add<Health>();
        var guards = GameAssetManager.Instance.GetAssetFactory("SK:skinTollclerk")!;
        guards.Load(null); // also holds the files of the skin that is built again and again
        WeaponManager.Instance.Run(WeaponManager.Instance.AddCharacterViewerWeaponAsync(Gun));
        loop.Step(10);
        return loop;
    }

    public static EnemyBaseSpawn Node(string card)
    {
        var node = new SceneObject("Node") { Active = false }.Add<EnemyBaseSpawn>();
        (node.UseAIBrain, node.IsArmed, node.OverrideSpawnCap) = (true, true, true);
        MapEditorManager.Instance.SetEditorCardsEnabled(true);
        MapEditorManager.Instance.AddEnemyDeck(
            node.EnemyDeck, new EnemyDeck(node.EnemyDeck, [card], false, false));
        return node;
    }

    /// <summary>Animated figures without brains, along x.</summary>
    public static List<EnemyBaseController> Line(EnemyBaseSpawn node, int count, float gap)
    {
        List<EnemyBaseController> figures = [];
        node.UseAIBrain = false;
        for (var i = 0; i < count; i++)
        {
            node.Transform.Position = new Vector3(gap * i, 0, 0);
            EnemyManager.Instance.SpawnEnemy(node);
            node.EnemyController!.AutokillOnDisable = false;
            node.EnemyController.Host.Below<Animator>()!.Controller = GameAssetManager.Instance.AnimController("ENEMY_RO");
            figures.Add(node.EnemyController);
        }

        return figures;
    }

    [Measurement("figures")]
    static void Measure()
    {
        using var loop = Field();

        var skin = new CharacterSkinFactory("skinTollclerk");
        Probe.Report("build_skin_us", Median(() => skin.Load(null), skin.Release));

        var node = Node($"enemy:tollclerk|H:60|AI:guard|WEP:{Gun}");
        Probe.Report(
            "spawn_us", Median(() => EnemyManager.Instance.SpawnEnemy(node), () => node.EnemyController!.DestroyEnemyAndWeapons()));

        var idle = Probe.Time(() => loop.Step(), 2000);
        var idleBytes = HeartBench.Allocated(() => loop.Step(600));
        Line(node, Figures, gap: 2);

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
