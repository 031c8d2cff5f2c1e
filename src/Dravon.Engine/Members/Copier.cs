using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;

namespace Dravon.Engine;

/// <summary>
/// Copies authored members. References into the copied tree lead to the copies, those out of it and to assets
/// stay; lists and records are copied deeply.
/// </summary>
sealed class Copier
{
    /// <summary>One that has grown larger is not worth clearing for the next small copy.</summary>
    const int MostKept = 2048;

    static readonly ConcurrentDictionary<Type, Plan> Plans = [];
    static readonly ConcurrentDictionary<Type, bool> PlainTypes = [];

    /// <summary>Things are copied by the hundred, and setters that run meanwhile may copy others.</summary>
    static readonly Stack<Copier> Idle = [];

    readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);
    readonly List<(Component From, Component To)> pairs = [];

    /// <summary>Any thread may call it.</summary>
    public static void Prepare(Type type) => PlanOf(type);

    public static Copier Borrow() => Idle.TryPop(out var copier) ? copier : new Copier();

    public void GiveBack()
    {
        if (copies.Count > MostKept)
            return;

        copies.Clear();
        pairs.Clear();
        Idle.Push(this);
    }

    public void Map(object original, object copy) => copies[original] = copy;

    public void Pair(Component original, Component copy)
    {
        Map(original, copy);
        pairs.Add((original, copy));
    }

    /// <summary>Fills the copies, once all of them exist.</summary>
    public void CopyPairs()
    {
        foreach (var (from, to) in pairs)
            CopyMembers(from, to);
    }

    public void CopyMembers(object from, object to)
    {
        // First, so that what a short form has written gives way to whatever was stored there later.
        ReplaySetters(from, to);

        var plan = PlanOf(from.GetType());
        plan.CopyPlain(from, to);
        foreach (var member in plan.Deep)
        {
            var value = member.Get(from);
            if (value == null || value is EngineObject || CanCopy(value.GetType()))
                member.Set(to, Copy(value));
            else if (member.Get(to) == null)
                member.Set(to, value); // something the class neither made for itself nor we can make: shared
        }
    }

    void ReplaySetters(object from, object to)
    {
        if (from is not Component { AuthoredSetters: { } setters })
            return;

        var copied = ((Component)to).AuthoredSetters = [];
        foreach (var (member, value) in setters)
        {
            copied.Add((member, Copy(value)));
            member.Set(to, copied[^1].Value);
        }
    }

    static bool CanCopy(Type type) => type.IsValueType || type.IsArray || type == typeof(string)
        || type.GetConstructor(MemberTable.Declared, []) != null;

    /// <summary>Whether a plain assignment copies it.</summary>
    static bool IsPlain(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(Type))
            return true;

        if (!PlainTypes.TryGetValue(type, out var plain))
        {
            var isAsset = type.IsSubclassOf(typeof(EngineObject)) && type != typeof(SceneObject)
                && !typeof(Component).IsAssignableFrom(type);
            PlainTypes[type] = plain = isAsset
                || (type.IsValueType && type.GetFields(MemberTable.Declared).All(field => IsPlain(field.FieldType)));
        }

        return plain;
    }

    static Plan PlanOf(Type type)
    {
        if (Plans.TryGetValue(type, out var plan))
            return plan;

        var stored = MemberTable.AuthoredOf(type)
            .Where(member => member.Storage != null)
            .ToLookup(member => IsPlain(member.Type));
        return Plans[type] =
            new Plan(Compile(type, stored[true].Select(member => member.Storage!)), [.. stored[false]]);
    }

    // Screens copy thousands of components with dozens of members each: by reflection every number would be boxed.
    static Action<object, object> Compile(Type type, IEnumerable<FieldInfo> fields)
    {
        var method =
            new DynamicMethod($"Copy{type.Name}", null, [typeof(object), typeof(object)], typeof(Copier), true);
        var code = method.GetILGenerator();
        var open = type.IsValueType ? OpCodes.Unbox : OpCodes.Castclass;
        foreach (var field in fields)
        {
            code.Emit(OpCodes.Ldarg_1);
            code.Emit(open, type);
            code.Emit(OpCodes.Ldarg_0);
            code.Emit(open, type);
            code.Emit(OpCodes.Ldfld, field);
            code.Emit(OpCodes.Stfld, field);
        }

        code.Emit(OpCodes.Ret);
        return method.CreateDelegate<Action<object, object>>();
    }

    object? Copy(object? value)
    {
        if (value == null || IsPlain(value.GetType()))
            return value;

        if (copies.TryGetValue(value, out var known))
            return known;

        var type = value.GetType();
        if (value is EngineObject || !CanCopy(type))
            return value;

        var copy = copies[value] = value is Array array
            ? array.Clone()
            : Activator.CreateInstance(type, nonPublic: true)!;
        switch (value)
        {
            case Array { Rank: 1 } items when !IsPlain(type.GetElementType()!):
                for (var i = 0; i < items.Length; i++)
                    ((Array)copy).SetValue(Copy(items.GetValue(i)), i);
                break;
            case Array:
                break;
            case IList list:
                foreach (var item in list)
                    ((IList)copy).Add(Copy(item));
                break;
            case IDictionary map:
                foreach (DictionaryEntry entry in map)
                    ((IDictionary)copy)[Copy(entry.Key)!] = Copy(entry.Value);
                break;
            case ValueType:
                foreach (var field in type.GetFields(MemberTable.Declared))
                    field.SetValue(copy, Copy(field.GetValue(value)));
                break;
            default:
                CopyMembers(value, copy);
                break;
        }

        return copy;
    }

    sealed record Plan(Action<object, object> CopyPlain, AuthoredMember[] Deep);
}
