using System.Security.Cryptography;
using System.Text;

namespace Dravon.Server;

/// <summary>The data files as clients get them: filled in, packed, and known by the hash of the packed bytes.</summary>
/// <remarks>Any thread may ask. Only who needs the files waits while they are packed, not every command.</remarks>
sealed class DataFiles(string folder, ServerAccess access, ContentDelivery delivery)
{
    const string TextFiles = "QuorlLocalisedText_", EnglishTexts = TextFiles + "en.JSON";

    static readonly string[] ForServerOnly =
        ["StarterProfile.JSON", Opponent.FileName, PopulationRules.FileName, "ServerRules.JSON"];

    readonly Lock packing = new();
    SortedDictionary<string, PackedFile>? files;

    /// <summary>Names and hashes by turns.</summary>
    public string[] ListHashes() => [.. Packed().SelectMany(file => new[] { file.Key, file.Value.Hash })];

    /// <summary>Looks only at the list: a name from outside never becomes a path.</summary>
    public byte[]? Find(string name) => Packed().GetValueOrDefault(name)?.Bytes;

    SortedDictionary<string, PackedFile> Packed()
    {
        lock (packing)
            return files ??= PackAll();
    }

    SortedDictionary<string, PackedFile> PackAll()
    {
        var packed = new SortedDictionary<string, PackedFile>(StringComparer.Ordinal);
        foreach (var path in Directory.EnumerateFiles(folder, "*.JSON"))
        {
            var name = Path.GetFileName(path);
            if (ForServerOnly.Contains(name))
                continue;

            var bytes = LZ4Ash.Pack(Encoding.UTF8.GetBytes(FillIn(name, File.ReadAllText(path))));
            packed[name] = new PackedFile(bytes, Convert.ToHexStringLower(MD5.HashData(bytes)));
        }

        return packed;
    }

    /// <summary>Puts in what only the running server knows.</summary>
    string FillIn(string name, string text)
    {
        text = text.Replace("{server}", access.Url.TrimEnd('/'));
        text = text.Replace("[\"{versions}\"]", Json.Write(delivery.VersionMap()));
        return name.StartsWith(TextFiles, StringComparison.Ordinal) && name != EnglishTexts
            ? WithEnglishInTheGaps(text)
            : text;
    }

    /// <summary>A client holds one language, and would show the bare key of whatever is not translated.</summary>
    string WithEnglishInTheGaps(string translation)
    {
        var texts = Json.Read<Dictionary<string, string>>(File.ReadAllBytes(Path.Join(folder, EnglishTexts)));
        foreach (var (key, text) in Json.Read<Dictionary<string, string>>(translation))
            texts[key] = text;
        return Json.Write(texts);
    }

    sealed record PackedFile(byte[] Bytes, string Hash);
}
