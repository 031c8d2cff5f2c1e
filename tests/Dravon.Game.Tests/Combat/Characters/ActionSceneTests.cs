/*
 * Checks how scenes hand over between stages, recycle waves and choose spawn groups. The parts are
 * built switched off in a headless loop, then started by EnableScene or by hand, and driven by
 * calling OnComplete in place of real fights. Only the timer test steps the loop, because there
 * time alone has to end the stage.
 */
namespace Dravon.Game.Tests;

public sealed class ActionSceneTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless();

    public void Dispose() => loop.Dispose();

    /// <param name="running">Which of the stages 1 to 3 are on, at first and after each completion of one.</param>
    [Theory]
    [InlineData("ActionScene", "1 2 3 done")]
    [InlineData("ActionSceneCounter", "1 2 done")]
    [InlineData("ActionSceneSpawnNodeRandomiser", "1 2 done")]
    [InlineData("ActionSceneRandomiseSpawnNodes", "1 2 3 done")]
    [InlineData("ActionSceneRandomSequence", "1 2 3 done")]
    [InlineData("ActionSceneRandomiser", "123 23 done")]
    [InlineData("ActionSceneRandomiseChildScenes", "? ? ? done")]
    [InlineData("ActionSceneTimer", "1 2 3 done")]
    public void Each_kind_runs_its_stages_by_its_own_rule_and_again_when_it_comes_from_the_pool(string kind, string running)
    {
        // The kind is found by name in the game's assembly, so a renamed class fails here at run
        // time and not in the compiler.
        var root = (ActionScene)Part(null, "Fight").Add(typeof(ActionScene).Assembly.GetType($"Dravon.{kind}")!);
        (root as ActionSceneCounter).Alive?.NumCompletionsRequired = 2;
        (root as ActionSceneRandomiser).Alive?.ActivateAllChildren = true;
        // The stages are created as 3, 1, 2, so a run of 1 2 3 shows that names decide and not the
        // order of creation.
        var stages = "312".Select(name => Part(root.Host, $"{name}").Add<ActionScene>()).OrderBy(stage => stage.Name).ToList();
        // Without a delay a finished stage is off at once, and the next look at the active stages
        // is already right.
        stages.ForEach(stage => stage.DisableOnCompletionDelay = 0);

        // The second round goes through the pool's start and destroy calls again and must give the
        // same run, so state left over from the first life would show up.
        for (var life = 0; life < 2; life++)
        {
            ObjectPoolManager.ObjectPool.InvokeInterface(root.Host, part => part.PoolObject_Start());
            root.EnableScene();
            var seen = "";
            while (!root.Complete)
            {
                // Notes which stages are on, then completes the first of them. If a kind left none
                // on without being complete, the index would throw, so the loop can't hang. Kinds
                // with a random order are compared by number of stages only.
                var on = stages.FindAll(stage => stage.Host.Active);
                seen += string.Concat(on.Select(stage => running.Contains('?') ? "?" : stage.Name)) + " ";
                on[0].OnComplete();
            }

            Assert.Equal(running, seen + "done");
            ObjectPoolManager.ObjectPool.InvokeInterface(root.Host, part => part.PoolObject_OnDestroy());
        }
    }

    [Fact]
    public void A_timer_ends_its_stage_by_itself()
    {
        var timer = Part(null, "Timer").Add<ActionSceneTimer>();
        timer.DurationSeconds = 1;
        timer.EnableScene();

        // One second ends somewhere between 55 and 65 steps; the margin keeps the test free of the
        // exact step.
        loop.Step(55);
        Assert.False(timer.Complete);
        loop.Step(10);
        Assert.True(timer.Complete);
    }

    /// <summary>
    /// Six nodes start. With 4 allowed to stand, the second kill brings the next wave; with 0 all
    /// six must go. A limit of 7 is already met, but it is looked at only when a node completes, so
    /// one kill is still needed.
    /// </summary>
    [Theory]
    [InlineData(0, 6)]
    [InlineData(4, 2)]
    [InlineData(7, 1)]
    public void The_next_wave_comes_when_few_enough_stand_and_the_last_when_no_node_has_more(int standing, int kills)
    {
        var waves = Part(null, "Waves").Add<ActionSceneRecycler>();
        var nodes = Enumerable.Range(0, 6).Select(i => Part(waves.Host, $"{i}").Add<ActionElement>()).ToList();
        waves.EnableScene();
        waves.PushMinimumElementsActive(standing);
        // Clears the flag by hand, so that seeing it set again marks the arrival of the new wave.
        nodes.ForEach(node => node.ElementEnabled = false);

        var killed = 0;
        while (!nodes[0].ElementEnabled)
            nodes[killed++].OnComplete();
        Assert.Equal((kills, false), (killed, waves.Complete));

        nodes.ForEach(node => node.OnComplete(canRecycle: false));
        Assert.True(waves.Complete);
    }

    /// <summary>
    /// The order repeats as a cycle. In the last case Z has no group, A:0 asks for none and A:1:1
    /// can't be read, which leaves B twice, from a choice between B and B, and then A: BBA.
    /// </summary>
    [Theory]
    [InlineData("A,B", "ABABAB")]
    [InlineData("A,B:2", "ABBABB")]
    [InlineData("Z,(B|B):2,A:0,A:1:1,A", "BBABBA")] // no such group; none; too many parts
    public void Groups_take_their_turns_and_a_held_locator_is_passed_over(string order, string expected)
    {
        var groups = new SceneObject("Hut").Add<SpawnGroupController>();
        (groups.SpawnGroupOrderString, groups.RandomiseGroupOrder) = (order, false);
        foreach (var key in (string[])["A", "B"])
        {
            var group = Part(groups.Host, key).Add<SpawnGroupSpatial>();
            group.GroupKey = key;
            group.Host.Add<SpawnLocator>();
            group.Host.Active = true;
        }

        groups.BuildOrder();
        Assert.Equal(expected, string.Concat(expected.Select(_ => groups.NextLocator()!.Name)));

        // With each locator locked the search has to give up and return null, not go round for
        // ever.
        Array.ForEach(groups.Host.AllBelow<SpawnLocator>(), locator => locator.Lock(true));
        Assert.Null(groups.NextLocator());
    }

    static SceneObject Part(SceneObject? parent, string name)
    {
        var part = new SceneObject(name) { Active = false };
        part.Transform.SetParent(parent.Alive?.Transform);
        return part;
    }
}
