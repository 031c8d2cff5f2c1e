using System.Reflection;

namespace Dravon.Util;

#pragma warning disable IDE1006 // The underscore keeps these apart from the properties of the same names.

/// <summary>The questions that the library asks about types and fields.</summary>
public static class QORSystemExtensions
{
    public static Type? _BaseType(this Type type) => type.BaseType;

    public static bool _IsClass(this Type type) => type.IsClass;

    public static bool _IsEnum(this Type type) => type.IsEnum;

    public static bool _IsInterface(this Type type) => type.IsInterface;

    public static bool _IsAbstract(this Type type) => type.IsAbstract;

    public static bool _IsSealed(this Type type) => type.IsSealed;

    public static bool _IsPrimitive(this Type type) => type.IsPrimitive;

    public static bool _IsValueType(this Type type) => type.IsValueType;

    public static bool _IsGenericType(this Type type) => type.IsGenericType;

    public static bool _ContainsGenericParameters(this Type type) => type.ContainsGenericParameters;

    public static T[] _GetCustomAttributes<T>(this Type type, bool inherit) where T : Attribute =>
        [.. type.GetCustomAttributes<T>(inherit)];

    public static object[] _GetCustomAttributes(this FieldInfo field, bool inherit) =>
        field.GetCustomAttributes(inherit);

    public static bool _IsNotSerialized(this FieldInfo field) => field.IsDefined(typeof(NonSerializedAttribute));
}
