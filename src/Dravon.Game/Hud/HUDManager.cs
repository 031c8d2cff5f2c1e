namespace Dravon;

/// <summary>The registry of a scene's HUD.</summary>
public class HUDManager : Script
{
    /// <summary>The object of the orthographic camera that draws the HUD.</summary>
    public SceneObject? HudCamera;

    /// <summary>The buttons are mirrored for a left-handed player.</summary>
    [Runtime] public bool LeftHandOn;

    static HUDManager? inst;

    /// <summary>Null while no scene has a HUD.</summary>
    public static HUDManager? Instance => inst = inst.Alive ?? SceneObject.First<HUDManager>();

    /// <summary>Shows the floating damage numbers.</summary>
    public UITextSpawner? TextSpawner { get; private set; }

    public void RegisterTextSpawner(UITextSpawner? spawner) => TextSpawner = spawner;

    public T? GetHUDElement<T>(string name) where T : Component => Host.Below<T>(name);

    public static void Show(string hudName, bool bShow, bool bForceShow) =>
        Instance.Alive?.Host.Below(hudName).Alive?.Active = bShow;

    public static void Hide(string hudName) => Show(hudName, bShow: false, bForceShow: false);

    public void Enable3DHUDCamera() => HudCamera.Alive?.Active = true;

    public void Disable3DHUDCamera() => HudCamera.Alive?.Active = false;

    public void CreateHUDGroup(string name)
    {
    }

    public void DisableAllHUDs()
    {
    }
}
