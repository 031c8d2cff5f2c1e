namespace Dravon.Bench;

/// <summary>What a running game holds, once all that it has let go of is freed.</summary>
sealed class Census
{
    /// <summary>The driver hands out small numbers, and asking for one that is free costs little.</summary>
    const int MostDeviceNames = 1 << 17;

    /// <summary>Numbers for the kinds of object, so that a census takes up little.</summary>
    static readonly Dictionary<Type, int> Kinds = [];

    /// <summary>What all censuses have written down so far, and would weigh as growth of the game.</summary>
    static long written;

    readonly ushort[] objects;
    readonly long heap, content;
    readonly int textures, pictures, buffers, handles, threads;

    public Census(LoopSession loop)
    {
        // What a collection finds is freed on the device in the next picture, and may free more in turn.
        for (var pass = 0; pass < 3; pass++)
        {
            heap = GC.GetTotalMemory(forceFullCollection: true) - written;
            loop.Step(loop.StepsPerPicture);
        }

        // Which of them lie unpacked goes by what was shown last, and a single one can outweigh an hour's growth.
        content = Packaged.Loaded.OfType<Texture>().Sum(picture => picture.Weight)
            + Packaged.Loaded.OfType<Sound>().Sum(sound => sound.Weight);

        var gl = GraphicsDevice.Current!.Gl;
        var names = Enumerable.Range(1, MostDeviceNames).Select(name => (uint)name);
        (textures, buffers) = (names.Count(gl.IsTexture), names.Count(gl.IsBuffer));
        pictures = Packaged.Loaded.OfType<Texture>().Count(picture => picture.HasDeviceName);
        handles = Directory.GetFileSystemEntries("/proc/self/fd").Length;
        threads = Directory.GetDirectories("/proc/self/task").Count(IsOurs);

        var all = EngineObject.InMemory<EngineObject>();
        foreach (var each in all)
            Kinds.TryAdd(each.GetType(), Kinds.Count);
        objects = new ushort[Kinds.Count];
        foreach (var each in all)
            objects[Kinds[each.GetType()]]++;
        written += objects.Length * sizeof(ushort);
    }

    /// <summary>Of the game's own time.</summary>
    public double Hours { get; } = Clock.Frame / (Clock.Rate * 3600.0);

    public override string ToString() =>
        $"{heap >> 10} KB ({content >> 10} of pictures and sounds), {textures} textures ({pictures} pictures), " +
        $"{buffers} buffers, {handles} handles, {threads} threads, {objects.Sum(count => count)} objects";

    public static void ReportGrowth(List<Census> rounds)
    {
        Probe.Report("heap_kb", Growth(rounds, round => round.heap - round.content) / 1024);
        Probe.Report("textures", Growth(rounds, round => round.textures - round.pictures));
        Probe.Report("pictures", Growth(rounds, round => round.pictures));
        Probe.Report("buffers", Growth(rounds, round => round.buffers));
        Probe.Report("handles", Growth(rounds, round => round.handles));
        Probe.Report("threads", Growth(rounds, round => round.threads));
        foreach (var (kind, number) in Kinds.OrderBy(kind => kind.Key.Name))
        {
            if (Growth(rounds, round => round.objects.ElementAtOrDefault(number)) is > 0 and var more)
                Console.Error.WriteLine($"{kind.Name}: {more} more than {rounds[0].objects.ElementAtOrDefault(number)}");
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
