namespace Dravon;

public sealed partial class AssetManager
{
    /// <summary>One file on its way from the application's package into the data folder.</summary>
    /// <param name="compressed">It is unpacked before it is written.</param>
    public sealed class RemoteFile(string remoteFilename, string deviceFolder, string deviceFilename, bool compressed)
    {
        const int Retries = 2, RetryDelayFrames = 30;
        const float TimeoutSeconds = 15;

        public RemoteFile(AssetInfo assetInfo, string remoteRoot, string deviceRoot, bool compressed)
            : this(
                $"{remoteRoot}/{assetInfo.NormalisedBundlePath}",
                $"{deviceRoot}{assetInfo.PackageRoot}/{assetInfo.BundleFolder}", assetInfo.BundleName, compressed)
        {
        }

        public string URL => remoteFilename;

        public bool Error { get; private set; }

        public bool Complete { get; private set; }

        public Steps DownloadLocal_Async(RemoteFileContext ctx)
        {
            Complete = false;
            for (var retriesLeft = Retries; ; retriesLeft--)
            {
                using var www = WebCall.Get(URL);
                for (var left = TimeoutSeconds; !www.Done && left > 0; left -= Clock.UnscaledDelta)
                    yield return Wait.Frame;

                var error = www.Done ? www.Error : "timeout";
                if (error == null || !MayTryAgain(error, retriesLeft))
                {
                    (Error, Complete) = (error != null || !Store(www.Bytes, ctx), true);
                    yield break;
                }

                for (var frame = 0; frame < RetryDelayFrames; frame++)
                    yield return Wait.Frame;
            }
        }

        /// <returns>False, with a log line, if the disk refuses.</returns>
        internal static bool TryWrite(string file, byte[] bytes)
        {
            try
            {
                SafeFile.Write(file, bytes);
                return true;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Error($"{e.GetType().Name}: {e.Message}");
                return false;
            }
        }

        bool MayTryAgain(string error, int retriesLeft)
        {
            Log.Error(URL);
            Log.Error("WWW error - " + error);
            var cause = error == "timeout" ? "timeout"
                : error.Contains("Failed to initialize cache") ? "cache initialisation"
                : null;
            if (cause == null || retriesLeft == 0)
                return false;

            Log.Info($"Trying again on {cause} error");
            return true;
        }

        bool Store(byte[] arrived, RemoteFileContext ctx)
        {
            if ((compressed ? AssetCompressor.DecompressBytes(arrived) : arrived) is not { } bytes)
            {
                Log.Error($"{URL} cannot be unpacked.");
                return false;
            }

            if (!ctx.ContainsDirectory(deviceFolder))
                Log.Info("[DLC] Try create folder : " + deviceFolder);
            ctx.AddDirectory(deviceFolder);

            var deviceFile = Path.Join(deviceFolder, deviceFilename);
            Log.Info("[DLC] Try write file : " + deviceFile);
            return TryWrite(deviceFile, bytes);
        }
    }

    /// <summary>The folders that one install has written to, and how many files each got.</summary>
    public sealed class RemoteFileContext
    {
        readonly Dictionary<string, int> directoryMap = [];

        public bool ContainsDirectory(string dir) => directoryMap.ContainsKey(dir);

        public void AddDirectory(string dir) => directoryMap[dir] = directoryMap.GetValueOrDefault(dir) + 1;
    }
}
