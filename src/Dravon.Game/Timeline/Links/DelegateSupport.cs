using System.Linq.Expressions;
using System.Reflection;

namespace Dravon;

/// <summary>
/// Calls methods that were found by name as quickly as is known how: through a ready-made accessor, else through an
/// adapter for their class and signature, else by reflection.
/// </summary>
public static class DelegateSupport
{
    static readonly Dictionary<MethodInfo, Delegate> OpenDelegates = [];
    static readonly Dictionary<(Type Declarer, string Signature), Adapter> Functions = [];
    static readonly Dictionary<MethodInfo, Invoker?> Methods = [];

    public delegate object? Invoker(object target, object?[] arguments);

    /// <param name="open">The method as a delegate that takes its target first.</param>
    public delegate object? Adapter(object target, object?[] arguments, Delegate open);

    /// <summary>
    /// For the methods that <typeparamref name="T"/> itself declares with this one parameter, such as setters.
    /// </summary>
    public static void RegisterActionType<T, TValue>() =>
        Functions[(typeof(T), GetTypes([typeof(TValue), typeof(void)]))] = (target, arguments, open) =>
        {
            ((Action<T, TValue>)open)((T)target, (TValue)arguments[0]!);
            return null;
        };

    public static void RegisterActionType<T>() =>
        Functions[(typeof(T), GetTypes([typeof(void)]))] = (target, _, open) =>
        {
            ((Action<T>)open)((T)target);
            return null;
        };

    /// <summary>For methods without parameters, such as getters.</summary>
    public static void RegisterFunctionType<T, TResult>() =>
        Functions[(typeof(T), GetTypes([typeof(TResult)]))] = (target, _, open) => ((Func<T, TResult>)open)((T)target);

    /// <summary>Does nothing for a property without a public getter.</summary>
    public static void RegisterGetMethod<T>(string propertyPath, Func<T, object?> accessor)
    {
        if (typeof(T).GetProperty(propertyPath)?.GetGetMethod() is { } getter)
            Methods[getter] = (target, _) => accessor((T)target);
    }

    /// <summary>Does nothing for a property without a public setter.</summary>
    public static void RegisterSetMethod<T, TValue>(string propertyPath, Action<T, TValue> accessor)
    {
        if (typeof(T).GetProperty(propertyPath)?.GetSetMethod() is not { } setter)
            return;

        Methods[setter] = (target, arguments) =>
        {
            accessor((T)target, (TValue)arguments[0]!);
            return null;
        };
    }

    public static object? FastInvoke(MethodInfo mi, object target, params object?[] parameters) =>
        FastInvokeFunc(mi) is { } fast
            ? fast(target, parameters)
            : mi.Invoke(target, BindingFlags.DoNotWrapExceptions, null, parameters, null);

    /// <returns>Null if only reflection can call it. Either answer is found once.</returns>
    public static Invoker? FastInvokeFunc(MethodInfo mi)
    {
        if (Methods.TryGetValue(mi, out var known))
            return known;

        if (!Functions.TryGetValue((mi.DeclaringType!, GetTypes(mi)), out var adapter))
            return Methods[mi] = null;

        var open = ToOpenDelegate(mi);
        return Methods[mi] = (target, arguments) => adapter(target, arguments, open);
    }

    public static Delegate ToOpenDelegate(MethodInfo mi)
    {
        if (OpenDelegates.TryGetValue(mi, out var open))
            return open;

        var shape = Expression.GetDelegateType([mi.DeclaringType!, .. Signature(mi)]);
        return OpenDelegates[mi] = mi.CreateDelegate(shape);
    }

    public static string GetTypes(MethodInfo mi) => GetTypes(Signature(mi));

    public static string GetTypes(Type[] types) => string.Concat(types.Select(type => type.FullName));

    static Type[] Signature(MethodInfo mi) =>
        [.. mi.GetParameters().Select(parameter => parameter.ParameterType), mi.ReturnType];
}
