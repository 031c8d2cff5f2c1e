namespace Dravon;

/// <summary>
/// An element that may hold a material made from an atlas, and can let go of it so that the atlas can be unloaded.
/// </summary>
public interface IAtlas
{
    void ReleaseAtlasReferences();
}
