using System.Buffers.Binary;

namespace Dravon.Server;

/// <summary>
/// Tells whether a file and the journal beside it belong together. SQLite lays any journal over any file: if a player
/// puts a copy back after a crash, the result is a mixture, or nothing that can be read.
/// </summary>
/// <remarks>
/// The file's own version number counts the states that it has been in. Each journal begins with a copy of the file's
/// first page, and so with the number of the state that it goes on from.
/// </remarks>
static class JournalMark
{
    // Places in SQLite's two kinds of file.
    const int PageInFrame = 32 + 24, FrameNumber = 32, Version = 60, HeadLength = 100;

    /// <summary>Ends the locks that this process has on the file.</summary>
    /// <exception cref="IOException">One of them cannot be read.</exception>
    public static bool Follows(string journal, string file)
    {
        if (Head(journal, PageInFrame + HeadLength) is not { } begun)
            return true; // it holds no change yet
        if (Head(file, HeadLength) is not { } head)
            return false;

        var (state, before) = (Number(head, Version), Number(begun, PageInFrame + Version));

        // The next state is the same one: its journal was being worked into the file when the program was ended.
        return !IsMarked(begun) || state == before || state == before + 1;
    }

    /// <summary>The state that a journal goes on from. Null for one that is empty, or from before states were counted.</summary>
    public static int? StateBefore(string journal) =>
        Head(journal, PageInFrame + HeadLength) is { } begun && IsMarked(begun)
            ? Number(begun, PageInFrame + Version)
            : null;

    static bool IsMarked(byte[] begun) => Number(begun, FrameNumber) == 1 && Number(begun, PageInFrame + Version) != 0;

    static byte[]? Head(string file, int length)
    {
        if (!File.Exists(file))
            return null;

        // SQLite may be writing the journal.
        using var handle = File.OpenHandle(file, share: FileShare.ReadWrite | FileShare.Delete);
        var head = new byte[length];
        return RandomAccess.Read(handle, head, 0) == length ? head : null;
    }

    static int Number(byte[] bytes, int place) => BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(place));
}
