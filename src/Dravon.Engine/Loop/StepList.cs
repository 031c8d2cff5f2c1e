using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>The scripts of one step order that have one hook, in the order in which they were enabled.</summary>
sealed class StepList(StepHook hook, int order)
{
    // One that leaves only clears its place, so that leaving is cheap and safe in the middle of a pass.
    readonly List<Script?> scripts = [];
    bool hasGaps;

    public int Order => order;

    public void Add(Script script)
    {
        script.Slots[(int)hook] = scripts.Count;
        scripts.Add(script);
    }

    public void Remove(Script script)
    {
        ref var slot = ref script.Slots[(int)hook];
        if (slot < 0)
            return;

        scripts[slot] = null;
        slot = -1;
        hasGaps = true;
    }

    public void Run()
    {
        if (hasGaps)
            CloseGaps();

        foreach (var script in CollectionsMarshal.AsSpan(scripts))
        {
            if (ReferenceEquals(script, null))
                continue;

            try
            {
                script.Step(hook);
            }
            catch (Exception e)
            {
                Log.Error($"{script}: {hook} hook", e);
            }
        }
    }

    void CloseGaps()
    {
        hasGaps = false;
        scripts.RemoveAll(static script => ReferenceEquals(script, null));
        for (var i = 0; i < scripts.Count; i++)
            scripts[i]!.Slots[(int)hook] = i;
    }
}
