using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>
/// Gathers pooled meshes into as few draws as it can: a mesh joins an earlier run of its material if it overlaps
/// nothing that is drawn in between. So a list of plates and labels takes two draws, however long it is.
/// </summary>
sealed class PoolBatcher(GraphicsDevice device)
{
    const int FarthestLookBack = 8;

    readonly VertexPool pool = new(device);
    readonly List<Run> runs = [];
    readonly List<Stretch> stretches = [];

    static ProgramKind KindFor(in MaterialLook look) =>
        new(look.Page == null ? VertexSource.Pooled : VertexSource.Paged, look.Keywords, Ink: false, Quality.Software);

    /// <summary>Draws the pooled records with which the list begins.</summary>
    /// <returns>How many those were.</returns>
    public int Draw(ReadOnlySpan<DrawList.Entry> list, in CameraView view)
    {
        var records = DrawRecords.All;
        var taken = 0;
        for (; taken < list.Length && records[list[taken].Slot].Has(RecordFlags.Pooled); taken++)
        {
            ref var record = ref records[list[taken].Slot];
            while (!pool.Admit(list[taken].Slot, ref record))
            {
                Flush();
                pool.BeginRound();
            }

            Add(record, view);
            if (runs.Count == 1)
                taken += Lengthen(list[(taken + 1)..]);
        }

        Flush();
        return taken;
    }

    /// <summary>Draws a triangle without an area.</summary>
    public void DrawNothing(Material material)
    {
        pool.Choose([0, 0, 0]);
        pool.Upload();
        ref readonly var look = ref material.Look;
        device.Draw(material, KindFor(look), look.Source.State, mirror: false, 0, 3, instances: 1);
    }

    static bool Overlap(Vector4 outline, Vector4 other) =>
        Vector4.LessThanAll(outline, -Vector4.Shuffle(other, 2, 3, 0, 1));

    void Add(in DrawRecord record, in CameraView view)
    {
        var all = CollectionsMarshal.AsSpan(runs);
        var joined = all.Length - 1;
        if (joined == 0 && all[0].State == record.State)
        {
            // Nothing is ever moved past the first run, so what that one covers need not be known.
            Extend(ref all[0], record);
            return;
        }

        var outline = view.Outline(record.Centre.AsVector3(), record.Extents.AsVector3());
        while (joined >= 0 && all[joined].State != record.State)
            joined = all.Length - joined > FarthestLookBack || all[joined].Covers(outline) ? -1 : joined - 1;

        if (joined < 0)
        {
            runs.Add(new Run(record.State, record.Material!, First: stretches.Count, Last: stretches.Count));
            CollectionsMarshal.AsSpan(runs)[^1].Take(outline);
            stretches.Add(new Stretch(record.PoolFirst, record.PoolCount));
            return;
        }

        all[joined].Take(outline);
        Extend(ref all[joined], record);
    }

    void Extend(ref Run run, in DrawRecord record)
    {
        ref var last = ref CollectionsMarshal.AsSpan(stretches)[run.Last];
        if (last.First + last.Count == record.PoolFirst)
        {
            last.Count += record.PoolCount;
            return;
        }

        last.Next = run.Last = stretches.Count;
        stretches.Add(new Stretch(record.PoolFirst, record.PoolCount));
    }

    /// <summary>
    /// Takes over at once those that go on where the only run ends: most of a list that was first drawn in its order.
    /// </summary>
    /// <returns>How many those were.</returns>
    int Lengthen(ReadOnlySpan<DrawList.Entry> list)
    {
        var (records, state, round) = (DrawRecords.All, runs[0].State, pool.Round);
        ref var last = ref CollectionsMarshal.AsSpan(stretches)[runs[0].Last];
        var (taken, end) = (0, last.First + last.Count);
        for (; taken < list.Length; taken++)
        {
            ref readonly var record = ref records[list[taken].Slot];
            if (record.PoolFirst != end || record.PoolRound != round || record.State != state)
                break;

            end += record.PoolCount;
        }

        last.Count = end - last.First;
        return taken;
    }

    void Flush()
    {
        foreach (ref var run in CollectionsMarshal.AsSpan(runs))
        {
            run.FirstCorner = pool.Chosen;
            for (var at = run.First; at >= 0; at = stretches[at].Next)
                pool.Choose(stretches[at].First, stretches[at].Count);
            run.Corners = pool.Chosen - run.FirstCorner;
        }

        pool.Upload();
        foreach (ref readonly var run in CollectionsMarshal.AsSpan(runs))
        {
            ref readonly var look = ref run.Material.Look;
            device.Draw(run.Material, KindFor(look), look.Source.State, mirror: false, run.FirstCorner, run.Corners,
                instances: 1);
        }

        runs.Clear();
        stretches.Clear();
    }

    /// <summary>Corners that lie side by side in the pool, and the next such stretch of the same run.</summary>
    record struct Stretch(int First, int Count, int Next = -1);

    /// <summary>
    /// What will be one draw: its stretches from the first to the last, and where their corners end up.
    /// </summary>
    record struct Run(ulong State, Material Material, int First, int Last)
    {
        public int FirstCorner, Corners;

        // One outline around all would cover the rest of a grid's row as soon as its first cell is in.
        RecentOutlines recent;
        Vector4 all, older;
        int taken;

        public void Take(Vector4 outline)
        {
            ref var slot = ref recent[taken % RecentOutlines.Length];
            if (taken >= RecentOutlines.Length)
                older = taken == RecentOutlines.Length ? slot : Vector4.MinNative(older, slot);
            all = taken++ == 0 ? outline : Vector4.MinNative(all, outline);
            slot = outline;
        }

        public readonly bool Covers(Vector4 outline)
        {
            if (!Overlap(outline, all))
                return false;

            for (var i = 0; i < taken && i < RecentOutlines.Length; i++)
            {
                if (Overlap(outline, recent[i]))
                    return true;
            }

            return taken > RecentOutlines.Length && Overlap(outline, older);
        }
    }

    [InlineArray(Length)]
    struct RecentOutlines
    {
        public const int Length = 16;

        Vector4 first;
    }
}
