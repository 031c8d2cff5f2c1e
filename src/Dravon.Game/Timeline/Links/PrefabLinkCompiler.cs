/*
 * Resolves a link's overrides to numbered components of its template and packs the results into
 * flat lists. Compile takes the overrides in order: Find turns the object path into a Place,
 * CompileMember picks the component and member, and Encode reduces the value to one int. The
 * records refer to one another by index, stream offset or text hash, so the shared lists only
 * grow, and the link receives them after the last override. They are not cleared, so an instance
 * serves for one run of Compile.
 */
using System.Runtime.InteropServices;
using System.Text;
using QOR.PrefabLinkInternals;

namespace QOR;

/// <summary>
/// Checks a link's written overrides against its template, and turns them into the records that it replays.
/// </summary>
sealed class PrefabLinkCompiler(PrefabLink link, Action<string> report)
{
    static readonly ValueReader Values = new(new ContentFile("", []));

    readonly List<byte> data = [];
    readonly HashSet<string> strings = [];
    readonly List<EngineObject?> references = [];
    readonly List<PrefabComponentInfo> components = [];
    readonly List<ComponentMemberInfo> fields = [];
    readonly List<ComponentMemberInfo> properties = [];
    readonly List<ComponentGameObjectInfo> objects = [];
    readonly List<PrefabGameObjectInfo> added = [];

    public static object? Parse(Type type, string text) => Values.Parse(type, text);

    public void Compile()
    {
        foreach (var change in link.Overrides)
        {
            // Only a FormatException is caught, so a bad override is reported and the next still
            // compiles. Any other exception leaves before the link's records are replaced.
            try
            {
                Compile(change);
            }
            catch (FormatException e)
            {
                report($"the override of \"{change.Object}\": {e.Message}");
            }
        }

        (link.StringPool, link.DataStream, link.ObjectReferenceInfo) = ([.. strings], [.. data], [.. references]);
        (link.PrefabComponentInfo, link.ComponentGameObjectInfo, link.PrefabGameObjectInfo) =
            ([.. components], [.. objects], [.. added]);
        // OrderBy is stable, so the members of one component keep their written order. The
        // components stay unsorted, because ComponentIndex is a position in that list.
        link.ComponentFieldInfo = [.. fields.OrderBy(record => record.ComponentIndex)];
        link.ComponentPropertyInfo = [.. properties.OrderBy(record => record.ComponentIndex)];
    }

    static SceneObject TemplateOf(PrefabLink? of) =>
        of.Alive?.Template.Alive ?? Packaged.Load<SceneObject>(of.Alive?.PrefabLinkAssetGuid ?? "").Alive
        ?? throw new FormatException("there is no linked template");

    static Type? MemberType(Type owner, string path, MemberUse use) =>
        MemberTable.Path(owner, path.TrimEnd('$'), use)?.Type;

    /// <summary>
    /// A given component class decides by type, subclasses included. Without one, the first
    /// candidate with such a live member wins, the transform coming last.
    /// </summary>
    static Component? OwnerOf(PrefabLink.Override change, SceneObject host) => host.Components.Append(host.Transform)
        .FirstOrDefault(candidate => change.Component?.IsInstanceOfType(candidate)
            ?? MemberType(candidate.GetType(), change.Member!, MemberUse.Live) != null);

    void Compile(PrefabLink.Override change)
    {
        var target = Find(change.Object);
        var address = target.AddressOf(target.Object.Transform);
        var flags = change.Active switch
        {
            true => ComponentGameObjectFlags.HasActiveEnabled,
            false => ComponentGameObjectFlags.HasActiveDisabled,
            null => default,
        };
        // The flag, not the number, marks a change: layer 0 comes with HasLayer, while a null
        // layer stores 0 without it.
        if (change.Layer != null)
            flags |= ComponentGameObjectFlags.HasLayer;
        if (change.Tag != null)
            flags |= ComponentGameObjectFlags.HasTag;
        if (flags != 0)
            objects.Add(new ComponentGameObjectInfo(address, flags, change.Layer ?? 0, Pool(change.Tag ?? "")));
        if (change.Add != null)
            added.Add(new PrefabGameObjectInfo(address, change.Add));
        if (change.Member != null || change.Create)
            CompileMember(change, target);
    }

    void CompileMember(PrefabLink.Override change, Place target)
    {
        var path = change.Member;
        // A component yet to be created has no file id, so its record is addressed by the
        // transform of the object that will hold it.
        var owner = change.Create ? target.Object.Transform : OwnerOf(change, target.Object);
        var type = change.Create ? change.Component : owner.Alive?.GetType();
        if (owner == null || type == null)
            throw new FormatException($"no component fits \"{change.Component?.Name ?? path}\"");

        var record = new PrefabComponentInfo(target.AddressOf(owner), Pool(type.Name), change.Create);
        // Records compare by value, so several overrides of one component share one index.
        components.AddUnique(record);
        if (path == null)
            return;

        // The engine's own components keep caches that only their setters renew.
        var stored = type.Assembly == typeof(Component).Assembly ? null : MemberType(type, path, MemberUse.Authored);
        var valueType = stored ?? MemberType(type, path, MemberUse.Live)
            ?? throw new FormatException($"{type.Name} has no member \"{path}\"");
        // A path that ends in '$' takes an int whatever the member's type. The '$' is cut for the
        // lookup but stays in the pooled path.
        var value = Encode(path.EndsWith('$') ? typeof(int) : valueType, change);
        (stored == null ? properties : fields).Add(
            new ComponentMemberInfo(components.IndexOf(record), Pool(path), value));
    }

