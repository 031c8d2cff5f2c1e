namespace Dravon.Bench;

/// <summary>What a running game holds, once all that it has let go of is freed.</summary>
sealed class Census
{
    /// <summary>The driver hands out small numbers, and asking for one that is free costs little.</summary>
    const int MostDeviceNames = 1 << 17;

    readonly Dictionary<string, int> objects;
    readonly int textures, buffers, handles, threads;

    public Census(LoopSession loop)
    {
        // What a collection finds is freed on the device in the next picture, and may free more in turn.
        for (var pass = 0; pass < 3; pass++)
        {
            WeighHeap();
            loop.Step(loop.StepsPerPicture);
        }

        var gl = GraphicsDevice.Current!.Gl;
        var names = Enumerable.Range(1, MostDeviceNames).Select(name => (uint)name);
        (textures, buffers) = (names.Count(gl.IsTexture), names.Count(gl.IsBuffer));
        handles = Directory.GetFileSystemEntries("/proc/self/fd").Length;
        threads = Directory.GetDirectories("/proc/self/task").Count(IsOurs);
        objects = EngineObject.InMemory<EngineObject>().CountBy(each => each.GetType().Name).ToDictionary();
    }

    /// <summary>Of the game's own time.</summary>
    public double Hours { get; } = Clock.Frame / (Clock.Rate * 3600.0);

    public static long WeighHeap() => GC.GetTotalMemory(forceFullCollection: true);

    public void ReportGrowthSince(Census before)
    {
        Probe.Report("textures", textures - before.textures);
        Probe.Report("buffers", buffers - before.buffers);
        Probe.Report("handles", handles - before.handles);
        Probe.Report("threads", threads - before.threads);
        foreach (var (kind, count) in objects.Where(kind => kind.Value > before.objects.GetValueOrDefault(kind.Key)))
            Console.Error.WriteLine($"{kind}: {before.objects.GetValueOrDefault(kind)}, then {count}");
    }

    /// <summary>The runtime's own workers come and go as they like.</summary>
    static bool IsOurs(string thread)
    {
        try
        {
            return !File.ReadAllText(thread + "/comm").StartsWith(".NET", StringComparison.Ordinal);
        }
        catch (IOException)
        {
            return false; // it has just ended
        }
    }
}
