/*
 * Copies content packages into the device's data folder and makes the asset manifest from their
 * descriptions. UpdateContent reads the stored records, fetches the descriptions of the recorded
 * packages, and picks those that are due. InstallContentPackage then copies these one after
 * another and changes the record list in memory. Only when all have succeeded are the records
 * written and BuildManifest called, which mounts the bundles again if the content has changed. The
 * steps share installedContentPackageMap, which has to be filled before CheckContentPackage can
 * compare build times.
 */
using System.Diagnostics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon;

public sealed partial class AssetManager
{
    /// <summary>
    /// Keyed by the PackageID in the description. It also holds recorded packages that the current
    /// update did not ask for, and BuildManifest gets them all.
    /// </summary>
    readonly Dictionary<string, ContentPackage> installedContentPackageMap = [];
    /// <summary>
    /// The ids, versions and times of the packages that were last mounted, which BuildManifest
    /// compares to avoid mounting the same content twice.
    /// </summary>
    string mountedBuilds = "";

    /// <summary>
    /// SuccessStartingInstall is an interim message: UpdateContent calls its delegate again with
    /// the outcome, so a caller must not take the first call for the end.
    /// </summary>
    public enum ContentUpdateResult
    {
        None,
        SuccessNothingToDo,
        SuccessComplete,
        SuccessStartingInstall,
        ErrorGeneric,
        ErrorFile,
    }

    /// <summary>Further files of the application's package that every install copies.</summary>
    public List<string> FileExtractList { get; } = [];

    /// <summary>Of the running install, 0 to 1.</summary>
    public float NormalisedContentProgress { get; private set; }

    /// <summary>
    /// Counts the files of the package being installed, local ones included, and starts afresh with
    /// the next package. The progress therefore returns to 0 between packages.
    /// </summary>
    public int TotalRemoteFiles { get; private set; }

    public int CompletedRemoteFiles { get; private set; }

    static string RecordFile => DeviceDataFolder() + "/installedcontent.txt";

    /// <returns>Null if the folder has no description, or none that can be read.</returns>
    public static ContentPackage? LoadDeployedContentPackage(string rootPath)
    {
        var file = $"{rootPath}/{ContentPackage.FileName}";
        return File.Exists(file) ? ContentPackage.Parse(File.ReadAllText(file), file) : null;
    }

    /// <summary>
    /// Reads all bundles below a folder against their checksums and the package's list, on all cores. Any thread may
    /// call it.
    /// </summary>
    /// <exception cref="IOException">One is damaged, another one or of another version, or cannot be read.</exception>
    public static void VerifyPackages(string root)
    {
        foreach (var folder in Directory.GetDirectories(root))
        {
            // Folders without a description are no packages and are passed over, while one whose
            // description exists but cannot be read is an error.
            if (!File.Exists($"{folder}/{ContentPackage.FileName}"))
                continue;

            var package = LoadDeployedContentPackage(folder)
                ?? throw new IOException($"The description of {folder} is damaged.");
            // The query is lazy and starts with FirstOrDefault below. It is unordered, so with
            // several damaged bundles the one reported may differ from run to run.
            var faults = package.Bundles.AsParallel().Select(each => FaultIn($"{folder}/{each.Key}", each.Value));
            if (faults.FirstOrDefault(fault => fault != null) is { } found)
                throw found;
        }

        // Hands the fault back as a value, because an exception thrown inside a parallel query
        // would reach the caller wrapped in an AggregateException and not as the promised
        // IOException.
        static IOException? FaultIn(string bundle, uint identity)
        {
            try
            {
                BundleFile.Verify(bundle, identity);
                return null;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                return new IOException($"{bundle}: {e.Message}", e);
            }
        }
    }

    /// <summary>
    /// Ids without a readable description drop out, since OfType skips nulls, so the result may be
    /// shorter than the ids.
    /// </summary>
    public List<ContentPackage> EnumerateDeployedContentPackages(IEnumerable<string> ids, string pathRoot) =>
        [.. ids.Select(id => LoadDeployedContentPackage(FixPath($"{pathRoot}/{id}"))).OfType<ContentPackage>()];

