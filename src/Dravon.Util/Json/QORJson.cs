using System.Reflection;
using System.Text;

namespace Dravon.Util;

/// <summary>JSON for callers that name a kind of reader. All kinds follow the rules of <see cref="Json"/>.</summary>
public static class QORJson
{
    public enum JsonLib
    {
        MapperJson,
        ReflectionJson,

        /// <summary>Dictionaries, lists and plain values instead of records.</summary>
        TreeJson,
        VessaJson,
    }

    /// <returns>Null for an unknown kind of reader, and for a tree that is no <typeparamref name="T"/>.</returns>
    /// <exception cref="System.Text.Json.JsonException">The text is malformed or does not fit.</exception>
    public static T? ToObject<T>(string json, JsonLib lib)
    {
        if (lib == JsonLib.TreeJson)
            return Json.ReadTree(json) is T tree ? tree : default;

        return Enum.IsDefined(lib) ? Json.ReadOrNull<T>(Encoding.UTF8.GetBytes(json)) : default;
    }

    /// <summary>Reads the wrapper record <typeparamref name="T2"/> and hands out its member "data".</summary>
    public static T1? ToObject<T1, T2>(string json, JsonLib lib)
    {
        if (ToObject<T2>(json, lib) is not { } wrapper)
            return default;

        const BindingFlags AnyCase = BindingFlags.Public | BindingFlags.Instance | BindingFlags.IgnoreCase;
        var data = typeof(T2).GetMember("data", AnyCase) switch
        {
            [FieldInfo field] => field.GetValue(wrapper),
            [PropertyInfo property] => property.GetValue(wrapper),
            _ => throw new MissingMemberException(typeof(T2).Name, "data"),
        };
        return data is T1 list ? list : default;
    }

    /// <returns>The empty text for an unknown kind of writer.</returns>
    public static string ToJson(object? obj, JsonLib lib) => Enum.IsDefined(lib) ? Json.Write(obj) : "";
}
