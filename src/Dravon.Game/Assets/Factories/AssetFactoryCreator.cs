namespace Dravon;

/// <summary>Makes factories of a class whose constructor takes one text.</summary>
public sealed class AssetFactoryCreator<T> : IGameAssetFactoryCreator
{
    public IGameAssetFactory? Create(string data) => Activator.CreateInstance(typeof(T), data) as IGameAssetFactory;
}
