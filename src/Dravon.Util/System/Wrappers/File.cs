using Platform = System.IO.File;

namespace QORSystem.IO;

/// <summary>Whole files. Every call throws what the platform throws.</summary>
public static class File
{
    public static bool Exists(string path) => Platform.Exists(path);

    public static void Delete(string path) => Platform.Delete(path);

    public static byte[] ReadAllBytes(string path) => Platform.ReadAllBytes(path);

    public static string ReadAllText(string path) => Platform.ReadAllText(path);

    public static void WriteAllBytes(string path, byte[] bytes) => Platform.WriteAllBytes(path, bytes);

    public static void WriteAllText(string path, string contents) => Platform.WriteAllText(path, contents);

    public static void WriteAllText(string path, string contents, System.Text.Encoding encoding) =>
        Platform.WriteAllText(path, contents, encoding);
}
