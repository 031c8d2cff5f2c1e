using System.Buffers.Binary;
using System.Collections;
using System.Reflection;
using System.Runtime.InteropServices;
using System.Text;
using QOR.PrefabLinkInternals;

namespace QOR;

// The stored overrides: records that name their targets by hashes and their values by numbers and offsets.
public sealed partial class PrefabLink
{
    static readonly Dictionary<int, string> GlobalStringPool = InitialiseGlobalStringPool();
    static readonly Dictionary<(Type, string), FastInvokeFunc?> FastInvokeFuncDictionary = [];

    /// <summary>Its names, as far as the shared pool may lack them.</summary>
    public string[] StringPool = [];

    public byte[] DataStream = [];
    public PrefabComponentInfo[] PrefabComponentInfo = [];

    /// <summary>Written to storage, so that no setter runs. Both lists are sorted by component.</summary>
    public ComponentMemberInfo[] ComponentFieldInfo = [];

    public ComponentMemberInfo[] ComponentPropertyInfo = [];
    public ComponentGameObjectInfo[] ComponentGameObjectInfo = [];
    public PrefabGameObjectInfo[] PrefabGameObjectInfo = [];
    public EngineObject?[] ObjectReferenceInfo = [];

    readonly List<SceneObject> placed = [];

    /// <summary>Whether the link has added that object to its copy.</summary>
    public bool ContainsGameObject(SceneObject go) => placed.Contains(go);

    /// <summary>A record that cannot be applied is logged and fails alone.</summary>
    /// <returns>What the records ask of the copy's root, which must not wake before all are applied.</returns>
    public bool? ApplyModifications()
    {
        bool? rootActive = null;
        foreach (var record in ComponentGameObjectInfo)
        {
            var target = GetGameObjectFromPrefabInfo(record.Target);
            if (target == null)
                continue;

            var flags = record.ComponentGameObjectFlags;
            if (flags.HasFlag(ComponentGameObjectFlags.HasTag))
                target.Tag = GetStringFromStringPool(record.TagStringReference) ?? "";
            if (flags.HasFlag(ComponentGameObjectFlags.HasLayer))
                target.Layer = record.Layer & 31;
            if (record.Active is { } active && target == PrefabInstance)
                rootActive = active;
            else
                target.Active = record.Active ?? target.Active;
        }

        var (field, property) = (0, 0);
        for (var index = 0; index < PrefabComponentInfo.Length; index++)
        {
            var component = GetComponentFromPrefabInfo(PrefabComponentInfo[index]);
            ApplyRun(component, index, ComponentFieldInfo, ref field, MemberUse.Authored);
            ApplyRun(component, index, ComponentPropertyInfo, ref property, MemberUse.Live);
        }

        return rootActive;
    }

    /// <summary>Puts a copy of each added object at its place in the link's copy.</summary>
    public void RepositionGameObjects()
    {
        foreach (var (address, source) in PrefabGameObjectInfo)
        {
            var parent = GetGameObjectFromPrefabInfo(address);
            if (source == null || parent == null)
                continue;

            placed.Add(source.Copy(parent));
            placed[^1].Name = source.Name;
        }
    }

    /// <returns>Null if no pool holds a text of that hash.</returns>
    public string? GetStringFromStringPool(int reference) =>
        Array.Find(StringPool, text => text.GetHashCodeMonoMethod() == reference)
            ?? GlobalStringPool.GetValueOrDefault(reference);

    /// <summary>Stored names can reach registered components only.</summary>
    public Type? GetAssemblyType(int reference) =>
        TypeTable.Find(GetStringFromStringPool(reference) ?? "") is { IsAbstract: false } type
            && type.IsSubclassOf(typeof(Component))
                ? type
                : null;

    public SceneObject? GetGameObjectFromPrefabInfo(PrefabReferenceInfo address) =>
        GetComponentFromPrefabInfo(address).Alive?.Host;

    public Component? GetComponentFromPrefabInfo(PrefabReferenceInfo address) => address.FileID == 0
        ? GetPrefabModelTransform(address.PrefabLinkHash, address.PrefabGuid)
        : CopyNamed(address.PrefabLinkHash).Alive?.Get<PrefabRoot>().Alive?.FindComponent(address.FileID);

    public Component? GetComponentFromPrefabInfo(PrefabComponentInfo record)
    {
        var found = GetComponentFromPrefabInfo(record.Target);
        if (found == null || (record.Target.FileID != 0 && !record.Create))
            return found;

        return GetAssemblyType(record.TypeReference) is not { } type ? null
            : record.Create && type != typeof(Transform) ? found.Host.Add(type)
            : found.Host.Get(type);
    }

    /// <summary>The last object of that copy whose name has this hash.</summary>
    public Transform? GetPrefabModelTransform(int prefabLinkHash, int nameHash) =>
        CopyNamed(prefabLinkHash).Alive?.AllBelow<Transform>()
            .LastOrDefault(at => at.Name.GetHashCodeMonoMethod() == nameHash);

    /// <summary>Decodes a record's value for a member of this type.</summary>
    /// <exception cref="ArgumentException">The value lies outside the stream, or does not fit the type.</exception>
    public object? ConvertToValueObject(Type valueType, int propertyValue)
    {
        if (valueType == typeof(float))
            return BitConverter.Int32BitsToSingle(propertyValue);
        if (valueType.IsPrimitive)
            return Convert.ChangeType(propertyValue, valueType);
        if (valueType == typeof(Vector2))
            return Read<Vector2>(propertyValue);
        if (valueType == typeof(Vector3))
            return Read<Vector3>(propertyValue);
        if (valueType == typeof(Vector4))
            return Read<Vector4>(propertyValue);
        if (valueType == typeof(Quaternion))
            return Read<Quaternion>(propertyValue);
        if (typeof(EngineObject).IsAssignableFrom(valueType))
            return ReadReference(valueType, propertyValue);

