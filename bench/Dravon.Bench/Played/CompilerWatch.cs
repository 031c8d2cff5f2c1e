using System.Collections.Concurrent;
using System.Diagnostics.Tracing;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Dravon.Bench;

/// <summary>Notes which code one thread compiles, in the form that <see cref="CodeAhead"/> reads.</summary>
sealed partial class CompilerWatch : EventListener
{
    const int JitKeyword = 0x10, JittedFlag = 0x8, DynamicFlag = 0x1;
    const string OwnAssembly = ", Dravon.Bench";
    const BindingFlags Hidden = BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance;

    readonly ConcurrentQueue<(long Thread, long Method)> compiled = [];
    readonly ConcurrentQueue<string> copied = [];
    long thread;

    /// <summary>LIST=1 asks for one: it adds to the list what is compiled late.</summary>
    public static CompilerWatch? IfAsked() =>
        Environment.GetEnvironmentVariable("LIST") == "1" ? new CompilerWatch() : null;

    /// <summary>Begins at the next method that this thread compiles.</summary>
    public void Begin()
    {
        compiled.Clear();
        copied.Clear();
        thread = CurrentThread();
    }

    /// <summary>What this run did not come across stays in the list, unless it names nothing any more.</summary>
    public void Write()
    {
        var file = Path.Combine(Workbench.Content, CodeAhead.ListFile);
        File.WriteAllLines(file, List(File.Exists(file) ? File.ReadAllLines(file) : []));
    }

    List<string> List(IEnumerable<string> before)
    {
        SortedDictionary<string, SortedSet<string>> types = new(StringComparer.Ordinal);
        SortedSet<string> ofLastType = [];
        Type? lastType = null;
        foreach (var line in before)
        {
            if (!line.StartsWith('\t'))
                (lastType, ofLastType) = (Type.GetType(line), types[line] = new(StringComparer.Ordinal));
            else if (IsThere(lastType, line[1..].Split('\t')))
                ofLastType.Add(line[1..]);
        }

        foreach (var (_, id) in compiled.Where(one => one.Thread == thread))
        {
            if (Resolve((nint)id) is not { DeclaringType.FullName: not null } method)
                continue;

            var name = NameOf(method.DeclaringType);
            var line = string.Join('\t', method.IsGenericMethod
                ? method.GetGenericArguments().Select(NameOf).Prepend(method.Name)
                : [method.Name]);
            if (name.Contains(OwnAssembly) || line.Contains(OwnAssembly))
                continue; // the game comes without the bench

            if (!types.TryGetValue(name, out var methods))
                types[name] = methods = new(StringComparer.Ordinal);
            methods.Add(line);
        }

        var names = copied.ToHashSet();
        foreach (var type in typeof(UIElement).Assembly.GetTypes().Concat(typeof(Component).Assembly.GetTypes()))
        {
            if (type.IsSubclassOf(typeof(Component)) && names.Contains($"Copy{type.Name}"))
                types.TryAdd(NameOf(type), []);
        }

        return [.. types
            .Where(type => type.Value.Count > 0 || Type.GetType(type.Key)?.IsSubclassOf(typeof(Component)) == true)
            .SelectMany(type => type.Value.Select(method => '\t' + method).Prepend(type.Key))];
    }

    protected override void OnEventSourceCreated(EventSource source)
    {
        if (source.Name == "Microsoft-Windows-DotNETRuntime")
            EnableEvents(source, EventLevel.Verbose, (EventKeywords)JitKeyword);
    }

    protected override void OnEventWritten(EventWrittenEventArgs written)
    {
        if (written.EventName?.Contains("MethodLoadVerbose", StringComparison.Ordinal) != true)
            return;

        var flags = Convert.ToInt32(written.Payload![5], null);
        if ((flags & DynamicFlag) != 0)
            copied.Enqueue((string)written.Payload[7]!);
        else if ((flags & JittedFlag) != 0)
            compiled.Enqueue((written.OSThreadId, Convert.ToInt64(written.Payload[0], null)));
    }

    static bool IsThere(Type? type, string[] words) =>
        type?.GetMember(words[0], MemberTypes.Method | MemberTypes.Constructor, Hidden | BindingFlags.Public).Length > 0
        && Array.TrueForAll(words[1..], word => Type.GetType(word) != null);

    static long CurrentThread() => long.Parse(File.ReadAllText("/proc/thread-self/stat").Split(' ')[0]);

    /// <summary>The runtime has no public way from a method's number to one of a generic type.</summary>
    static MethodBase? Resolve(nint id)
    {
        try
        {
            var handle = RuntimeMethodHandle.FromIntPtr(id);
            var info = typeof(RuntimeMethodHandle).GetMethod("GetMethodInfo", Hidden)!.Invoke(handle, null);
            var declarer = Array.Find(typeof(RuntimeMethodHandle).GetMethods(Hidden), method =>
                method.Name == "GetDeclaringType" && method.GetParameters() is [{ ParameterType.IsInterface: true }]);
            return MethodBase.GetMethodFromHandle(handle, ((Type)declarer!.Invoke(null, [info])!).TypeHandle);
        }
        catch (ArgumentException)
        {
            return null; // a stub without a method of its own
        }
    }

    static string NameOf(Type type) => Details().Replace(type.AssemblyQualifiedName ?? "?", "");

    [GeneratedRegex(", (Version|Culture|PublicKeyToken)=[^,\\]]*")]
    private static partial Regex Details();
}
