using System.Runtime.CompilerServices;

namespace QORLowLevel;

/// <summary>Looks beneath the language, for diagnostics.</summary>
public static class Utils
{
    /// <summary>Where the object lies at this moment: the next collection may move it. 0 for null.</summary>
    public static ulong GetAdr64(object? obj) => Unsafe.As<object?, nuint>(ref obj);
}