    /// <summary>Installs the packages that come with the application, in a release that does not patch.</summary>
    /// <param name="localContent">Entries such as "00_base|": an id, a bar, and for remote ones a folder.</param>
    public Steps UpdateContent(
        IEnumerable<string> localContent, IEnumerable<string> remoteContent, string remoteContentBaseURL,
        Action<ContentUpdateResult> del)
    {
        if (!UseAssetBundles)
        {
            del(ContentUpdateResult.SuccessNothingToDo);
            yield break;
        }

        var local = ResolveLocalContentPackages(localContent);
        yield return Run(UpdateContent([.. local, .. ResolveRemoteContentPackages(remoteContent)], del));
    }

    public Steps UpdateContent(List<ContentInfo> allContent, Action<ContentUpdateResult> del)
    {
        var records = ReadInstallRecords();
        // Must finish before the check below, which needs the descriptions to compare build times.
        yield return Run(EnumerateInstalledContentPackages(records, installedContentPackageMap));

        // A remote package with a complete record is left alone here. CheckContentPackage by
        // itself would call it due, as it answers true for remote ones.
        var due = allContent.FindAll(info => RecordOf(info, records) is not { ContentComplete: true, Remote: true }
            && CheckContentPackage(info, records));
        if (due.Count > 0)
            del(ContentUpdateResult.SuccessStartingInstall);

        foreach (var info in due)
        {
            // Starts as an error, so that an install which ends without reporting counts as
            // failed.
            var result = ContentUpdateResult.ErrorGeneric;
            yield return Run(InstallContentPackage(info, records, outcome => result = outcome));
            // SuccessNothingToDo lets the loop go on. A failure leaves before the records are
            // written, so packages finished earlier in this run are judged by the old records next
            // time.
            if (result is ContentUpdateResult.ErrorGeneric or ContentUpdateResult.ErrorFile)
            {
                del(result);
                yield break;
            }
        }

        if (due.Count > 0 && !RemoteFile.TryWrite(RecordFile, Json.WriteUtf8(records)))
        {
            del(ContentUpdateResult.ErrorFile);
            yield break;
        }

        // Runs even if nothing was due, as the manifest is needed in any case. Sorting by id gives
        // the same text of builds whatever order the dictionary has.
        BuildManifest([.. installedContentPackageMap.Values.OrderBy(each => each.PackageID, StringComparer.Ordinal)]);
        del(ContentUpdateResult.SuccessComplete);
    }

    /// <summary>
    /// The entry "00_base|" gives the id 00_base, and one without a bar is taken whole.
    /// </summary>
    public List<ContentInfo> ResolveLocalContentPackages(IEnumerable<string> packageIDs) =>
    [
        .. packageIDs.Select(entry => new ContentInfo(
            entry.Split('|')[0], PackageBundlePathRoot(isRemote: true), PackageBundleURLRoot(isRemote: false),
            PackageBundlePathRoot(isRemote: false), remote: false)),
    ];

    /// <summary>
    /// An entry needs a bar to count: "a|b" gives the id a below the folder b, while "a" alone is
    /// dropped.
    /// </summary>
    public List<ContentInfo> ResolveRemoteContentPackages(IEnumerable<string> packageIDs) =>
    [
        .. packageIDs.Select(entry => entry.Split('|')).Where(parts => parts.Length > 1)
            .Select(parts => new ContentInfo(
                parts[0], $"{PackageBundlePathRoot(isRemote: true)}/{parts[1]}",
                $"{PackageBundleURLRoot(isRemote: false)}/{parts[1]}", "", remote: true)),
    ];

    /// <returns>Whether the package has to be installed.</returns>
    public bool CheckContentPackage(ContentInfo info, List<InstalledContentInfo> installedInfoList) =>
        RecordOf(info, installedInfoList) is not { ContentComplete: true } record
        || info.Remote
        || !installedContentPackageMap.TryGetValue(info.Id, out var package)
        || ContentPackage.TicksOf(package.BuildTime) > ContentPackage.TicksOf(record.PackageBuildTime);

