/*
 * Turns each part of a patch into a packed file that ends in its record count, with a header file
 * at index 0. Packed bytes are kept on disk under the hash of the raw ones, so a part met before
 * is only read back. ForgetUnused goes by what Write has noted, so it must come after the last
 * Write.
 */
using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;
using LibPatchApply;

namespace Dravon.ContentTool;

/// <summary>Writes patches as the server delivers them. Packing is slow, so what was packed once is kept.</summary>
public sealed class PatchPacker(string output)
{
    readonly string cache = Directory.CreateDirectory(Path.Combine(output, "packed")).FullName;
    /// <summary>
    /// The Lazy makes threads that meet the same bytes at the same time share one packing.
    /// </summary>
    readonly ConcurrentDictionary<string, Lazy<byte[]>> used = [];

    /// <param name="oldVersion">Empty for a full install.</param>
    public void Write(string oldVersion, string newVersion, PatchWriter patch)
    {
        var parts = patch.Parts;
        // Index 0 stays empty until the data files can be counted. With 9900 bytes of data and a
        // header of 200, the total reaches five digits, the header grows to 202, and the loop
        // below settles at 10102.
        var files = new byte[parts.Count + 1][];
        Parallel.ForEach(Partitioner.Create(0, parts.Count + 1, 1), range =>
            files[range.Item1] = range.Item1 == 0 ? [] : DataFile(parts[range.Item1 - 1]));

        // The total includes the header itself, whose length depends on the total's digits.
        while (Header(parts, files.Sum(file => file.Length)) is var header && !header.SequenceEqual(files[0]))
            files[0] = header;

        FileTree.Write(files.Select((bytes, index) => KeyValuePair.Create(Name(index), bytes)), output);

        string Name(int index) => Apply.MakeCdnFilename(
            AssetManager.ProjectName, AssetManager.ResolveContentPlatform(), oldVersion, newVersion,
            Apply.LibVersionId, index);
    }

    /// <summary>Deletes the kept files that no patch of this build has asked for.</summary>
    public void ForgetUnused()
    {
        foreach (var file in Directory.GetFiles(cache).Where(file => !used.ContainsKey(file)))
            File.Delete(file);
    }

    static byte[] Header(IReadOnlyList<PatchWriter.Part> parts, int totalBytes) =>
        Encoding.Unicode.GetBytes(Json.Write(new Dictionary<string, long>
        {
            [Apply.NumOutputFiles] = parts.Count + 1,
            [Apply.NumOutputCmds] = parts.Sum(part => part.Records),
            [Apply.MaxUnpFileLen] = parts.Select(part => part.Bytes.Length).DefaultIfEmpty().Max(),
            [Apply.TotalOutputFileLen] = totalBytes,
        }));

    static byte[] Pack(byte[] raw, string kept)
    {
        if (File.Exists(kept))
            return File.ReadAllBytes(kept);

        LibPack.Utils.Compress(raw, 0, raw.Length, out var packed);
        SafeFile.Write(kept, packed);
        return packed;
    }

    byte[] DataFile(PatchWriter.Part part)
    {
        var raw = part.Bytes.ToArray();
        var kept = Path.Combine(cache, Convert.ToHexStringLower(SHA256.HashData(raw)));
        var packed = used.GetOrAdd(kept, new Lazy<byte[]>(() => Pack(raw, kept))).Value;
        // The count is added after packing, low byte first, so the kept file does not depend on
        // it: 300 records give 44 and 1. PatchWriter begins a new part at 65535 records, the most
        // that two bytes hold.
        return [.. packed, (byte)part.Records, (byte)(part.Records >> 8)];
    }
}
