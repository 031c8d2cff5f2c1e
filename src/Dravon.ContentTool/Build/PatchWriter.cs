using System.Text;
using static LibPatchApply.Apply;

namespace Dravon.ContentTool;

/// <summary>Lays the records of one patch out over data files that are not packed yet.</summary>
/// <param name="fileBytes">Small enough that all cores have files to pack, and that a client holds little.</param>
public sealed class PatchWriter(int fileBytes = 1 << 20)
{
    readonly List<Part> parts = [];

    public IReadOnlyList<Part> Parts => parts;

    /// <summary>The patch that turns one tree into the other. The version mark is its last record.</summary>
    public static PatchWriter Between(SortedDictionary<string, byte[]> old, SortedDictionary<string, byte[]> now)
    {
        var patch = new PatchWriter();
        foreach (var path in old.Keys.Except(now.Keys))
            patch.Add(PatchCmds.DelFile, path);

        // Large files first: they begin data files of their own, which stay the same whatever the small ones do.
        var order = now.OrderBy(file => file.Key == AssetManager.PatchVersionFile)
            .ThenBy(file => !patch.IsLarge(file.Value));
        foreach (var (path, bytes) in order)
        {
            if (!old.TryGetValue(path, out var before) || path == AssetManager.PatchVersionFile)
                patch.Add(PatchCmds.AddFile, path, bytes);
            else if (!before.AsSpan().SequenceEqual(bytes))
                patch.Add(PatchCmds.PatFile, path, DeltaWriter.Between(before, bytes));
        }

        return patch;
    }

    /// <param name="data">For the commands that add or patch a file.</param>
    public void Add(PatchCmds command, string path, byte[]? data = null)
    {
        var hasRoom = parts is [.., { Closed: false, Records: < ushort.MaxValue } last]
            && last.Bytes.Length < fileBytes;
        if (!hasRoom || IsLarge(data))
            parts.Add(new Part());

        parts[^1].Records++;
        using var head = new BinaryWriter(parts[^1].Bytes, Encoding.Unicode, leaveOpen: true);
        head.Write((byte)command);
        head.Write((ushort)Encoding.Unicode.GetByteCount(path));
        head.Write(Encoding.Unicode.GetBytes(path));
        if (data == null)
            return;

        head.Write(data.Length);
        for (var rest = data.AsSpan(); ; parts.Add(new Part()))
        {
            var count = (int)Math.Clamp(fileBytes - parts[^1].Bytes.Length, 0, rest.Length);
            parts[^1].Bytes.Write(rest[..count]);
            rest = rest[count..];
            if (rest.IsEmpty)
                break;
        }

        parts[^1].Closed = IsLarge(data);
    }

    bool IsLarge(byte[]? data) => data?.Length >= fileBytes / 4;

    /// <summary>The content of one data file.</summary>
    public sealed class Part
    {
        public MemoryStream Bytes { get; } = new();

        /// <summary>How many records begin in it.</summary>
        public int Records { get; internal set; }

        internal bool Closed { get; set; }
    }
}
