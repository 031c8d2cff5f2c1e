namespace Dravon;

/// <summary>The way from a component to what a factory has made.</summary>
public static class QORComponentExtensions
{
    /// <summary>The first one on its object or among the active children.</summary>
    public static IGameAssetInstance? AssetInstance(this Component comp) =>
        comp.Get<IGameAssetInstance>() ?? comp.Host.Below<IGameAssetInstance>(inactive: false);
}