    /// <summary>Of a local package it reads the application's description, which may be a newer one.</summary>
    public Steps EnumerateInstalledContentPackages(
        List<InstalledContentInfo> installedContentInfo, Dictionary<string, ContentPackage> contentPackageMap)
    {
        foreach (var record in installedContentInfo)
        {
            var folder = $"{PackageBundleURLRoot(record.Remote)}/{PackagePlatformSuffix()}/{record.PackageID}";
            using var www = WebCall.Get($"{folder}/{ContentPackage.FileName}");
            yield return www;

            // A description that cannot be had adds nothing, and CheckContentPackage takes a local
            // package that is missing from the map as due.
            if (DescriptionIn(www) is { } package)
                contentPackageMap[package.PackageID] = package;
        }
    }

    public Steps InstallContentPackage(
        ContentInfo info, List<InstalledContentInfo> installedInfoList, Action<ContentUpdateResult> del)
    {
        var watch = Stopwatch.StartNew();
        using var www = WebCall.Get($"{info.SourceURL}/{ContentPackage.FileName}");
        yield return www;

        if (DescriptionIn(www) is not { } package)
        {
            del(ContentUpdateResult.ErrorGeneric);
            yield break;
        }

        // Entered before the platform is checked, so the assets of a package that copies nothing
        // here still reach the manifest.
        installedContentPackageMap[package.PackageID] = package;
        var platform = RuntimePlatformToBuiltPlatform(ContentPlatform);
        if (!package.DeployPlatforms.Contains(platform))
        {
            del(ContentUpdateResult.SuccessNothingToDo);
            yield break;
        }

        // A bundle is copied once however many assets it holds: three assets in two bundles make
        // two files, plus the description and the FileExtractList. Only the bundles can be
        // compressed.
        var files = FilesToCopy(info, package, compressed: package.CompressPlatforms.Contains(platform));
        Log.Info($"Enumerate and redirect assets : {watch.Elapsed.TotalSeconds}s");
        (TotalRemoteFiles, CompletedRemoteFiles, NormalisedContentProgress) = (files.Count, 0, 0);
        var context = new RemoteFileContext();
        foreach (var file in files)
        {
            yield return Run(file.DownloadLocal_Async(context));
            // The first failed file ends the install before a record is made, so a half-copied
            // package is never noted as complete.
            if (file.Error)
            {
                del(ContentUpdateResult.ErrorFile);
                yield break;
            }

            // The cast prevents integer division: after the first of four files this is 0.25, not
            // 0.
            NormalisedContentProgress = (float)++CompletedRemoteFiles / TotalRemoteFiles;
        }

        Log.Info($"Installed all assets : {watch.Elapsed.TotalSeconds}s");
        // The old record goes by info.Id but the new one carries the description's PackageID. The
        // two must agree, or RecordOf will not find it again.
        installedInfoList.RemoveAll(record => record.PackageID == info.Id);
        installedInfoList.Add(new InstalledContentInfo(package, info));
        del(ContentUpdateResult.SuccessComplete);
    }

    static InstalledContentInfo? RecordOf(ContentInfo info, List<InstalledContentInfo> records) =>
        records.Find(record => record.PackageID == info.Id);

    static ContentPackage? DescriptionIn(WebCall www)
    {
        if (www.Error == null)
            return ContentPackage.Parse(www.Text, www.Url);

        Log.Error($"{www.Url} cannot be fetched: {www.Error}");
        return null;
    }

    /// <summary>
    /// A missing file gives an empty list quietly, a damaged one does so with a logged error.
    /// Without records CheckContentPackage finds every package due.
    /// </summary>
    static List<InstalledContentInfo> ReadInstallRecords()
    {
        try
        {
            return File.Exists(RecordFile)
                ? Json.Read<List<InstalledContentInfo>>(File.ReadAllText(RecordFile)).FindAll(record => record != null)
                : [];
        }
        catch (Exception e) when (e is JsonException or IOException)
        {
            Log.Error($"{RecordFile} cannot be read, so all is installed again: {e.Message}");
            return [];
        }
    }

