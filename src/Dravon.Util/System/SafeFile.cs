using System.Runtime.InteropServices;

namespace Dravon.Util;

/// <summary>Writes files so that a crash or a power cut leaves the whole old one or the whole new one.</summary>
public static partial class SafeFile
{
    /// <summary>Windows: access denied, sharing violation, folder not empty.</summary>
    static readonly int[] HeldCodes =
        [unchecked((int)0x80070005), unchecked((int)0x80070020), unchecked((int)0x80070091)];

    /// <summary>Makes the folder if need be. When it returns, the file is on the disk.</summary>
    /// <param name="secret">Only the user may read it.</param>
    public static void Write(string path, ReadOnlySpan<byte> bytes, bool secret = false)
    {
        var folder = Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!).FullName;
        var fresh = path + ".tmp";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, BufferSize = 0 };
        if (secret && !OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;

        using (var file = new FileStream(fresh, options))
        {
            file.Write(bytes);
            file.Flush(flushToDisk: true);
        }

        Replace(path, fresh);
        SyncFolder(folder);
    }

    /// <summary>Moves a file into another's place.</summary>
    public static void Replace(string path, string fresh) => Insist(() => File.Move(fresh, path, overwrite: true));

    /// <summary>
    /// For work that fails on Windows while a virus scanner reads the file, or one in the folder, as it does for a moment
    /// after each writing. Waits for it no longer than these seconds.
    /// </summary>
    public static void Insist(Action fileWork, int seconds = 1)
    {
        for (var triesLeft = seconds * 50; ; triesLeft--)
        {
            try
            {
                fileWork();
                return;
            }
            catch (Exception e) when (
                triesLeft > 0 && OperatingSystem.IsWindows() && HeldCodes.Contains(e.HResult))
            {
#pragma warning disable RS0030 // rather a moment's rest than a lost file
                Thread.Sleep(20);
#pragma warning restore RS0030
            }
        }
    }

    /// <summary>Keeps a file under another name, out of the way of a new one.</summary>
    /// <inheritdoc cref="FreeNameBeside"/>
    public static string SetAside(string path, string kind = "old")
    {
        var aside = FreeNameBeside(path, kind);
        Insist(() => File.Move(path, aside));
        return aside;
    }

    /// <summary>For a folder that must be made: keeps files that have its name, or that of one above, as others.</summary>
    public static void MakeWay(string folder)
    {
        for (var path = Path.GetFullPath(folder); path != null; path = Path.GetDirectoryName(path))
        {
            if (!File.Exists(path))
                continue;

            Log.Warn($"{path} is no folder. It is kept as {Path.GetFileName(SetAside(path))}.");
        }
    }

    /// <summary>In bytes. As much as can be where the system does not know.</summary>
    public static long RoomIn(string folder)
    {
        folder = Path.GetFullPath(folder);
        var onNetwork = folder.StartsWith(@"\\", StringComparison.Ordinal); // there Windows knows of no drive
        return onNetwork || !Directory.Exists(folder) ? long.MaxValue : new DriveInfo(folder).AvailableFreeSpace;
    }

    /// <summary>A name under which a file can be kept when a new one takes its place.</summary>
    /// <param name="kind">What it is then.</param>
    public static string FreeNameBeside(string path, string kind = "old") =>
        Enumerable.InfiniteSequence(1, 1).Select(n => $"{path}.{kind}{n}").First(name => !File.Exists(name));

    /// <summary><see cref="File.Exists"/> for a file that is synced often. Not on Windows.</summary>
    /// <remarks>
    /// That one also asks for the file's times. Linux then notes a new time with the next write, and the sync after it
    /// takes half as long again.
    /// </remarks>
    public static bool IsThere(string path) => Access(path, 0) == 0;

    /// <summary>Makes the creations, renames and deletions in a folder last. Windows does so by itself.</summary>
    public static void SyncFolder(string folder)
    {
        if (OperatingSystem.IsWindows() || Open(folder, 0) is not (>= 0 and var handle))
            return;

        _ = Sync(handle);
        _ = Close(handle);
    }

    [LibraryImport("libc", EntryPoint = "access", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Access(string path, int mode);

    // The class library refuses to open a folder.
    [LibraryImport("libc", EntryPoint = "open", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Open(string path, int flags);

    [LibraryImport("libc", EntryPoint = "fsync")]
    private static partial int Sync(int handle);

    [LibraryImport("libc", EntryPoint = "close")]
    private static partial int Close(int handle);
}
