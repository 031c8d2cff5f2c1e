namespace Dravon.Bench;

/// <summary>What a running game holds, once all that it has let go of is freed.</summary>
sealed class Census
{
    /// <summary>The driver hands out small numbers, and asking for one that is free costs little.</summary>
    const int MostDeviceNames = 1 << 17;

    readonly Dictionary<string, int> objects;
    readonly long heap;
    readonly int textures, buffers, handles, threads;

    public Census(LoopSession loop)
    {
        // What a collection finds is freed on the device in the next picture, and may free more in turn.
        for (var pass = 0; pass < 3; pass++)
        {
            heap = GC.GetTotalMemory(forceFullCollection: true);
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

    public override string ToString() =>
        $"{heap >> 10} KB, {textures} textures, {buffers} buffers, {handles} handles, {threads} threads, " +
        $"{objects.Values.Sum()} objects";

    public static void ReportGrowth(List<Census> rounds)
    {
        Probe.Report("heap_kb", Growth(rounds, round => round.heap) / 1024);
        Probe.Report("textures", Growth(rounds, round => round.textures));
        Probe.Report("buffers", Growth(rounds, round => round.buffers));
        Probe.Report("handles", Growth(rounds, round => round.handles));
        Probe.Report("threads", Growth(rounds, round => round.threads));
        foreach (var kind in rounds[^1].objects.Keys.Order())
        {
            if (Growth(rounds, round => round.objects.GetValueOrDefault(kind)) is > 0 and var more)
                Console.Error.WriteLine($"{kind}: {more} more than {rounds[0].objects.GetValueOrDefault(kind)}");
        }
    }

    /// <summary>
    /// As if every round had added the median of what any two tell. Each round ends after other adventures, and the
    /// runtime's pools give back megabytes at moments of their own, which would hide a leak from a plain difference.
    /// </summary>
    static double Growth(List<Census> rounds, Func<Census, double> figure)
    {
        double[] slopes =
        [
            .. from early in Enumerable.Range(0, rounds.Count)
               from late in Enumerable.Range(early + 1, rounds.Count - early - 1)
               let slope = (figure(rounds[late]) - figure(rounds[early])) / (late - early)
               orderby slope
               select slope,
        ];
        var median = (slopes[(slopes.Length - 1) / 2] + slopes[slopes.Length / 2]) / 2;
        return Math.Round(median * (rounds.Count - 1));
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
