namespace Dravon;

// The loaded menu scenes: their roots, their elements by name, and the elements that all screens share.
public sealed partial class MenuController
{
    const string OverlayScene = "MenuScene_Overlays";
    const string OverlayRoot = "UI:Overlays";

    readonly List<UIAtlas> releasedAtlases = [];
    readonly List<UIRoot> releasedRoots = [];

    /// <summary>Null until the boot has bound them.</summary>
    public UIElementContainer? UiCommonElements { get; private set; }

    /// <summary><see cref="UiCommonElements"/> for code that may also run outside the front end.</summary>
    public static UIElementContainer? CommonElements => CachedInstance.Alive?.UiCommonElements;

    public static SceneObject? GetSceneRootNode(string sceneName) =>
        MenuControllerScenes.Instance.Alive?.SceneRootNode(sceneName);

    public static MenuSceneRoot? LogicModeMenuSceneRoot(MenuModes mode) =>
        GetSceneRootNode(LogicModePrimaryMenuScene(mode)).Alive?.Get<MenuSceneRoot>();

    /// <summary>Switches all children of the scene's root, so a screen's scene must hold no dialogs.</summary>
    public static void EnableSceneUIRoot(SceneObject? sceneRoot, bool state)
    {
        if (sceneRoot == null)
            return;

        foreach (var root in UIRootsOf(sceneRoot))
        {
            if (state)
                root.Activate(setActiveState: false);
            else
                root.Deactivate(setActiveState: false);
        }

        Helper.SetChildrenActive(sceneRoot.Transform, state);
    }

    public static void EnableSceneUIRoot(string sceneName, bool state) =>
        EnableSceneUIRoot(GetSceneRootNode(sceneName), state);

    public static void EnableSceneUIRoots(bool state)
    {
        foreach (var root in LoadedSceneRoots())
            EnableSceneUIRoot(root, state);
    }

    public static void ForceUIRootUpdate(string sceneName)
    {
        foreach (var root in UIRootsOf(GetSceneRootNode(sceneName)))
            root.ForceUpdate();
    }

    public static UIElement? FindUIElement(string elementName) =>
        LoadedSceneRoots().Select(root => FindUIElement(root, elementName)).FirstOrDefault(found => found != null);

    public static UIElement? FindUIElement(string sceneName, string elementName) =>
        FindUIElement(GetSceneRootNode(sceneName), elementName);

    public static UIElement? FindUIElement(SceneObject? root, string elementName) =>
        Helper.FindInChildren<UIElement>(root, elementName);

    public static void BindCommonUIElements()
    {
        Instance.UiCommonElements = new(GetSceneRootNode(OverlayScene), FindUIElement(OverlayScene, OverlayRoot));
        ResourceManager.Instance.BindStats();
    }

    /// <summary>Only the root of the faders and transitions stays on.</summary>
    public static void HideCommonUIElements()
    {
        foreach (var element in CommonElements?.All ?? [])
            element.Alive?.Host.Active = false;

        UIHelper.ShowRoot(FindUIElement(OverlayScene, OverlayRoot));
    }

    public bool InstanceIsUISceneRoot(int objectID) => SceneRootByID(objectID).Alive?.Get<MenuSceneRoot>() != null;

    public bool InstanceIsActiveMenuScene(int objectID) =>
        SceneRootByID(objectID).Alive?.Name == CurrentPrimaryMenuScene();

    /// <summary>
    /// A link below an inactive object has made no copy yet, and elements are about to be looked for.
    /// </summary>
    public void AwakeScenePrefabLinks()
    {
        foreach (var link in LoadedSceneRoots().SelectMany(root => root.AllBelow<PrefabLink>()))
            link.Initialise();
    }

    public void ReleaseResources() => UiAtlases?.DestroyAtlasMaterials();

    /// <summary>Makes room for a video. <see cref="RestoreResources"/> must follow.</summary>
    public void DumpResources() => ReleaseAtlases(canRestore: true);

    public void RestoreResources() => RestoreAtlases();

    public void ReleaseAtlases(bool canRestore)
    {
        foreach (var element in InMemory<UIElement>())
        {
            if (element is not IAtlas user || element.Transform.Root.Get<SceneRoot>() == null)
                continue;

            user.ReleaseAtlasReferences();
            var root = element.Transform.Parent.Alive?.Host.Above<UIRoot>();
            if (canRestore && root != null)
                releasedRoots.AddUnique(root);
        }

        foreach (var atlas in InMemory<UIAtlas>())
        {
            if (canRestore)
                releasedAtlases.Add(atlas);

            atlas.ForceUnloadMaterial();
        }
    }

    public void RestoreAtlases()
    {
        const UIElement.InvalidateFlags Everything = UIElement.InvalidateFlags.Measure
            | UIElement.InvalidateFlags.Arrange | UIElement.InvalidateFlags.Render | UIElement.InvalidateFlags.Mesh;

        foreach (var atlas in releasedAtlases)
            atlas.Alive?.ForceLoadMaterial();

        foreach (var root in releasedRoots)
        {
            root.Alive?.InvalidateRecursive(Everything, refreshRelationships: true);
            root.Alive?.ForceUpdate();
        }

        releasedAtlases.Clear();
        releasedRoots.Clear();
    }

    static SceneObject[] LoadedSceneRoots() =>
        [.. MenuControllerScenes.Instance.Alive?.RootNodeMap()?.Values.Where(root => root != null) ?? []];

    static SceneObject? SceneRootByID(int objectID) =>
        MenuControllerScenes.Instance.Alive?.RootInstanceIDMap()?.GetValueOrDefault(objectID);

    static IEnumerable<UIRoot> UIRootsOf(SceneObject? sceneRoot) =>
        sceneRoot == null ? [] : sceneRoot.Transform.Children().Select(child => child.Get<UIRoot>()).OfType<UIRoot>();
}
