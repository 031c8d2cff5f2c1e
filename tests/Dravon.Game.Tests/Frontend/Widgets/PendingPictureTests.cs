namespace Dravon.Game.Tests;

/// <summary>A tile whose card changes while the bundle of its picture is still being opened.</summary>
public sealed class PendingPictureTests : SmallContentTest
{
    /// <param name="requests">One after the other; "-" is a clean-up.</param>
    [Theory]
    [InlineData("Crate Barrel", "Barrel")]
    [InlineData("Crate Barrel Crate", "Crate")]
    [InlineData("Crate - Crate", "Crate")]
    [InlineData("Crate Barrel -", "")]
    public void The_last_request_is_the_one_that_arrives(string requests, string arrived)
    {
        Build();
        Install();
        MetaConstsManager.MetaConsts.DumpCardIcons_1Gb = MetaConstsManager.MetaConsts.DumpCardIcons_512 = true;
        Manager.SetLoadPolicy("wwwOnly");
        var (loader, cache, heard) = (new XUIObjectLoader(), CardMaterialManager.Instance, "");

        foreach (var request in requests.Split(' '))
        {
            if (request == "-")
                loader.CleanUp();
            else
                loader.LoadFromPath(request == "Crate" ? Crate : Barrel, asset => heard += asset.Asset!.Name);
            Assert.True(loader.GetIsLoading());
        }

        Assert.True(Loop.StepUntil(() => !cache.AreAssetsLoading()));
        Assert.Equal((arrived, arrived != ""), (heard, loader.GetIsLoaded()));

        loader.CleanUp();
        cache.UnloadAllAssets();
        Assert.All([Crate, Barrel], path => Assert.Equal(0, AssetManager.FindAsset(path)?.AssetRefCount ?? 0));
        Assert.Empty(Logged.Problems);
    }
}
