namespace Dravon;

/// <summary>A bundle as those see it who hold it open themselves.</summary>
public interface IAssetBundleRef
{
    /// <summary>The attempt to open it has ended, well or not.</summary>
    bool Loaded { get; }

    string Error { get; }

    /// <summary>The list that the bundle carries of itself, if it does.</summary>
    AssetList? FileList { get; }

    bool UserUnload();
}
