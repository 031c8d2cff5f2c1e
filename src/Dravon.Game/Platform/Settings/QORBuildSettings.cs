namespace QOR;

/// <summary>The switches with which this release was packaged. Without the record, all are off.</summary>
public sealed class QORBuildSettings : DataAsset
{
    [Authored]
    bool useAPKExpansionFiles = false;

    static QORBuildSettings() => GameLoop.OnReset(() => Instance = null!);

    public static QORBuildSettings Instance
    {
        get => field = field.Alive
            ?? Packaged.Find<QORBuildSettings>(nameof(QORBuildSettings)).Alive
            ?? new QORBuildSettings();
        private set;
    }

    /// <summary>
    /// The bulk of the content lies in a file beside the program, which must be fetched if it is missing.
    /// </summary>
    public static bool UseAPKExpansionFiles => Instance.useAPKExpansionFiles;
}
