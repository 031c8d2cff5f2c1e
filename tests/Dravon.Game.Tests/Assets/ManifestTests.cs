namespace Dravon.Tests;

public class ManifestTests
{
    static readonly string[] Fallbacks =
    [
        "before any set", "fallback:Assets/Default.png", "root:Icons/", "Tank", "Jeep",
        "fallback:Assets/Gone.png", "root:Flags/", "Flag",
        "fallback:Assets/Default.png", "root:Flags/", "Flag",
        "fallback:Loops/Loop", "root:Loops/", "Loop",
        "fallback:Assets/Default.png", "a root without its colon", "a",
        "fallback:the last line",
    ];

    [Theory]
    [InlineData("ASSETS/tank.PNG", "Assets/Tank.png")]
    [InlineData("Assets/Tank", "Assets/Tank.png")]
    [InlineData("AB12", "Assets/Tank.png")]
    [InlineData("Assets/ICONS/big_jeep.png", "Assets/Default.png")]
    [InlineData("Assets/big_jeep.png", null)] // a pattern without its root
    [InlineData("Flags/Flag", null)] // the first set that fits decides, though its asset is missing
    [InlineData("Loops/Loop", null)]
    [InlineData("", null)]
    public void A_name_finds_its_entry_or_a_fallback(string name, string? found)
    {
        var list = Stored();
        list.BuildAssetFallbacks(Fallbacks);

        Assert.Equal(found, list.FindAsset(name)?.SourcePath);
    }

    [Fact]
    public void A_bundle_is_found_with_or_without_its_package()
    {
        var list = Stored();

        Assert.Equal(2, list.FindAllAssetInfoByBundle("android/00_base/a/b/c")!.Count);
        Assert.True(list.FindAssetInfoByBundle("A/B/C") is { Guid: "ab12", BundleFolder: "a/b", BundleName: "/c" });
        Assert.Null(list.FindAssetInfoByBundle("a/b"));
        Assert.Equal(-1, list.DataVersion);
        Assert.StartsWith("""{"dataVersion":-1,"assetInfo":[{"bundlePath":"a/b/c",""", AssetList.Serialize(list));
    }

    static AssetList Stored()
    {
        var list = AssetList.DeSerialize("""
            {"assetInfo":[
              {"bundlePath":"a/b/c","packageRoot":"android/00_base","sourcePath":"Assets/Tank.png","guid":"ab12"}, null,
              {"bundlePath":"a/b/c","packageRoot":"android/00_base","sourcePath":"Assets/Default.png","guid":null}]}
            """)!;
        list.BuildAssetMaps();
        return list;
    }
}
