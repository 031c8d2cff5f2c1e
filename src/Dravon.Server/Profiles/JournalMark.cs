using System.Buffers.Binary;

namespace Dravon.Server;

/// <summary>
/// Tells whether a file and the journal beside it belong together. SQLite lays any journal over any file: if a player
/// puts a copy back after a crash, the result is a mixture, or nothing that can be read.
/// </summary>
/// <remarks>
/// The file's own version number names the state that it is in. Each journal begins with a copy of the file's first
/// page, and so with the name of the state that it goes on from. The next one is named after a random number in the
/// journal: had we counted them, two files that came from one copy would pass for each other.
/// </remarks>
static class JournalMark
{
    // Places in SQLite's two kinds of file.
    const int Salt = 20, PageInFrame = 32 + 24, FrameNumber = 32, Version = 60, HeadLength = 100;

    /// <summary>Ends the locks that this process has on the file.</summary>
    /// <exception cref="IOException">One of them cannot be read.</exception>
    public static bool Follows(string journal, string file)
    {
        var head = Head(file, HeadLength); // first, because only this tells when another program has it for itself
        if (Head(journal, PageInFrame + HeadLength) is not { } begun)
            return true; // it holds no change yet
        if (head == null)
            return false;

        // In the second case it was being worked into the file when the program was ended.
        var (state, before) = (Number(head, Version), Number(begun, PageInFrame + Version));
        var isMarked = Number(begun, FrameNumber) == 1 && before != 0;
        return !isMarked || state == before || state == StateAfter(begun);
    }

    /// <summary>The state to which a journal leads. Null for one that holds no change yet.</summary>
    public static int? StateAfter(string journal) =>
        Head(journal, PageInFrame + HeadLength) is { } begun ? StateAfter(begun) : null;

    static int StateAfter(byte[] begun) => Number(begun, Salt) | 1; // a file without a name has 0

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
