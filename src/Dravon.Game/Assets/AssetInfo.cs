namespace QOR;

/// <summary>One asset of the manifest.</summary>
public sealed class AssetInfo
{
    public string SourcePath = "";
}
