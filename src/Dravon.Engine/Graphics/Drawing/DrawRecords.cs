using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>
/// The records of all enabled renderers in dense arrays, in the order in which they were enabled. A record notices
/// by version numbers that its transform, mesh or material has changed, when a camera that may see it asks.
/// </summary>
static class DrawRecords
{
    /// <summary>For so long, what has just appeared counts as moving.</summary>
    public const int StepsToSettle = 20;

    const int StepsToSettleAgain = 600; // what has moved once will probably move again

    /// <summary>
    /// A power of two that makes the values fill 64 kB. Software drivers compile every shader again for a buffer whose
    /// length is no multiple of that.
    /// </summary>
    const int FirstCapacity = 512;

    const int SeeThroughQueue = 2500;

    static int living, seenEpoch, seenLayers, changes = 1;

    static DrawRecords() => GameLoop.OnReset(() =>
    {
        (All, Values, LayerBits) =
            (new DrawRecord[FirstCapacity], new ObjectValues[FirstCapacity], new int[FirstCapacity]);
        Count = living = 0;
    });

    public static DrawRecord[] All { get; private set; } = new DrawRecord[FirstCapacity];

    public static ObjectValues[] Values { get; private set; } = new ObjectValues[FirstCapacity];

    /// <summary>Zero for a gap, and for what is hidden.</summary>
    public static int[] LayerBits { get; private set; } = new int[FirstCapacity];

    /// <summary>Gaps included.</summary>
    public static int Count { get; private set; }

    /// <summary>Grows when something has changed on which all materials may depend.</summary>
    public static int Epoch { get; private set; } = 1;

    /// <summary>
    /// Grows with every change of any mesh or material. While it stays, nobody need look at each of them.
    /// </summary>
    public static int Changes => changes;

    /// <summary>
    /// The pooled records whose values the device has not seen yet lie between these. The pool resets them.
    /// </summary>
    public static int FirstChanged { get; set; }

    public static int LastChanged { get; set; } = -1;

    public static void Invalidate() => Epoch++;

    /// <summary>Any thread may call it: meshes are also made on other cores.</summary>
    public static void NoteChange() => Interlocked.Increment(ref changes);

    public static void Add(Renderer renderer)
    {
        var count = Math.Max(renderer.MaterialCount, 1);
        if (Count + count > All.Length)
            MakeRoom(count);

        renderer.FirstRecord = Count;
        var settlesAt = renderer.WasMoving ? Clock.Frame : 0;
        for (var part = 0; part < count; part++)
            All[Count++] = new DrawRecord { Renderer = renderer, Transform = renderer.Transform, SettlesAt = settlesAt };
        living += count;
        Renew(renderer);
    }

    public static void Remove(Renderer renderer)
    {
        renderer.WasMoving = renderer.FirstRecord >= 0
            && All[renderer.FirstRecord].SettlesAt > Clock.Frame + StepsToSettle;
        for (var slot = renderer.FirstRecord; Belongs(slot, renderer); slot++, living--)
            (All[slot], LayerBits[slot]) = (default, 0);
        renderer.FirstRecord = -1;
    }

    public static void Renew(Renderer renderer)
    {
        var (first, count) = (renderer.FirstRecord, Math.Max(renderer.MaterialCount, 1));
        if (!Belongs(first + count - 1, renderer) || Belongs(first + count, renderer))
        {
            Remove(renderer);
            Add(renderer);
            return;
        }

        var mesh = renderer.DrawnMesh;
        for (var slot = first; slot < first + count; slot++)
        {
            ref var record = ref All[slot];
            if (!ReferenceEquals(record.Mesh, mesh))
                (record.Mesh, record.MeshVersion) = (mesh, 0);
            (record.Material, record.MaterialVersion, record.CheckedAt) = (renderer.DrawnMaterial(slot - first), 0, 0);
            record.Flags &= ~(RecordFlags.Seen | RecordFlags.Casts); // until it is described again
            record.Set(RecordFlags.Prepares, renderer.Prepares);
            LayerBits[slot] = LayerBit(renderer);
        }
    }

