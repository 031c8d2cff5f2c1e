namespace Dravon;

/// <summary>Makes the factories of one kind.</summary>
public interface IGameAssetFactoryCreator
{
    /// <param name="data">What stands behind the kind in a key.</param>
    IGameAssetFactory? Create(string data);
}