    /// <summary>
    /// Each '&gt;' steps into the template of the PrefabLink on the object found so far, and an
    /// empty name means that template's root. For "A &gt; B", A is sought in this link's template
    /// and B in the one linked at A, so the way holds one entry, for A's link.
    /// </summary>
    Place Find(string path)
    {
        List<(int, int)> way = [];
        Place? place = null;
        foreach (var name in path.Split('>', StringSplitOptions.TrimEntries))
        {
            var through = place == null ? link : place.Object.Get<PrefabLink>();
            var template = TemplateOf(through);
            // Inserted in front to keep the innermost link first, as BuildPrefabLinkHash climbs.
            // Another order would change the hash from two steps on.
            if (place != null)
                way.Insert(0, (place.Root.FindFileID(through!), place.Root.PrefabGuid));

            var found = name.Length == 0 ? template : template.Below(name).Alive ?? template.AtPath(name).Alive;
            if (found == null)
                throw new FormatException($"{template.Name} has no object \"{name}\"");

            place = new Place(found, PrefabRoot.On(template), PrefabLink.HashOf(way));
        }

        return place!;
    }

    int Encode(Type type, PrefabLink.Override change)
    {
        if (typeof(EngineObject).IsAssignableFrom(type))
            return EncodeReference(type, change);

        // Primitives are held in the int itself: 1f becomes its bits, 1065353216, and true becomes
        // 1. Vectors and quaternions give a stream offset, and the rest, enums included, is stored
        // as the written text.
        return Parse(type, change.Value) switch
        {
            float number when type == typeof(float) => BitConverter.SingleToInt32Bits(number),
            var whole when type.IsPrimitive => Convert.ToInt32(whole),
            Vector2 vector when type == typeof(Vector2) => Write(vector),
            Vector3 vector when type == typeof(Vector3) => Write(vector),
            Vector4 vector when type == typeof(Vector4) => Write(vector),
            Quaternion turn when type == typeof(Quaternion) => Write(turn),
            _ => WriteText(change.Value),
        };
    }

    /// <summary>
    /// The result's range tells the cases apart: 0 and up is a place among the references, -1 is
    /// null, and -2 - offset points to an ObjectReference in the stream, so offset 20 gives -22.
    /// </summary>
    int EncodeReference(Type type, PrefabLink.Override change)
    {
        var isInTree = type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type);
        if (change.Outside != null)
            return Refer(type == typeof(SceneObject) ? change.Outside : change.Outside.Get(type));
        if (change.Value.Length == 0)
            return -1;
        // A packaged asset goes before an object of the same name in the copy.
        if (!isInTree || Packaged.Exists(change.Value))
            return Refer((EngineObject?)Parse(type, change.Value));

        // Only components have file ids, so an object is addressed by its transform, and GetObject
        // returns that one's host.
        var place = Find(change.Value);
        var component = type == typeof(SceneObject) ? place.Object.Transform : place.Object.Get(type);
        return component == null
            ? throw new FormatException($"\"{change.Value}\" has no {type.Name}")
            : -2 - Write(new ObjectReference(place.AddressOf(component), Pool(component.GetType().Name), Refer(link)));
    }

    int Refer(EngineObject? target)
    {
        references.Add(target);
        return references.Count - 1;
    }

    /// <summary>
    /// Returns the hash in either case, but stores the text only if IsPooled does not know it.
    /// </summary>
    int Pool(string text)
    {
        if (!PrefabLink.IsPooled(text))
            strings.Add(text);
        return text.GetHashCodeMonoMethod();
    }

    /// <summary>
    /// A short with the byte count goes first, so the limit is 32767 UTF-8 bytes, not characters.
    /// "abc" at offset 20 fills 5 bytes, and the next value starts at 25.
    /// </summary>
    int WriteText(string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        if (bytes.Length > short.MaxValue)
            throw new FormatException("the value is too long");

        var offset = Write((short)bytes.Length);
        data.AddRange(bytes);
        return offset;
    }

    /// <summary>
    /// Values follow each other without padding, so an offset need not be aligned. T must hold no
    /// object references, or AsBytes throws.
    /// </summary>
    int Write<T>(T value) where T : struct
    {
        var offset = data.Count;
        data.AddRange(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)));
        return offset;
    }

    /// <summary>An object of a template, and the link whose copy will hold its copy.</summary>
    sealed record Place(SceneObject Object, PrefabRoot Root, int LinkHash)
    {
        public PrefabReferenceInfo AddressOf(Component component) =>
            new(LinkHash, Root.PrefabGuid, Root.FindFileID(component));
    }
}
