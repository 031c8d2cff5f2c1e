namespace Dravon.Util;

/// <summary>The stable text hash, as a method of every string.</summary>
public static class QORSystemExtensions_System_String
{
    /// <summary>The same in every process, unlike the class library's.</summary>
    public static int GetHashCodeMonoMethod(this string text) => GlobalStringCache.GetHashCode(text);
}
