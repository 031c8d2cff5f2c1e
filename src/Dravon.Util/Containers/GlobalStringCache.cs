using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Dravon.Util;

/// <summary>The text hash that is the same on every device, and one string object for equal texts of data.</summary>
public static class GlobalStringCache
{
    const string EmptyString = "";

    // Concurrent, because the server reads the same definitions on a thread of its own.
    static readonly ConcurrentDictionary<int, string> StringMap = new();
    static bool enableStringPooling;

    /// <summary>Switches interning on, for devices that are short of memory.</summary>
    public static void Enable() => enableStringPooling = true;

    /// <summary>Switches interning off and forgets all texts, as in a fresh process.</summary>
    public static void Reset()
    {
        enableStringPooling = false;
        StringMap.Clear();
    }

    /// <summary>Stored content holds these values: the formula must never change.</summary>
    public static int GetHashCode(ReadOnlySpan<char> s) => Continue(0, s);

    public static int GetHashCode(StringBuilder sb)
    {
        var hash = 0;
        foreach (var chunk in sb.GetChunks())
            hash = Continue(hash, chunk.Span);
        return hash;
    }

    /// <param name="theType">The record that the text was read into; the result does not depend on it.</param>
    /// <param name="field">The record's member; the result does not depend on it.</param>
    [return: NotNullIfNotNull(nameof(s))]
    public static string? String(string? s, Type? theType = null, string? field = null)
    {
        if (!enableStringPooling || s == null)
            return s;

        if (s.Length == 0)
            return EmptyString;

        // Different texts can share a hash ("Aa" and "BB"); the later one then stays on its own.
        var known = StringMap.GetOrAdd(GetHashCode(s), s);
        return known == s ? known : s;
    }

    /// <summary>Interns also while interning is off, and makes no string for a text that is known.</summary>
    public static string String(StringBuilder sb)
    {
        if (sb.Length == 0)
            return EmptyString;

        var known = StringMap.GetOrAdd(GetHashCode(sb), static (_, text) => text.ToString(), sb);
        return sb.Equals(known.AsSpan()) ? known : sb.ToString();
    }

    /// <summary>Interns every text of an array or list in place.</summary>
    public static void Strings(IList<string>? strings, Type? theType = null, string? field = null)
    {
        if (!enableStringPooling || strings == null)
            return;

        for (var i = 0; i < strings.Count; i++)
            strings[i] = String(strings[i], theType, field);
    }

    /// <summary>Marks the moment at which a group of data files is complete. It writes nothing.</summary>
    public static void Log()
    {
    }

    static int Continue(int hash, ReadOnlySpan<char> text)
    {
        foreach (var unit in text)
            hash = hash * 31 + unit;
        return hash;
    }
}
