namespace Dravon;

/// <summary>A component beside a <see cref="SceneRoot"/> that acts once its collection of scenes is complete.</summary>
public interface ISceneRoot
{
    void OnSceneLoaded();
}
