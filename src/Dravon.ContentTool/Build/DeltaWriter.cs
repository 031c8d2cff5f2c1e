/*
 * Indexes the old file by fingerprints of its blocks, then slides over the new file byte by byte
 * and looks each position up. A hit is extended for as long as both files agree and becomes a copy
 * command; what lies between copies is written out as data.
 */
using LibPatchApply;

namespace Dravon.ContentTool;

/// <summary>Tells a new file as a <see cref="BinaryDelta"/> of the old one.</summary>
public static class DeltaWriter
{
    // The old file is indexed block by block, so every common run of two blocks is found wherever it has moved.
    const int BlockBytes = 64;
    const ulong Mixer = 0x9E3779B97F4A7C15;

    public static byte[] Between(byte[] old, byte[] now)
    {
        var blocks = new Dictionary<ulong, int>();
        for (var start = 0; start + BlockBytes <= old.Length; start += BlockBytes)
            blocks.TryAdd(Fingerprint(old, start), start);

        var bytes = new MemoryStream();
        using var delta = new BinaryWriter(bytes);
        BinaryDelta.WriteMetadata(delta, now);
        var told = 0;
        for (var at = 0; at + BlockBytes <= now.Length; at++)
        {
            if (!blocks.TryGetValue(Fingerprint(now, at), out var from))
                continue;

            var length = now.AsSpan(at).CommonPrefixLength(old.AsSpan(from));
            // Different blocks can share a fingerprint, so only comparing the bytes decides.
            if (length < BlockBytes)
                continue;

            // The bytes passed over since the last copy must go first, since no command says where
            // in the new file it belongs.
            WriteData(now.AsSpan(told..at));
            delta.Write(BinaryDelta.CopyCommand);
            delta.Write((long)from);
            delta.Write((long)length);
            told = at + length;
            // The loop adds one: a copy of 200 bytes at 100 makes told 300, and the search resumes
            // at 300.
            at = told - 1;
        }

        WriteData(now.AsSpan(told));
        return bytes.ToArray();

        void WriteData(ReadOnlySpan<byte> data)
        {
            if (data.IsEmpty)
                return;

            delta.Write(BinaryDelta.DataCommand);
            delta.Write((long)data.Length);
            delta.Write(data);
        }
    }

    static ulong Fingerprint(byte[] bytes, int start)
    {
        ulong print = 0;
        for (var at = start; at < start + BlockBytes; at += sizeof(ulong))
            print = (ulong.RotateLeft(print, 29) ^ BitConverter.ToUInt64(bytes, at)) * Mixer;
        return print;
    }
}
