using LibPatchApply;

namespace Dravon;

public sealed partial class AssetManager
{
    const float DownloadTimeout = 60;
    const int AssumedPatchFiles = 16;

    readonly Dictionary<string, ProgressWrapper> activePatchDownloads = [];

    /// <param name="progress">Of the whole patch while the file is on its way; then 1, or 0 after an error.</param>
    public delegate void PatchDownloadDelegate(bool done, bool error, float progress, byte[]? bytes);

    public Steps DownloadPatchFile_Async(Apply pa, string cdnRootURL, string relPath, PatchDownloadDelegate del)
    {
        var url = $"{cdnRootURL}/{relPath}";

        // Patches are not signed, so nobody must be able to sit in between.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || !address.IsLoopback)
        {
            Fail("patches are taken only from this machine");
            yield break;
        }

        var deadline = Clock.Real + DownloadTimeout;
        using var www = WebCall.Get(url);
        AddPatchDownload(url, www);
        while (!www.Done && Clock.Real < deadline)
        {
            del(false, false, PatchDownloadProgress(pa), null);
            yield return Wait.EndOfFrame;
        }

        var error = www.Done ? www.Error : "USER TIMEOUT";
        DisposePatchDownload(url);
        if (error != null)
            Fail(error);
        else
            del(true, false, 1, www.Bytes);

        void Fail(string why)
        {
            PatchLogError($"[PATCH] Error downloading patch file : {url} ... ({relPath})", logToAnalytics: true);
            PatchLogError("[PATCH] WWW error - " + why, logToAnalytics: true);
            del(true, true, 0, null);
        }
    }

    public void AddPatchDownload(string url, WebCall www) => activePatchDownloads[url] = new ProgressWrapper(www);

    public void DisposePatchDownload(string url) => activePatchDownloads.GetValueOrDefault(url)?.OnWWWDispose();

    public void ForceDisposePatchDownload(string url) => activePatchDownloads.GetValueOrDefault(url)?.ForceDispose();

    public void ClearPatchDownloads()
    {
        foreach (var url in activePatchDownloads.Keys)
            ForceDisposePatchDownload(url);
        activePatchDownloads.Clear();
    }

    public float PatchDownloadProgress(Apply pa)
    {
        var files = PatchHelper.NumPatchFiles(pa);
        return activePatchDownloads.Values.Sum(download => download.Progress) / (files > 0 ? files : AssumedPatchFiles);
    }

    /// <summary>How far one patch file has come, also after its request is gone.</summary>
    public sealed class ProgressWrapper(WebCall? www)
    {
        public float Progress => www?.Progress ?? 1;

        public void OnWWWDispose() => www = null;

        public void ForceDispose()
        {
            www?.Dispose();
            OnWWWDispose();
        }
    }
}
