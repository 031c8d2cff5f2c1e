using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon;

/// <summary>Describes a folder of bundles: where it is installed, when it was built, and its manifest.</summary>
public sealed class ContentPackage
{
    public const string FileName = "contentinfo.txt";

    /// <summary>The package that holds all of the game's art.</summary>
    public const string BaseID = "00_base";

    /// <summary>Also the name of its folder.</summary>
    [JsonPropertyName("packageID")]
    public string PackageID { get; set; } = "";

    [JsonPropertyName("deployPlatforms")]
    public string[] DeployPlatforms { get; set => field = value ?? []; } = [];

    /// <summary>Where its bundles come packed, and are unpacked when they are installed.</summary>
    [JsonPropertyName("compressPlatforms")]
    public string[] CompressPlatforms { get; set => field = value ?? []; } = [];

    /// <summary>A date in its binary form, as a decimal number.</summary>
    [JsonPropertyName("buildTime")]
    public string BuildTime { get; set; } = "";

    [JsonPropertyName("buildVersion")]
    public string BuildVersion { get; set; } = "";

    /// <summary>The paths of its bundles, with what <see cref="BundleFile.IdentityOf"/> says of each.</summary>
    [JsonPropertyName("bundles")]
    public Dictionary<string, uint> Bundles { get; set => field = value ?? []; } = [];

    [JsonPropertyName("assetList")]
    public AssetList AssetList { get; set => field = value ?? new(); } = new();

    /// <returns>Null, with a log line, if it is no description.</returns>
    public static ContentPackage? Parse(string text, string origin)
    {
        try
        {
            if (QORJson.ToObject<ContentPackage>(text, QORJson.JsonLib.MapperJson) is { PackageID.Length: > 0 } package)
                return package;

            Log.Error($"{origin} names no package.");
        }
        catch (JsonException e)
        {
            Log.Error($"{origin} cannot be read: {e.Message}");
        }

        return null;
    }

    /// <summary>The two highest bits of a build time tell its kind, and do not count.</summary>
    public static long TicksOf(string? buildTime) =>
        long.TryParse(buildTime, out var binary) ? binary & ((1L << 62) - 1) : 0;
}
