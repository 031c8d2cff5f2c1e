using System.Buffers.Binary;
using System.Diagnostics;
using System.Text;

namespace LibPatchApply;

/// <summary>Applies one patch to a folder in small steps. Each step tells the caller what is needed next.</summary>
public sealed partial class Apply : IDisposable
{
    public const string LibVersionId = "00", DataFileExt = ".qor", TempFilename = "_P_T_M_P_";
    public const string NumOutputFiles = "NumOutputFiles", NumOutputCmds = "NumOutputCmds";
    public const string MaxUnpFileLen = "MaxUnpFileLen", TotalOutputFileLen = "TotalOutputFileLen";

    // Far beyond what a build makes; they keep a damaged header from claiming all memory.
    const int MostFiles = 100_000, MostUnpackedBytes = 256 << 20;

    readonly Dictionary<string, int> opts = new(16);
    string projectName = "", platformName = "", oldVersionId = "", newVersionId = "", localRootPath = "";
    int datFileInd;
    StepData stepData = new();
    StepStates stepState, stepStateNew;
    byte[] unpBuf = [];
    int unpBufPos;

    public enum StepCmds
    {
        AsyncDownloadFile,
        Working,
        Done,
        Error,
        PreloadFiles,
    }

    enum StepStates
    {
        DownloadHdr,
        ProcessHdr,
        DownloadDat,
        ProcessDat,
        PatFile2,
        PatFile3,
        AddFile2,
        AddFile3,
        Done,
        Error,
        AwaitAsyncDownload,
        AwaitAsyncDownloadUnpack,
    }

    /// <summary>The members of the header file, once it has been read.</summary>
    public IReadOnlyDictionary<string, int> Options => opts;

    /// <param name="oldVersionId">Empty for a full install.</param>
    public static string MakeCdnFilename(
        string projectName, string platformName, string oldVersionId, string newVersionId,
        string patchDataVersionId, int fileInd)
    {
        var from = oldVersionId.Length > 0 ? oldVersionId : new string('-', newVersionId.Length);
        return $"{projectName}/{platformName}/{from}_{newVersionId}/{patchDataVersionId}/{fileInd:D3}{DataFileExt}";
    }

    /// <summary>Any thread may unpack a data file ahead; <see cref="StepData.Unpacked"/> takes it.</summary>
    public static DataFile Unpack(byte[] data, int maxUnpFileLen)
    {
        var start = Stopwatch.GetTimestamp();
        var bytes = new byte[Math.Clamp(LibPack.Utils.UnpackedSize(data), 0, maxUnpFileLen)];
        var result = LibPack.Utils.Decompress(data, bytes);
        var records = result < 0 ? 0 : BinaryPrimitives.ReadUInt16LittleEndian(data.AsSpan(^sizeof(ushort)));
        return new DataFile(bytes, result, records, Stopwatch.GetElapsedTime(start));
    }

    /// <summary>For a full install, whose old version is empty, it empties the folder.</summary>
    public void Init(
        string projectName, string platformName, string oldVersionId, string newVersionId, string localRootPath)
    {
        (this.projectName, this.platformName) = (projectName, platformName);
        (this.oldVersionId, this.newVersionId, this.localRootPath) = (oldVersionId, newVersionId, localRootPath);
        (curDir, datFileInd, stepState) = ("", 0, StepStates.DownloadHdr);
        stepData = new StepData();
        opts.Clear();
        if (oldVersionId.Length > 0 || !Directory.Exists(localRootPath))
            return;

        Array.ForEach(Directory.GetFiles(localRootPath), File.Delete);
        foreach (var folder in Directory.GetDirectories(localRootPath))
            Directory.Delete(folder, recursive: true);
    }

    /// <summary>Never throws: a failure is the step's command.</summary>
    public StepData Step()
    {
        try
        {
            Advance();
        }
        catch (Exception failure) // patch files come from outside, and the disk may refuse anything
        {
            stepData.Excep = failure;
            End(StepCmds.Error, StepStates.Error);
            Log.Error($"PAT ov:{oldVersionId} nv:{newVersionId} cd:{curDir} cc:{stepData.CmdCountCur} "
                + $"pt:{stepData.PatTime} ut:{stepData.UnpTime} tt:{stepData.TotTime} em:{failure.Message}");
        }

        return stepData;
    }

    public void Teardown() => CloseCmdStream();

    public void Dispose() => Teardown();

