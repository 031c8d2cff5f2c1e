using System.Reflection;

namespace Dravon.Engine;

/// <summary>A member that content may set and that copies take over.</summary>
/// <param name="storage">Where its value lies; null for a property that keeps it nowhere we know of.</param>
sealed class AuthoredMember(MemberInfo declared, FieldInfo? storage)
{
    readonly string[] otherNames = [.. declared.GetCustomAttributes<AlsoNamedAttribute>().Select(also => also.Name)];

    public FieldInfo? Storage => storage;

    public string Name => declared.Name;

    public Type Type { get; } = storage?.FieldType ?? ((PropertyInfo)declared).PropertyType;

    /// <summary>The field or property that is read and written.</summary>
    public MemberInfo Target => storage ?? declared;

    public bool IsNamed(string name) =>
        MemberTable.SameName(Name, name) || Array.Exists(otherNames, other => MemberTable.SameName(other, name));

    public object? Get(object on) => MemberTable.Read(Target, on);

    public void Set(object on, object? value) => MemberTable.Write(Target, on, value);
}