    // The description comes after the bundles: a folder that has the new one has all that it names.
    List<RemoteFile> FilesToCopy(ContentInfo info, ContentPackage package, bool compressed) =>
    [
        .. package.AssetList.AssetInfo.DistinctBy(asset => asset.BundlePath)
            .Select(asset => new RemoteFile(asset, info.SourceRoot, ResolveDataPathRoot(), compressed)),
        new RemoteFile(
            $"{info.SourceURL}/{ContentPackage.FileName}", $"{PatchedContentRoot(PackagePlatformSuffix())}/{info.Id}",
            ContentPackage.FileName, compressed: false),
        .. FileExtractList.Select(path => new RemoteFile(
            $"{PackageBundleURLRoot(isRemote: false)}/{path}", ResolveDataPathRoot() + Path.GetDirectoryName(path),
            Path.GetFileName(path), compressed: false)),
    ];

    void BuildManifest(List<ContentPackage> packages)
    {
        // The list is renewed at each call, even when the mounting below is skipped.
        fileList = ManifestOf(packages.SelectMany(package => package.AssetList.AssetInfo));

        // Each restart of the shell comes here. While the content is the same, what was read from it stays shared.
        var builds = string.Join(' ', packages.Select(each => (each.PackageID, each.BuildVersion, each.BuildTime)));
        // Damaged content is mounted again although its builds are unchanged.
        if (builds == mountedBuilds && !Packaged.InstalledIsDamaged)
            return;

        mountedBuilds = builds;
        Packaged.Install(fileList.AssetInfo.Select(info =>
            (info.DestinationPath, BundleFilePath(info.DeployedAsset, info.PackageRoot, info.BundlePath))));
        RenewReferences();
    }

    /// <summary>The request to install one package, made from the roots below which it has its folder.</summary>
    public sealed class ContentInfo(string id, string targetPath, string sourceURL, string sourcePath, bool remote)
    {
        public string Id => id;

        public string TargetPath => Below(targetPath);

        public string SourceURL => Below(sourceURL);

        public string SourcePath => Below(sourcePath);

        /// <summary>
        /// The bare root, without platform and id. FilesToCopy passes it on together with the
        /// AssetInfo, which names the package root and bundle itself.
        /// </summary>
        public string SourceRoot => sourceURL;

        public bool Remote => remote;

        /// <summary>
        /// Must keep the same layout as the folder that EnumerateInstalledContentPackages puts
        /// together, or installed packages are not found there.
        /// </summary>
        string Below(string root) => $"{root}/{PackagePlatformSuffix()}/{id}";
    }

    /// <summary>What is remembered of an installed package.</summary>
    public sealed class InstalledContentInfo
    {
        /// <summary>
        /// The JSON reader needs a constructor without parameters to make a record before it sets
        /// the properties.
        /// </summary>
        public InstalledContentInfo()
        {
        }

        /// <summary>
        /// Marks the content as complete at once, so it may be called only after the last file has
        /// been copied.
        /// </summary>
        public InstalledContentInfo(ContentPackage pkg, ContentInfo info)
        {
            (PackageID, PackageBuildVersion, PackageBuildTime) = (pkg.PackageID, pkg.BuildVersion, pkg.BuildTime);
            (TargetFolder, Remote, ContentComplete) = (info.TargetPath, info.Remote, true);
        }

        [JsonPropertyName("packageID")]
        public string PackageID { get; set; } = "";

        [JsonPropertyName("targetFolder")]
        public string TargetFolder { get; set; } = "";

        /// <summary>
        /// False if the stored text lacks it, which makes the package due again.
        /// </summary>
        [JsonPropertyName("contentComplete")]
        public bool ContentComplete { get; set; }

        /// <summary>
        /// Stored only for information here: CheckContentPackage decides by the build time.
        /// </summary>
        [JsonPropertyName("packageBuildVersion")]
        public string PackageBuildVersion { get; set; } = "";

        [JsonPropertyName("packageBuildTime")]
        public string PackageBuildTime { get; set; } = "";

        /// <summary>
        /// Chooses the root from which the description is read at the next update.
        /// </summary>
        [JsonPropertyName("remote")]
        public bool Remote { get; set; }
    }
}