    void Advance()
    {
        switch (stepState)
        {
            case StepStates.DownloadHdr:
                AsyncDownloadFile(StepStates.ProcessHdr, unpack: false);
                break;
            case StepStates.AwaitAsyncDownload when stepData.Cmd == StepCmds.Working:
                stepState = stepStateNew;
                break;
            case StepStates.AwaitAsyncDownloadUnpack when stepData.Cmd == StepCmds.Working:
                TakeDataFile();
                break;
            case StepStates.ProcessHdr:
                ProcessHdrFile();
                break;
            case StepStates.DownloadDat when datFileInd == opts[NumOutputFiles]:
                if (stepData.CmdCountCur != stepData.CmdCountMax)
                    throw new InvalidDataException($"The header promised {stepData.CmdCountMax} records.");
                End(StepCmds.Done, StepStates.Done);
                break;
            case StepStates.DownloadDat:
                AsyncDownloadFile(StepStates.ProcessDat, unpack: true);
                break;
            case StepStates.ProcessDat when stepData.FileCmdCountCur >= stepData.FileCmdCountMax:
                stepState = StepStates.DownloadDat;
                break;
            case StepStates.ProcessDat:
                ProcessRecord();
                break;
            case StepStates.PatFile2:
                TakeRecordData(then: StepStates.PatFile3);
                break;
            case StepStates.AddFile2:
                TakeRecordData(then: StepStates.AddFile3);
                break;
            case StepStates.PatFile3:
                ApplyPatch(cmdStream!, cmdFilename);
                goto case StepStates.AddFile3;
            case StepStates.AddFile3:
                CloseCmdStream();
                stepState = StepStates.ProcessDat;
                break;
        }
    }

    void End(StepCmds cmd, StepStates state)
    {
        (stepData.Cmd, stepState) = (cmd, state);
        stepData.TotTime = Clock.UtcNow - stepData.StartTime;
        CloseCmdStream();
    }

    string FileName(int index) =>
        MakeCdnFilename(projectName, platformName, oldVersionId, newVersionId, LibVersionId, index);

    void AsyncDownloadFile(StepStates newState, bool unpack)
    {
        if (unpack && datFileInd == opts[NumOutputFiles])
            throw new InvalidDataException("A record runs past the last file.");

        unpBuf = [];
        stepData.Request(FileName(datFileInd++));
        stepState = unpack ? StepStates.AwaitAsyncDownloadUnpack : StepStates.AwaitAsyncDownload;
        stepStateNew = newState;
    }

    void ProcessHdrFile()
    {
        var text = Encoding.Unicode.GetString(stepData.Data ?? []);
        var parts = text.Replace("{", "").Replace("}", "").Replace("\"", "").Split(':', ',');
        if (parts.Length % 2 != 0)
            throw new InvalidDataException("The header has a name without a value.");

        for (var i = 0; i < parts.Length; i += 2)
            opts[parts[i]] = int.TryParse(parts[i + 1], out var value) ? value : 0;

        var files = Option(NumOutputFiles, 1, MostFiles);
        Option(MaxUnpFileLen, 0, MostUnpackedBytes);
        stepData.CmdCountMax = Option(NumOutputCmds, 0, int.MaxValue);
        stepData.PreloadFilenames = [.. Enumerable.Range(1, files - 1).Select(FileName)];
        (stepData.Cmd, stepState) = (StepCmds.PreloadFiles, StepStates.DownloadDat);

        int Option(string name, int least, int most) =>
            opts.TryGetValue(name, out var value) && value >= least && value <= most
                ? value
                : throw new InvalidDataException($"The header has no usable {name}.");
    }

    void TakeDataFile()
    {
        var file = stepData.Unpacked ?? Unpack(stepData.Data ?? [], opts[MaxUnpFileLen]);
        (stepData.Data, stepData.Unpacked) = (null, null);
        stepData.UnpTime += file.UnpTime;
        if (file.Result < 0)
            throw new InvalidDataException($"Decompress {file.Result}");

        (stepData.FileCmdCountCur, stepData.FileCmdCountMax) = (0, file.Records);
        (unpBuf, unpBufPos, stepState) = (file.Bytes, 0, stepStateNew);
    }

    /// <summary>An unpacked data file.</summary>
    /// <param name="Result">Negative if it could not be unpacked.</param>
    /// <param name="Records">How many records begin in it.</param>
    public sealed record DataFile(byte[] Bytes, int Result, int Records, TimeSpan UnpTime);

    /// <summary>Where the applier stands, and what it wants of its caller.</summary>
    public sealed class StepData
    {
        public StepCmds Cmd { get; internal set; }

        public Exception? Excep { get; internal set; }

        /// <summary>The file to download, from the delivery network's root.</summary>
        public string Filename { get; private set; } = "";

        /// <summary>All data files in their order, once the header has been read.</summary>
        public string[] PreloadFilenames { get; internal set; } = [];

        public int CmdCountCur { get; internal set; }

        public int CmdCountMax { get; internal set; }

        public int FileCmdCountCur { get; internal set; }

        public int FileCmdCountMax { get; internal set; }

        public TimeSpan PatTime { get; internal set; }

        public TimeSpan UnpTime { get; internal set; }

        public TimeSpan TotTime { get; internal set; }

        public DateTime StartTime { get; } = Clock.UtcNow;

        /// <summary>Takes the downloaded file, and lets the applier go on.</summary>
        public byte[]? Data { get; set => (field, Cmd) = (value, StepCmds.Working); }

        /// <summary>In place of <see cref="Data"/>: a data file that is unpacked already.</summary>
        public DataFile? Unpacked { get; set => (field, Cmd) = (value, StepCmds.Working); }

        internal void Request(string filename) => (Filename, Cmd) = (filename, StepCmds.AsyncDownloadFile);
    }
}
