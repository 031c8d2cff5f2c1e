namespace Dravon;

/// <summary>Holds the boot back until the expansion file is there, in a release that keeps content in one.</summary>
public sealed class DownloadObb : Script
{
    const float PollSeconds = 0.5f;

    static string ExpansionFolder => Files.Data + "/obb";

    static string MainFile => $"{ExpansionFolder}/main.{GlobalVersion.Version}.{ProjectGlobals.ApplicationID}.obb";

    public static Steps DownloadObb_Async()
    {
        if (!QORBuildSettings.UseAPKExpansionFiles)
            yield break;

        CheckDownload();
        while (!IsDownloadComplete())
            yield return Wait.Seconds(PollSeconds);
    }

    /// <summary>A desktop has no store to ask: the file comes from whoever installs the game.</summary>
    public static void CheckDownload()
    {
        DeleteOldFiles();
        if (!IsDownloadComplete())
            Log.Warn($"Waiting for the expansion file {MainFile}");
    }

    public static bool IsDownloadComplete() => File.Exists(MainFile);

    public static void DeleteOldFiles()
    {
        try
        {
            foreach (var file in Directory.Exists(ExpansionFolder) ? Directory.GetFiles(ExpansionFolder, "*.obb") : [])
            {
                if (Path.GetFileName(file) != Path.GetFileName(MainFile))
                    File.Delete(file);
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"An old expansion file stays: {e.Message}");
        }
    }
}
