using System.Reflection;

namespace QORHeapDump;

/// <summary>What a dump of the heap needs to know of a type.</summary>
public static class TypeEx
{
    const BindingFlags OwnFields =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>All instance fields, private ones too, those of the base classes first.</summary>
    public static IEnumerable<FieldInfo> EnumerateAllFields(this Type type) =>
        (type._BaseType()?.EnumerateAllFields() ?? []).Concat(type.GetFields(OwnFields));

    /// <summary>The name with its enclosing types and its type arguments, as in "Outer.List`1(Int32)".</summary>
    public static string GetFormattedName(this Type type)
    {
        var name = type.Name;
        if (type._IsGenericType() && !type._ContainsGenericParameters())
            name += $"({string.Join(", ", type.GenericTypeArguments.Select(GetFormattedName))})";
        return type.DeclaringType is { } outer ? $"{outer.GetFormattedName()}.{name}" : name;
    }
}
