using System.Reflection;

namespace QORSystem;

/// <summary>Makes methods that were found by reflection cheap to call.</summary>
public static class Delegate
{
    /// <summary>An instance method takes its instance as the first argument.</summary>
    public static System.Delegate CreateDelegate(Type type, MethodInfo method) => method.CreateDelegate(type);
}
