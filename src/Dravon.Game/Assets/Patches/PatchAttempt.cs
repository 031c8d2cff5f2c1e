using LibPatchApply;
using static Dravon.AssetManager;

namespace Dravon;

/// <summary>One try at a patch. While a file is applied, the next ones are fetched and unpacked on all cores.</summary>
sealed class PatchAttempt(
    AssetManager manager, PatchWorkFolder work, string cdnRootURL, int failedBefore, Action<PatchApplyStatus> del)
{
    const int FilesInMemory = 16; // of a megabyte each

    readonly Apply applier = new();
    readonly Queue<string> waiting = [];
    readonly Queue<Download> downloads = [];
    float applied;
    bool downloadFailed;

    public bool Complete { get; private set; }

    /// <summary>Why the patch could not be applied. Null if it only could not be downloaded.</summary>
    public Exception? Failure { get; private set; }

    public bool DiscFull => StorageException.IsDiskFull(Failure);

    public Steps Run(string projectName, string platformName, string oldVersion, string newVersion)
    {
        del(new PatchApplyStatus
        {
            StatusCode = PatchApplyStatusCode.VersionInfo,
            OldVersion = oldVersion,
            NewVersion = newVersion,
            FailedAttempts = failedBefore,
        });

        var fullInstall = oldVersion.Length == 0;
        yield return Aside(() =>
        {
            work.Begin(fromInstalled: !fullInstall);
            applier.Init(projectName, platformName, oldVersion, newVersion, work.Root);
        });
        if (Failure == null)
            yield return manager.Run(ApplyAll());
        if (Failure == null && !downloadFailed)
            yield return Aside(() => work.Commit(alone: fullInstall));

        Complete = Failure == null && !downloadFailed;
        if (Complete)
            yield break;

        LogFailure();
        yield return Wait.For(Task.Run(work.Discard));
    }

    Wait Aside(Action fileWork) => Wait.For(Task.Run(() =>
    {
        try
        {
            fileWork();
        }
        catch (Exception e) // whatever it is, the attempt must not count as complete
        {
            Failure = e;
        }
    }));

    Steps ApplyAll()
    {
        Task<Apply.StepData>? stepping = null;
        try
        {
            while (!downloadFailed)
            {
                stepping = Task.Run(StepToNextWish);
                yield return Wait.For(stepping);
                var step = stepping.Result;
                applied = step.CmdCountMax > 0 ? (float)step.CmdCountCur / step.CmdCountMax : 0;
                switch (step.Cmd)
                {
                    case Apply.StepCmds.AsyncDownloadFile:
                        yield return manager.Run(Supply(step));
                        break;
                    case Apply.StepCmds.PreloadFiles:
                        Array.ForEach(step.PreloadFilenames, waiting.Enqueue);
                        if (PatchHelper.TotalDownloadSize(applier) > 0)
                            yield return AskToContinue();
                        break;
                    default:
                        Failure = step.Excep;
                        yield break;
                }
            }
        }
        finally
        {
            stepping?.Wait(); // it may be writing a file
            foreach (var download in downloads)
                manager.Stop(download.Routine!);
            manager.ClearPatchDownloads();
            applier.Teardown();
        }
    }

    /// <summary>On another thread, since it writes the files.</summary>
    Apply.StepData StepToNextWish()
    {
        while (true)
        {
            if (applier.Step() is { Cmd: not Apply.StepCmds.Working } step)
                return step;
        }
    }

    Wait AskToContinue()
    {
        var status = new PatchApplyStatus
        {
            StatusCode = PatchApplyStatusCode.HeaderDownloaded,
            TotalDownloadSize = PatchHelper.TotalDownloadSize(applier),
            FailedAttempts = failedBefore,
        };
        del(status);
        return Wait.While(() => !status.ContinuePatch);
    }

    /// <summary>The applier asks for the files in their order, so the oldest download is the one it wants.</summary>
    Steps Supply(Apply.StepData step)
    {
        if (PatchHelper.NumPatchFiles(applier) < 0)
            Start(step.Filename, unpack: false);
        while (downloads.Count < FilesInMemory && waiting.TryDequeue(out var next))
            Start(next, unpack: true);

        var download = downloads.Dequeue();
        while (!download.Done)
        {
            ReportProgress();
            yield return Wait.EndOfFrame;
        }

        if (download.Unpacking is { } unpacking)
        {
            if (!unpacking.IsCompleted)
                yield return Wait.For(unpacking);
            step.Unpacked = unpacking.Result;
        }
        else
        {
            step.Data = download.Header;
            downloadFailed = download.Header == null;
        }
    }

    void Start(string file, bool unpack)
    {
        var download = new Download();
        downloads.Enqueue(download);
        download.Routine = manager.Run(manager.DownloadPatchFile_Async(applier, cdnRootURL, file, Arrive));

        void Arrive(bool done, bool error, float progress, byte[]? bytes)
        {
            download.Done = done;
            if (unpack && bytes != null)
                download.Unpacking = Task.Run(() => Apply.Unpack(bytes, applier.Options[Apply.MaxUnpFileLen]));
            else
                download.Header = bytes;
        }
    }

    void ReportProgress() => del(new PatchApplyStatus
    {
        DownloadProgress = manager.PatchDownloadProgress(applier),
        ApplyProgress = applied,
        FailedAttempts = failedBefore,
    });

    void LogFailure()
    {
        if (Failure == null)
        {
            manager.PatchLogError("[PATCH] - Patch download error? " + failedBefore, logToAnalytics: true);
            return;
        }

        manager.PatchLogError("[PATCH] Patch StepCmd Error !", logToAnalytics: false);
        manager.PatchLogError("[PATCH] Exception - " + Failure.Message, logToAnalytics: false);
        if (Failure is not IOException)
            manager.PatchLogError("[PATCH] - Exception is not IOException?", logToAnalytics: false);
    }

    /// <summary>Done with neither a header nor an unpacking, it has failed.</summary>
    sealed class Download
    {
        public Routine? Routine;
        public bool Done;
        public byte[]? Header;
        public Task<Apply.DataFile>? Unpacking;
    }
}
