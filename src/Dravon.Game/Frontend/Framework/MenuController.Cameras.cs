namespace Dravon;

// The cameras that stand beside the controller, and those of the home island.
public sealed partial class MenuController
{
    const string MainMenuScene = "MenuScene_MainMenu";

    Camera? uiCamera;
    Camera? uiUIBluescreenCamera;
    Camera? uiUIShop2DCamera;
    Camera? uiUIShop2DOverlayCamera;

    public static Camera? MainUICamera => Live == null ? null : Cached(ref Live.uiCamera, "Main UI Camera");

    /// <summary>Draws over the main one: messages, purchases, transitions.</summary>
    public static Camera? UIBluescreenCamera =>
        Live == null ? null : Cached(ref Live.uiUIBluescreenCamera, "UI Bluescreen Camera");

    public static Camera? UIShop2DCamera =>
        Live == null ? null : Cached(ref Live.uiUIShop2DCamera, "UI Shop 2D Camera");

    public static Camera? UIShop2DOverlayCamera =>
        Live == null ? null : Cached(ref Live.uiUIShop2DOverlayCamera, "UI Shop 2D Overlay Camera");

    /// <summary>All menu scenes share one.</summary>
    public static Camera? GetSceneCamera(string sceneName) => MainUICamera;

    public static Camera? GetMap3DCamera() => FindCamera("MapCameraUI3D");

    public static Camera? GetScreenShotCamera() =>
        Helper.FindInChildren<Camera>(GetSceneRootNode(MainMenuScene), "ScreenShotCamera");

    public static Camera? GetEditorCamera() =>
        Helper.FindInChildren<Camera>(GetSceneRootNode(MainMenuScene), "EditorCamera");

    public static void EnableMapCamera(bool state, int cullingMask = 1 << (int)Layers.User_UI3D)
    {
        var camera = GetMap3DCamera();
        camera.Alive?.CullingMask = cullingMask;
        camera.Alive?.Host.Active = state;
    }

    public static void EnableSkyboxCamera(bool state) => FindCamera("SkyboxCamera").Alive?.Host.Active = state;

    public static void EnableScreenShotCamera(bool state) => GetScreenShotCamera().Alive?.Host.Active = state;

    public static void EnableEditorCamera(bool state) => GetEditorCamera().Alive?.Host.Active = state;

    /// <summary>Those that the loaded scenes have brought along as "UI Camera".</summary>
    public static void DisableAllCameras()
    {
        foreach (var (_, camera) in MenuControllerScenes.Instance.Alive?.RootCameraMap() ?? [])
            camera.Alive?.Enabled = false;
    }

    /// <summary>Draws a scene with the camera that all share, and with none that a scene has brought along.</summary>
    public static void UseSceneCamera(string sceneName)
    {
        DisableAllCameras();
        GetSceneCamera(sceneName).Alive?.Enabled = true;
        SetUIRootCamera(sceneName);
    }

    public static void SetUIRootCameras()
    {
        foreach (var root in LoadedSceneRoots())
            SetUIRootCamera(root.Name);
    }

    public static void SetUIRootCamera(string sceneName)
    {
        foreach (var root in UIRootsOf(GetSceneRootNode(sceneName)))
        {
            var coversAll = sceneName == OverlayScene && root.Host.Name == OverlayRoot;
            root.CameraUI = coversAll ? UIBluescreenCamera : MainUICamera;
        }
    }

    static Camera? Cached(ref Camera? camera, string name) => camera = camera.Alive ?? FindCamera(name);

    static Camera? FindCamera(string name) => Helper.FindInChildren<Camera>(Live.Alive?.Transform.Parent, name);
}