    /// <summary>Notices what concerns all records. Each is then refreshed when a camera comes to it.</summary>
    public static void CatchUp()
    {
        for (var slot = 0; seenEpoch != Epoch && slot < Count; slot++)
            (All[slot].MaterialVersion, All[slot].CheckedAt) = (0, 0);
        for (var slot = 0; seenLayers != SceneObject.LayerChanges && slot < Count; slot++)
            LayerBits[slot] = ReferenceEquals(All[slot].Renderer, null) ? 0 : LayerBit(All[slot].Renderer);
        (seenEpoch, seenLayers) = (Epoch, SceneObject.LayerChanges);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void Refresh(int slot, ref DrawRecord record, in CameraView view)
    {
        if (record.CheckedAt != changes && !Check(slot, ref record, view))
            return;

        ref readonly var world = ref record.Transform.Read(out var version);
        if (version != record.TransformVersion || record.Has(RecordFlags.Skinned))
        {
            record.TransformVersion = version;
            Place(slot, ref record, world);
        }
    }

    static bool Belongs(int slot, Renderer renderer) =>
        (uint)slot < Count && ReferenceEquals(All[slot].Renderer, renderer);

    static int LayerBit(Renderer renderer) => renderer.HiddenByLod ? 0 : 1 << renderer.Host.Layer;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void MarkChanged(int slot)
    {
        if (slot < FirstChanged)
            FirstChanged = slot;
        if (slot > LastChanged)
            LastChanged = slot;
    }

    /// <returns>False if it has nothing to draw.</returns>
    static bool Check(int slot, ref DrawRecord record, in CameraView view)
    {
        if (record.Has(RecordFlags.Prepares))
            record.Renderer.Prepare(view);
        if (ReferenceEquals(record.Mesh, null) || ReferenceEquals(record.Material, null))
            return false;

        record.CheckedAt = record.Has(RecordFlags.Prepares) ? 0 : changes;
        if (record.Mesh.Version != record.MeshVersion || record.Material.Version != record.MaterialVersion)
            Describe(slot, ref record);
        return true;
    }

    static void Describe(int slot, ref DrawRecord record)
    {
        var (renderer, mesh, material) = (record.Renderer, record.Mesh!, record.Material!);
        ref var values = ref Values[slot];
        if (record.MeshVersion != mesh.Version)
        {
            (record.MeshVersion, record.TransformVersion, record.AxesVersion, record.PoolRound) = (mesh.Version, 0, 0, 0);
            (values.Bottom, values.PerHeight) = (mesh.Bounds.Min.Y, 1 / MathF.Max(mesh.Bounds.Size.Y, 1e-4f));

            // Materials beyond the mesh's parts draw its last part again.
            record.Part = Math.Max(Math.Min(slot - renderer.FirstRecord, mesh.PartCount - 1), 0);
        }

        record.MaterialVersion = material.Version;
        record.Flags &= RecordFlags.Prepares | RecordFlags.Mirrored;
        if (mesh.Gone || material.Gone || !mesh.CanDraw(record.Part))
            return;

        ref readonly var look = ref material.Look;
        var (queue, pooled) = (Math.Clamp(material.Queue, 0, DrawList.LastQueue), mesh.Pooled);
        var shadows = look.Source.Shadows
            ?? (look.Source.Lit && queue < SeeThroughQueue ? ShadowCastingMode.On : ShadowCastingMode.Off);
        record.Set(RecordFlags.Seen, shadows != ShadowCastingMode.ShadowsOnly
            && renderer.ShadowCastingMode != ShadowCastingMode.ShadowsOnly);
        record.Set(RecordFlags.Casts, shadows != ShadowCastingMode.Off && renderer.CastShadows);
        record.Set(RecordFlags.InWorld, renderer.DrawnInWorld);
        record.Set(RecordFlags.Skinned, renderer is SkinnedRenderer { DrawnInWorld: true });
        record.Set(RecordFlags.Pooled, pooled);
        record.Set(RecordFlags.Lit, look.Source.Lit);
        record.Set(RecordFlags.SeeThrough, queue >= SeeThroughQueue);
        record.Set(RecordFlags.HasCoarse, mesh.CoarsePath != null);
        record.State = pooled ? look.PooledHash : look.Hash;
        record.Key = queue >= SeeThroughQueue
            ? DrawList.SeeThroughKey(queue, renderer.Order)
            : DrawList.SolidKey(queue, record.State, pooled ? 0 : mesh.Id + record.Part);

        values.Each = look.Each;
        values.ReceivesShadows = renderer.ReceiveShadows ? 1 : 0;
        values.Index = pooled && look.Page != null ? look.Page.LayerOn(GraphicsDevice.Current!) : 0;
        if (pooled)
            MarkChanged(slot);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static void Place(int slot, ref DrawRecord record, in Matrix4x4 world)
    {
        if (record.Has(RecordFlags.Casts))
            record.SettlesAt = Clock.Frame + (record.SettlesAt == 0 ? StepsToSettle : StepsToSettleAgain);
        if (record.Has(RecordFlags.Pooled))
            MarkChanged(slot);
        if (record.Has(RecordFlags.InWorld))
        {
            PlaceInWorld(slot, ref record);
            return;
        }

        if (record.AxesVersion == record.Transform.AxesVersion)
            Values[slot].MoveTo(world.W);
        else
            Turn(slot, ref record, world);
        record.Centre = record.Offset + world.W;
    }

    static void Turn(int slot, ref DrawRecord record, in Matrix4x4 world)
    {
        record.AxesVersion = record.Transform.AxesVersion;
        Values[slot].Place(world);
        var (x, y, z) = (world.X, world.Y, world.Z);
        var box = record.Mesh!.Bounds;
        var (centre, half) = (box.Center, box.Extents);
        record.Offset = x * centre.X + y * centre.Y + z * centre.Z;
        record.Extents = Vector4.Abs(x) * half.X + Vector4.Abs(y) * half.Y + Vector4.Abs(z) * half.Z;
        if (!record.Has(RecordFlags.Pooled))
            record.Set(RecordFlags.Mirrored, IsMirrored(world));
    }

    static void PlaceInWorld(int slot, ref DrawRecord record)
    {
        var skinned = record.Has(RecordFlags.Skinned);
        var box = skinned ? record.Renderer.Bounds : record.Mesh!.Bounds;
        Values[slot].Place(Matrix4x4.Identity);
        (record.Centre, record.Extents) = (new Vector4(box.Center, 1), new Vector4(box.Extents, 0));
        record.Set(RecordFlags.Mirrored, skinned && IsMirrored(record.Transform.LocalToWorld));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static bool IsMirrored(in Matrix4x4 world) =>
        Vector3.Dot(Vector3.Cross(world.X.AsVector3(), world.Y.AsVector3()), world.Z.AsVector3()) < 0;

    /// <summary>Closes the gaps, in arrays that are then at most half full.</summary>
    static void MakeRoom(int more)
    {
        var (records, values, layers) = (All, Values, LayerBits);
        if ((living + more) * 2 > records.Length)
        {
            var capacity = (int)BitOperations.RoundUpToPowerOf2((uint)(living + more) * 2);
            (All, Values, LayerBits) = (new DrawRecord[capacity], new ObjectValues[capacity], new int[capacity]);
        }

        var to = 0;
        for (var from = 0; from < Count; from++)
        {
            var renderer = records[from].Renderer;
            if (ReferenceEquals(renderer, null))
                continue;

            if (renderer.FirstRecord == from)
                renderer.FirstRecord = to;

            // Pooled vertices carry the number of their record, so they are pooled again.
            (All[to], Values[to], LayerBits[to]) = (records[from] with { PoolRound = 0 }, values[from], layers[from]);
            to++;
        }

        Array.Clear(All, to, Count - to);
        (Count, FirstChanged, LastChanged) = (to, 0, to - 1);
    }
}
