using Platform = System.IO.Directory;

namespace QORSystem.IO;

/// <summary>Folders. Every call throws what the platform throws.</summary>
public static class Directory
{
    public static bool Exists(string path) => Platform.Exists(path);

    /// <summary>Makes missing parents too.</summary>
    public static void CreateDirectory(string path) => Platform.CreateDirectory(path);

    /// <summary>The folder must be empty.</summary>
    public static void Delete(string path) => Platform.Delete(path);

    public static string[] GetFiles(string path, string searchPattern) => Platform.GetFiles(path, searchPattern);
}