        var length = int.Max(0, BinaryPrimitives.ReadInt16LittleEndian(DataStream.AsSpan(propertyValue)));
        return PrefabLinkCompiler.Parse(
            valueType, Encoding.UTF8.GetString(DataStream.AsSpan(propertyValue + sizeof(short), length)));
    }

    /// <summary>Whether records may name this text without carrying it.</summary>
    internal static bool IsPooled(string text) =>
        GlobalStringPool.GetValueOrDefault(text.GetHashCodeMonoMethod()) == text;

    static Dictionary<int, string> InitialiseGlobalStringPool() => PrefabLinkGlobals.PrefabLinkGlobalAssemblies
        .Concat(PrefabLinkGlobals.PrefabLinkGlobalStrings)
        .Concat(PrefabLinkGlobals.PrefabLinkGlobalStrings_Legacy)
        .Concat(ProjectGlobals.PrefabLinkGlobalStrings)
        .ToDictionary(text => text.GetHashCodeMonoMethod());

    static FastInvokeFunc? FastSetter(Type type, string name)
    {
        if (FastInvokeFuncDictionary.TryGetValue((type, name), out var known))
            return known;

        var property = type.GetProperty(name, BindingFlags.Public | BindingFlags.Instance | BindingFlags.IgnoreCase);
        var invoker = property?.GetSetMethod() is { } setter ? DelegateSupport.FastInvokeFunc(setter) : null;
        return FastInvokeFuncDictionary[(type, name)] = invoker == null
            ? null
            : new FastInvokeFunc(invoker, property!.PropertyType);
    }

    static void Resize(Component component, Accessor member, int size)
    {
        var items = ((IList?)member.Get(component) ?? Array.Empty<object>()).Cast<object?>().Take(size).ToList();
        var itemType = member.Type.GetElementType() ?? member.Type.GenericTypeArguments[0];
        var makesItsOwn = itemType.IsValueType
            || (!itemType.IsSubclassOf(typeof(EngineObject)) && itemType.GetConstructor([]) != null);
        var array = Array.CreateInstance(itemType, size);
        for (var i = 0; i < size; i++)
            array.SetValue(i < items.Count ? items[i] : makesItsOwn ? Activator.CreateInstance(itemType) : null, i);
        member.Set(component, member.Type.IsArray ? array : Activator.CreateInstance(member.Type, array));
    }

    void ForgetRecords()
    {
        (StringPool, DataStream, ObjectReferenceInfo) = ([], [], []);
        (PrefabComponentInfo, ComponentFieldInfo, ComponentPropertyInfo) = ([], [], []);
        (ComponentGameObjectInfo, PrefabGameObjectInfo) = ([], []);
    }

    SceneObject? CopyNamed(int linkHash) => prefabLinkDictionary?.GetValueOrDefault(linkHash).Alive?.PrefabInstance;

    void ApplyRun(Component? component, int index, ComponentMemberInfo[] records, ref int cursor, MemberUse use)
    {
        for (; cursor < records.Length && records[cursor].ComponentIndex == index; cursor++)
        {
            var path = GetStringFromStringPool(records[cursor].PropertyPathReference) ?? "";
            try
            {
                if (component != null)
                    Apply(component, path, records[cursor].ValueData, use);
            }
            catch (Exception e)
            {
                Log.Warn($"{this}: the override of \"{path}\" is left out: {e.Message}");
            }
        }
    }

    void Apply(Component component, string path, int valueData, MemberUse use)
    {
        var type = component.GetType();
        if (use == MemberUse.Live && FastSetter(type, path) is { } fast)
        {
            fast.Func(component, [ConvertToValueObject(fast.ValueType, valueData)]);
            return;
        }

        var member = MemberTable.Path(type, path.TrimEnd('$'), use)
            ?? throw new MissingMemberException(type.Name, path);
        if (path.EndsWith('$'))
        {
            Resize(component, member, checked((ushort)valueData));
            return;
        }

        // An index beyond the end writes nothing: only a size makes a list longer.
        var bracket = path.EndsWith(']') ? path.LastIndexOf('[') : -1;
        var list = bracket < 0 ? null : (IList?)MemberTable.Path(type, path[..bracket], use)!.Get(component);
        if (bracket < 0 || int.Parse(path[(bracket + 1)..^1]) < list?.Count)
            member.Set(component, ConvertToValueObject(member.Type, valueData));
    }

    T Read<T>(int offset) where T : struct => MemoryMarshal.Read<T>(DataStream.AsSpan(offset));

    /// <summary>From 0 up an index; -1 nothing; below that the offset of an address within a link's copy.</summary>
    EngineObject? ReadReference(Type valueType, int valueData)
    {
        if (valueData >= -1)
            return valueData < 0 ? null : ObjectReferenceInfo[valueData].Alive;

        var reference = Read<ObjectReference>(-2 - valueData);
        return reference.GetObject(valueType, ObjectReferenceInfo[reference.ObjectLink] as PrefabLink);
    }

    sealed record FastInvokeFunc(DelegateSupport.Invoker Func, Type ValueType);
}
