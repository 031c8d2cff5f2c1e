using System.Globalization;
using System.Runtime.CompilerServices;

namespace Dravon.Tests;

/// <summary>The folders of the checkout that the tests run in.</summary>
static class Repository
{
    public static readonly string Root = FindRoot();

    public static string Content => Path.Combine(Root, "content");

    /// <summary>Scenes and templates that only tests use.</summary>
    public static string Samples => Path.Combine(Root, "tests", "content");

    /// <summary>The patch set of the real content. It is kept between runs, since only what changes is packed.</summary>
    public static string Patches => Path.Combine(Root, "artifacts", "patches");

    /// <summary>Where tests leave pictures for people to look at.</summary>
    public static string Pictures => Directory.CreateDirectory(Path.Combine(Root, "artifacts", "pictures")).FullName;

    [ModuleInitializer]
    internal static void UseInvariantCulture() =>
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

    static string FindRoot()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Dravon.slnx")))
            folder = folder.Parent ?? throw new DirectoryNotFoundException("The tests run outside the repository.");
        return folder.FullName;
    }
}
