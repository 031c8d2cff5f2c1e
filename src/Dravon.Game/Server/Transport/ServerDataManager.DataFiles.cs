using System.Text.Json;

namespace Dravon;

public sealed partial class ServerDataManager
{
    readonly Queue<ServerDataFile> dataFileQueue = [];
    List<ServerDataFile> serverHashes = [];

    public int RequestedDataFiles { get; private set; }

    /// <summary>Files handed to their loaders; the splash shows its progress by it.</summary>
    public int LoadedDataFiles { get; private set; }

    public int DataFileStage { get; private set; }

    /// <summary>The files that wait for their turn.</summary>
    public IReadOnlyCollection<ServerDataFile> DataFileQueue => dataFileQueue;

    /// <summary>Fetches the server's list of files. Files that are still queued are dropped.</summary>
    public void RequestDataFileHashes(ServerResponseDel? del)
    {
        ClearRequestedDataFiles();
        AddMessage("DataFilesHashes", new CardMessageEmpty(), del, line =>
        {
            var pairs = line.Lists().Strs.Chunk(2);
            serverHashes = [.. pairs.Select(pair => new ServerDataFile(pair[0]) { Hash = pair[1] })];
        });
    }

    /// <summary>Queues a file for <see cref="DrainRequestedDataFiles"/>.</summary>
    /// <param name="del">Gets the text. If it throws, the file counts as malformed, which fails a boot.</param>
    public void RequestDataFile(string fileName, ServerResponseDataFile del)
    {
        LoadDataFile(fileName, out var hash, out var loadedData);
        dataFileQueue.Enqueue(new ServerDataFile(fileName) { Hash = hash, LoadedData = loadedData, Del = del });
        RequestedDataFiles++;
    }

    /// <summary>
    /// Delivers the first queued file: at once if the cached copy is current, else after its download.
    /// </summary>
    /// <returns>False if no file is queued; only then is <paramref name="del"/> not called.</returns>
    public bool DrainRequestedDataFiles(ServerResponseDel? del)
    {
        if (!dataFileQueue.TryDequeue(out var file))
            return false;

        if (file.LoadedData == null || FindDataFileServer(file.FileName)?.Hash != file.Hash)
        {
            file.LoadedData = null;
            AddMessageQuick("DataFileRequest", new CardMessageMulti(file.FileName), del, line => Download(file, line));
            return true;
        }

        var error = false;
        try
        {
            Deliver(file, file.LoadedData);
        }
        catch (Exception e)
        {
            FailOnData(file.FileName, e);
            error = true;
        }

        ClientDelegateResponse(del, error);
        return true;
    }

    public ServerDataFile? FindDataFileServer(string fileName) => serverHashes.Find(file => file.FileName == fileName);

    /// <summary>Reads the cached copy. Without a usable one, the hash is empty and the data null.</summary>
    public void LoadDataFile(string fileName, out string hash, out byte[]? loadedData)
    {
        loadedData = CachePath(fileName) is { } path && ReadIfPossible(path) is { } file
            ? cipher?.UnlockCache(file)
            : null;
        hash = loadedData == null ? "" : GetD5(loadedData);
    }

    public void SaveDataFile(string fileName, byte[] packed) => SafeFile.Write(
        CachePath(fileName) ?? throw new InvalidDataException($"\"{fileName}\" is no name for a data file."),
        cipher!.LockCache(packed));

    public void ClearRequestedDataFiles() => dataFileQueue.Clear();

    public void ClearFileCounters() => RequestedDataFiles = LoadedDataFiles = DataFileStage = 0;

    /// <returns>
    /// Null for a name that could lead out of the data folder: parts of names come from other data files.
    /// </returns>
    static string? CachePath(string fileName) =>
        fileName.Length == 0 || fileName.AsSpan().ContainsAny("/\\:\0") ? null : Path.Combine(Files.Data, fileName);

    static byte[]? ReadIfPossible(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllBytes(path) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"{path}: {e.Message}");
            return null;
        }
    }

    void Download(ServerDataFile file, JsonElement line)
    {
        recMsgNonce++; // this reply has no line that would count it
        var packed = Base85Decode(line.Lists().Strs[1]);
        SaveDataFile(file.FileName, packed);
        Deliver(file, packed);
    }

    void Deliver(ServerDataFile file, byte[] packed)
    {
        var text = ConvertBytesToString(Decompress(packed));
        LoadedDataFiles++;
        file.Del?.Invoke(text);
    }

    /// <summary>A file that a loader has asked for, or an entry of the server's list.</summary>
    public sealed class ServerDataFile(string fileName)
    {
        public string FileName => fileName;

        /// <summary>The MD5 of the packed bytes: of the cached copy, or as the server lists it.</summary>
        public string Hash { get; init; } = "";

        public byte[]? LoadedData { get; set; }

        public ServerResponseDataFile? Del { get; init; }
    }
}
