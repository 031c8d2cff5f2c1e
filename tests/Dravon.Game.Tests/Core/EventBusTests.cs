using QOR.Utilities;

namespace Dravon.Tests;

public class EventBusTests : CoreTest
{
    [Fact]
    public void A_broadcast_calls_those_who_listened_when_it_began()
    {
        var calls = "";
        EventSet.EventDelegate last = (_, _) => calls += "c";
        EventManager.AddListener("Ready", (_, _) =>
        {
            EventManager.RemoveListener("Ready", last);
            EventManager.AddListener("Ready", (_, _) => calls += "d");
            calls += "a";
        });
        EventManager.AddListener("Ready", last);

        EventManager.BroadcastEvent("Ready");
        EventManager.BroadcastEvent("ready");
        EventManager.BroadcastEvent("Ready");
        Restart();
        EventManager.BroadcastEvent("Ready");

        Assert.Equal("ac" + "ad", calls);
    }

    [Fact]
    public void Spare_nodes_leave_their_queue_and_are_reused_until_a_scene_is_ready_in_every_run()
    {
        for (var run = 0; run < 2; run++, Restart())
        {
            var queue = new LinkedList<string>();
            var node = queue.AddLast("old");
            LinkedListPool<string>.Push(node);
            Assert.Empty(queue);
            Assert.Same(node, LinkedListPool<string>.Pop("new"));

            LinkedListPool<string>.Push(node);
            EventManager.BroadcastEvent("OnSceneReady");
            Assert.NotSame(node, LinkedListPool<string>.Pop("new"));
        }
    }

    [Fact]
    public void A_weak_entry_reads_as_absent_once_its_value_is_gone_and_is_purged_when_a_scene_is_ready()
    {
        var shared = new WeakValueDictionary<int, object>();
        var (kept, doomed) = (new object(), new SceneObject("Doomed"));
        shared.Add(1, kept);
        shared.Add(2, doomed);
        AddGarbage(3);
        EngineObject.DestroyNow(doomed);
        GC.Collect();

        Assert.Throws<ArgumentException>(() => shared.Add(1, kept));
        Assert.False(shared.ContainsKey(2) || shared.ContainsKey(3));
        shared.Add(2, kept);
        Assert.Equal(3, shared.Count);

        EventManager.BroadcastEvent("OnSceneReady");
        Assert.Equal([1, 2], shared.Keys);
        GC.KeepAlive(kept);

        void AddGarbage(int key) => shared.Add(key, new object());
    }
}
