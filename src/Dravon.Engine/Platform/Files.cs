namespace Dravon.Engine;

/// <summary>The two folders that a run knows.</summary>
public static class Files
{
    /// <summary>Work that a run has begun beside it may still ask for its folder when the next run opens its own.</summary>
    static readonly Lock Gate = new();

    static string? data;
    static bool dataIsTemporary;

    /// <summary>Where the player's files are kept. It exists.</summary>
    public static string Data
    {
        get
        {
            lock (Gate)
            {
                dataIsTemporary |= data == null;
                return data ??= Directory.CreateTempSubdirectory("dravon-").FullName;
            }
        }
    }

    /// <summary>The application's own package. Nothing is written there.</summary>
    public static string Packaged { get; private set; } = AppContext.BaseDirectory;

    /// <summary>False in a run that keeps nothing, until somebody asks for <see cref="Data"/>.</summary>
    internal static bool HasData => data != null;

    internal static void Open(string? dataFolder, string package)
    {
        lock (Gate)
        {
            Close();
            data = dataFolder == null ? null : Directory.CreateDirectory(dataFolder).FullName;
        }

        Packaged = Path.GetFullPath(package);
    }

    internal static void Close()
    {
        lock (Gate)
        {
            if (dataIsTemporary && Directory.Exists(data))
                Directory.Delete(data, recursive: true);
            (data, dataIsTemporary) = (null, false);
        }
    }
}
