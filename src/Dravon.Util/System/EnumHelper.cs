using System.Collections.Concurrent;

namespace Dravon.Util;

/// <summary>Turns names of enumeration members into values and back, without allocating once a type is known.</summary>
/// <remarks>Names compare exactly. Members are ordered by their value taken as unsigned, so −1 comes last.</remarks>
public static class EnumHelper
{
    // Concurrent, because the rules of cards also run on the server's thread.
    static readonly ConcurrentDictionary<Type, List<string>> EnumToStringsMap = new();
    static readonly ConcurrentDictionary<Type, List<int>> EnumToIntValuesMap = new();
    static readonly ConcurrentDictionary<Type, Dictionary<int, string>> EnumToEnumIntNamesMap = new();
    static readonly ConcurrentDictionary<Type, Dictionary<string, int>> EnumToEnumIntValuesMap = new();

    public static IReadOnlyList<string> EnumNames(Type enumType) =>
        EnumToStringsMap.GetOrAdd(enumType, static type => [.. Members(type).Select(member => member.Name)]);

    public static IReadOnlyList<int> EnumIntValues(Type enumType) =>
        EnumToIntValuesMap.GetOrAdd(enumType, static type => [.. Members(type).Select(member => member.Value)]);

    /// <exception cref="KeyNotFoundException">No member has the value.</exception>
    public static string EnumName(Type enumType, int enumVal) =>
        EnumToEnumIntNamesMap.GetOrAdd(enumType, static type => Members(type)
            .DistinctBy(member => member.Value)
            .ToDictionary(member => member.Value, member => member.Name))[enumVal];

    /// <exception cref="KeyNotFoundException">No member has the name.</exception>
    public static int EnumIntValue(Type enumType, string enumName) => ValuesByName(enumType)[enumName];

    /// <param name="debug">Has no effect.</param>
    public static int EnumIntValue(Type enumType, string enumName, int defaultVal, bool debug = false) =>
        ValuesByName(enumType).GetValueOrDefault(enumName, defaultVal);

    public static bool Contains(Type enumType, string enumName) => ValuesByName(enumType).ContainsKey(enumName);

    public static bool Contains<T>(string enumName) => Contains(typeof(T), enumName);

    public static void ValidateType(Type enumType)
    {
        if (!enumType._IsEnum())
            throw new ArgumentException("Type is not an enum type");
    }

    static Dictionary<string, int> ValuesByName(Type enumType) =>
        EnumToEnumIntValuesMap.GetOrAdd(enumType, static type => Members(type).ToDictionary());

    static IEnumerable<(string Name, int Value)> Members(Type enumType)
    {
        ValidateType(enumType);
        return Enum.GetNames(enumType)
            .Select(name => (Name: name, Value: ToInt(Enum.Parse(enumType, name))))
            .OrderBy(member => (uint)member.Value);
    }

    // Unboxing throws for an enumeration of another width, which is what callers are promised.
    static int ToInt(object member) => Convert.GetTypeCode(member) == TypeCode.UInt32 ? (int)(uint)member : (int)member;
}
