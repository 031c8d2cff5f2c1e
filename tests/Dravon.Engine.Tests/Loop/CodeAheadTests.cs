/*
 * Checks that CodeAhead.Prepare compiles the methods named in a list file, by counting what the
 * JIT compiles on this thread when they are called. Own is listed and Other is not, so the same
 * calls count zero and four.
 */
using System.Runtime;

namespace Dravon.Engine.Tests;

public sealed class CodeAheadTests
{
    [Fact]
    public void Nothing_that_the_list_names_is_compiled_when_it_is_called()
    {
        using var content = new TempFolder();
        var list = Path.Combine(content.Path, CodeAhead.ListFile);
        Directory.CreateDirectory(Path.GetDirectoryName(list)!);
        string[] methods = [".cctor", ".ctor", "get_Count", "TrimExcess"];
        File.WriteAllLines(list, [typeof(List<Own>).AssemblyQualifiedName!, .. methods.Select(name => $"\t{name}")]);
        CodeAhead.Prepare(content.Path);

        Assert.Equal(0, Compiled<Own>());
        Assert.Equal(methods.Length, Compiled<Other>());
    }

    static long Compiled<T>()
    {
        var before = JitInfo.GetCompiledMethodCount(currentThread: true);
        var list = new List<T>(0);
        _ = list.Count;
        list.TrimExcess();
        return JitInfo.GetCompiledMethodCount(currentThread: true) - before;
    }

    /// <summary>
    /// Value types, because the runtime compiles generic code separately for each, while reference
    /// types share it.
    /// </summary>
    struct Own;

    struct Other;
}
