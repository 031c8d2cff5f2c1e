/*
 * Turns names and paths into members, and decides which members of a class are authored. Path has
 * Resolve split the text into words and StepTo find the member or index for each, which together
 * make an Accessor. AuthoredOf lists a class's authored members, bases included, and AuthoredNamed
 * picks one of them by name. The answers are cached by type, since reflection would otherwise
 * search again at each lookup.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>Reaches fields and properties by name. The case of a name's first letter does not count.</summary>
public static class MemberTable
{
    internal const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly ConcurrentDictionary<Type, AuthoredMember[]> AuthoredByClass = [];
    static readonly ConcurrentDictionary<(Type, string), AuthoredMember?> AuthoredByName = [];
    /// <summary>
    /// A null is stored too, so a path that leads nowhere is resolved only once. The use is part of
    /// the key because the same name may lead to a field or to a property.
    /// </summary>
    static readonly ConcurrentDictionary<(Type, string, MemberUse), Accessor?> Accessors = [];

    public static Accessor? Find(Type type, string name, MemberUse use) => Path(type, name, use);

    /// <summary>Follows members and indexes, as in "levels[2].Height". Parts of a struct are written back.</summary>
    public static Accessor? Path(Type type, string path, MemberUse use = MemberUse.Live)
    {
        if (!Accessors.TryGetValue((type, path, use), out var accessor))
            Accessors[(type, path, use)] = accessor = Resolve(type, path, use);
        return accessor;
    }

    internal static AuthoredMember[] AuthoredOf(Type type)
    {
        if (!AuthoredByClass.TryGetValue(type, out var members))
            AuthoredByClass[type] = members = FindAuthored(type);
        return members;
    }

    internal static AuthoredMember? AuthoredNamed(Type type, string name)
    {
        // From the end: a class's own member hides one of its base.
        return AuthoredByName.TryGetValue((type, name), out var member)
            ? member
            : AuthoredByName[(type, name)] = Array.FindLast(AuthoredOf(type), candidate => candidate.IsNamed(name));
    }

    /// <summary>
    /// Takes "height" for "Height" but not "HEIGHT"; an empty name matches nothing.
    /// </summary>
    internal static bool SameName(string a, string b) =>
        a.Length == b.Length && a.Length > 0 && char.ToLowerInvariant(a[0]) == char.ToLowerInvariant(b[0])
        && a.AsSpan(1).SequenceEqual(b.AsSpan(1));

    /// <summary>The class, then its bases.</summary>
    internal static IEnumerable<Type> Lineage(Type type)
    {
        for (var at = type; at != null && at != typeof(object); at = at.BaseType)
            yield return at;
    }

    /// <summary>
    /// DoNotWrapExceptions lets an exception from a property's own code come out as it is, not
    /// inside a TargetInvocationException.
    /// </summary>
    internal static object? Read(MemberInfo member, object on) => member is FieldInfo field
        ? field.GetValue(on)
        : ((PropertyInfo)member).GetValue(on, BindingFlags.DoNotWrapExceptions, null, null, null);

    internal static void Write(MemberInfo member, object on, object? value)
    {
        if (member is FieldInfo field)
            field.SetValue(on, value);
        else
            ((PropertyInfo)member).SetValue(on, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    /// <returns>Null unless it is an array or a list.</returns>
    internal static Type? ItemType(Type type) => type.IsArray
        ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GenericTypeArguments[0] : null;

    static Accessor? Resolve(Type type, string path, MemberUse use)
    {
        List<Accessor.Step> steps = [];
        var at = type;
        // "levels[2].Height" becomes "levels.[2].Height" and gives the words levels, [2] and
        // Height. A path that starts with an index has an empty first word and resolves to null.
        // Each word is looked up on the declared type of the step before, so members that only a
        // subclass has are not found.
        foreach (var word in path.Replace("[", ".[").Split('.'))
        {
            if (StepTo(at, word, use) is not { } step)
                return null;

            steps.Add(step);
            at = step.Type;
        }

        return new Accessor(type, [.. steps]);
    }

    static Accessor.Step? StepTo(Type from, string word, MemberUse use)
    {
        // Parsing as ushort keeps an index at 65535 or below, which also bounds how far a write
        // can make a list grow; [70000] gives null.
        if (word is ['[', .. var digits, ']'])
            return ItemType(from) is { } item && ushort.TryParse(digits, out var index) ? new(item, null, index) : null;

        if (from == typeof(Material) && word.StartsWith('_'))
            return new MaterialStep(word);

        // Live falls back on the authored members, which adds the further names of properties and
        // authored private fields of base classes. The Target of an authored property is its
        // storage where it has one, so writing there passes the setter by.
        var member = use switch
        {
            MemberUse.Authored => AuthoredNamed(from, word)?.Target,
            MemberUse.Live => PropertyNamed(from, word) ?? FieldNamed(from, word) ?? AuthoredNamed(from, word)?.Target,
            MemberUse.Field => FieldNamed(from, word),
        };
        return member == null
            ? null
            : new((member as FieldInfo)?.FieldType ?? ((PropertyInfo)member).PropertyType, member, 0);
    }

    static MemberInfo? PropertyNamed(Type type, string name) => Lineage(type)
        .SelectMany(declarer => declarer.GetProperties(Declared))
        .FirstOrDefault(property => SameName(property.Name, name) && property.GetIndexParameters().Length == 0);

    static FieldInfo? FieldNamed(Type type, string name) =>
        Array.Find(type.GetFields(Declared & ~BindingFlags.DeclaredOnly), field =>
            SameName(field.Name, name)
            || field.GetCustomAttributes<AlsoNamedAttribute>().Any(also => SameName(also.Name, name)));

    static AuthoredMember[] FindAuthored(Type type)
    {
        // Bases come first and own members last; AuthoredNamed relies on this order when it
        // searches from the end.
        List<AuthoredMember> members = type.BaseType == null ? [] : [.. AuthoredOf(type.BaseType)];
        var fields = type.GetFields(Declared);
        foreach (var field in fields)
        {
            if (IsAuthored(field, field.FieldType, field.IsPublic && !field.IsInitOnly))
                members.Add(new AuthoredMember(field, field));
        }

        foreach (var property in type.GetProperties(Declared))
        {
            var setter = property.SetMethod;
            // An override is passed over because the list of the base class already covers the
            // property it overrides.
            if (property.GetIndexParameters().Length > 0 || (setter != null && setter.GetBaseDefinition() != setter)
                || !IsAuthored(property, property.PropertyType, setter is { IsPublic: true }))
                continue;

            var kept = $"<{property.Name}>k__BackingField";
            // Storage is the hidden field of an auto property, or a field of the same type and
            // name, such as speed for Speed.
            var storage = Array.Find(fields, field =>
                field.FieldType == property.PropertyType
                    && (field.Name == kept || SameName(field.Name, property.Name)));
            // With neither storage nor a setter there would be nothing to write to. A property
            // without a setter still counts if it is marked as authored and has storage.
            if (storage != null || setter != null)
                members.Add(new AuthoredMember(property, storage));
        }

        return [.. members];
    }

    /// <summary>
    /// An open member is in unless marked RuntimeAttribute, and one that is not open is out unless
    /// marked AuthoredAttribute. Delegates, by-ref-like types and compiler-generated members stay
    /// out even when marked.
    /// </summary>
    static bool IsAuthored(MemberInfo member, Type type, bool open) =>
        !type.IsSubclassOf(typeof(Delegate)) && !type.IsByRefLike && !Has<CompilerGeneratedAttribute>(member)
        && (open ? !Has<RuntimeAttribute>(member) : Has<AuthoredAttribute>(member));

    static bool Has<TAttribute>(MemberInfo member) => member.IsDefined(typeof(TAttribute), inherit: false);
}
