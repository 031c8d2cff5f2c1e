using System.Text.Json;

namespace Dravon;

public sealed partial class ServerDataManager
{
    const string DataFileCommand = "DataFileRequest";
    const double LongestFetchSeconds = 5;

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

    /// <summary>Queues a file for <see cref="DrainRequestedDataFiles"/>. Its cached copy is read beside the game.</summary>
    /// <param name="del">Gets the text. If it throws, the file counts as malformed, which fails a boot.</param>
    public void RequestDataFile(string fileName, ServerResponseDataFile del)
    {
        var listed = FindDataFileServer(fileName)?.Hash;
        var reading = Task.Run(() =>
        {
            LoadDataFile(fileName, out var hash, out var packed);
            return packed != null && hash == listed ? TextOf(packed) : null;
        });
        dataFileQueue.Enqueue(new ServerDataFile(fileName) { Text = reading, Del = del });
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

        if (!file.IsMissing)
        {
            Deliver(file, del);
            return true;
        }

        // All that are missing travel together. Each still waits for its turn.
        foreach (var missing in dataFileQueue.Prepend(file).Where(queued => queued.IsMissing))
            missing.Fetching ??= Run(Fetch(missing));
        Run(DeliverFetched(file, del));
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

    static string TextOf(byte[] packed) => ConvertBytesToString(Decompress(packed));

    /// <summary>Beside the queue of commands, whose order and count it leaves alone.</summary>
    Steps Fetch(ServerDataFile file)
    {
        var request = new MetaRequest(
            DataFileCommand, Json.Write(new CardMessageMulti(file.FileName)), Quick: true, null, null);
        var (path, data) = cipher!.Seal(request.Type, PatchNonce(request.CardMessage, request));
        RollBackNonce();
        using var call = CallFor(serverURL + path, data);
        var deadline = Clock.Real + LongestFetchSeconds;
        yield return Wait.While(() => !call.Done && Clock.Real < deadline);

        var (keys, bytes) = (cipher, call.Bytes);
        file.Text = Task.Run(() =>
        {
            var lines = keys.Open(bytes, out _)?.EnumerateArray().ToArray() ?? [];
            var answer = Array.Find(lines, line => line.Kind == MetaMessageResponseID.ResponseGeneric);
            return answer.ValueKind == JsonValueKind.Undefined ? null : Keep(file, answer);
        });
        yield return Wait.For(file.Text);
    }

    Steps DeliverFetched(ServerDataFile file, ServerResponseDel? del)
    {
        yield return file.Fetching;
        if (!file.IsMissing)
        {
            Deliver(file, del);
            yield break;
        }

        // What went wrong beside the queue is tried again in it, where failures have their dialogs.
        AddMessageQuick(DataFileCommand, new CardMessageMulti(file.FileName), del, line =>
        {
            recMsgNonce++; // this reply has no line that would count it
            HandOver(file, Keep(file, line));
        });
    }

    void Deliver(ServerDataFile file, ServerResponseDel? del)
    {
        var error = false;
        try
        {
            HandOver(file, file.Text.GetAwaiter().GetResult()!);
        }
        catch (Exception e)
        {
            FailOnData(file.FileName, e);
            error = true;
        }

        ClientDelegateResponse(del, error);
    }

    /// <summary>Takes the packed file out of its reply, and caches it. Any thread may do so.</summary>
    string Keep(ServerDataFile file, JsonElement line)
    {
        var packed = Base85Decode(line.Lists().Strs[1]);
        SaveDataFile(file.FileName, packed);
        return TextOf(packed);
    }

    void HandOver(ServerDataFile file, string text)
    {
        LoadedDataFiles++;
        file.Del?.Invoke(text);
    }

    /// <summary>A file that a loader has asked for, or an entry of the server's list.</summary>
    public sealed class ServerDataFile(string fileName)
    {
        public string FileName => fileName;

        /// <summary>The MD5 of the packed bytes, as the server lists it.</summary>
        public string Hash { get; init; } = "";

        public ServerResponseDataFile? Del { get; init; }

        /// <summary>Read or fetched on another thread. Null if that gave none.</summary>
        internal Task<string?> Text { get; set; } = Task.FromResult<string?>(null);

        internal Routine? Fetching { get; set; }

        /// <summary>Waits for the reading, which is short. A copy that cannot be unpacked is there, and fails later.</summary>
        internal bool IsMissing => Task.WaitAny(Text) == 0 && Text is { IsCompletedSuccessfully: true, Result: null };
    }
}
