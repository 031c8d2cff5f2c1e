namespace Dravon;

/// <summary>The registry of a scene's HUD.</summary>
public class HUDManager : Script
{
    /// <summary>The object of the orthographic camera that draws the HUD.</summary>
    public SceneObject? HudCamera;

    static HUDManager? inst;

    /// <summary>Null while no scene has a HUD.</summary>
    public static HUDManager? Instance => inst = inst.Alive ?? SceneObject.First<HUDManager>();

    /// <summary>Shows the floating damage numbers.</summary>
    public UITextSpawner? TextSpawner { get; private set; }

    public void RegisterTextSpawner(UITextSpawner? spawner) => TextSpawner = spawner;

    public T? GetHUDElement<T>(string name) where T : Component => Host.Below<T>(name);
}
