using System.Reflection;
using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>
/// Compiles, on a thread of its own, the code that screens need when they first open and that no build can compile:
/// generics of the runtime over the game's types, and the copiers of components.
/// </summary>
public static class CodeAhead
{
    /// <summary>
    /// Below the folder of the program's own content. <c>LIST=1 bench/run screens</c> and <c>journey</c> add to it.
    /// </summary>
    public const string ListFile = "app/code-ahead.txt";

    const BindingFlags All =
        BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    static CodeAhead() => GameLoop.OnReset(() => IsDue = false);

    /// <summary>It has still to be done, so what can wait had better do so.</summary>
    internal static bool IsDue { get; set; }

    /// <summary>Reads the list below a content folder, if there is one. It takes a core half a second.</summary>
    public static void Prepare(string contentFolder)
    {
        var list = Path.Combine(contentFolder, ListFile);
        if (File.Exists(list))
            Try(() => Prepare(File.ReadLines(list)));
        IsDue = false;
    }

    /// <summary>
    /// A line names a type, and those below it that begin with a tab its methods, with the types that a generic one
    /// takes after further tabs. Components get their copiers. What is gone is passed over: it costs a moment where it
    /// is missed, and nothing else.
    /// </summary>
    static void Prepare(IEnumerable<string> list)
    {
        Type? type = null;
        foreach (var line in list)
        {
            if (line.StartsWith('\t'))
            {
                Try(() => PrepareMethods(type, line[1..].Split('\t')));
                continue;
            }

            type = null;
            Try(() => type = Type.GetType(line));
            if (type?.IsSubclassOf(typeof(Component)) == true)
                Try(() => Copier.Prepare(type));
        }
    }

    static void PrepareMethods(Type? type, string[] words)
    {
        var arguments = Array.ConvertAll(words[1..], word => Type.GetType(word, throwOnError: true)!);
        foreach (var member in type?.GetMember(words[0], MemberTypes.Method | MemberTypes.Constructor, All) ?? [])
        {
            var method = (MethodBase)member;
            var taken = method.IsGenericMethod ? method.GetGenericArguments().Length : 0;
            if (method.IsAbstract || taken != arguments.Length)
                continue;

            RuntimeTypeHandle[] handles =
                [.. type!.GenericTypeArguments.Concat(arguments).Select(argument => argument.TypeHandle)];
            Try(() =>
            {
                // The runtime skips a virtual method, without a word, while nobody has asked where it is.
                if (method.IsVirtual && taken == 0)
                    method.MethodHandle.GetFunctionPointer();
                RuntimeHelpers.PrepareMethod(method.MethodHandle, handles.Length == 0 ? null : handles);
            });
        }
    }

    /// <summary>An overload may not take these types, and a name may be from before the last change.</summary>
    static void Try(Action prepare)
    {
        try
        {
            prepare();
        }
        catch (Exception e) when (e is not OutOfMemoryException)
        {
        }
    }
}
