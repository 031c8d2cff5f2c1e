namespace Dravon;

/// <summary>The registry of a scene's HUD: it makes the elements, knows them by name, and owns their camera.</summary>
public class HUDManager : Script
{
    /// <summary>Must be named "3DHUDCamera".</summary>
    public SceneObject? HudCameraPrefab;

    public SceneObject? HudCameraPerspectivePrefab;

    /// <summary>The objects of the cameras that draw the layer of the HUD.</summary>
    public SceneObject? HudCamera, HudCameraPerspective;

    /// <summary>The squad keeps further above the finger.</summary>
    public bool AimAboveOn;

    /// <summary>The buttons are mirrored for a left-handed player.</summary>
    [Runtime] public bool LeftHandOn;

    static HUDManager? inst;

    readonly Dictionary<string, HUD_ElementBase> hudElements = [];
    readonly List<HUD_ElementBase> toggleAllList = [];

    /// <summary>Null while no scene has a HUD.</summary>
    public static HUDManager? Instance => inst = inst.Alive ?? SceneObject.First<HUDManager>();

    /// <summary>Shows the floating damage numbers.</summary>
    public UITextSpawner? TextSpawner { get; private set; }

    protected override void OnStarted()
    {
        inst = this;
        EventManager.AddListener("OnLevelExit", OnLevelExit);
        CreateHUDGroups();
        HudCamera = CreateCamera(HudCameraPrefab).Alive ?? HudCamera;
        HudCameraPerspective = CreateCamera(HudCameraPerspectivePrefab).Alive ?? HudCameraPerspective;
        CreateGameSpecificHUDs();
        DisableAllHUDs();
        Disable3DHUDCamera();
        LeftHandOn = MissionManager.Instance.LeftHandOn;
    }

    protected override void OnDestroyed()
    {
        if (EventManager.ValidInstance)
            EventManager.RemoveListener("OnLevelExit", OnLevelExit);
    }

    /// <returns>Null without a registry, for an unknown name, and for an element of another kind.</returns>
    public static T? GetHUDElement<T>(string name) where T : HUD_ElementBase => GetHUDElement(name) as T;

    public static HUD_ElementBase? GetHUDElement(string name) =>
        Instance.Alive?.hudElements.GetValueOrDefault(name).Alive;

    public static SceneObject? GetHUDElementObject(string name) => GetHUDElement(name).Alive?.Host;

    public static T? GetHUDElementComponent<T>(string name) where T : class => GetHUDElement(name).Alive?.Get<T>();

    public static bool IsShowing(string name) =>
        GetHUDElement(name).Alive is { IsShowing: true, Host.ActiveInHierarchy: true };

    /// <param name="bForceShow">Also if it is in that state already: its showing starts over.</param>
    public static void Show(string name, bool bShow, bool bForceShow = false)
    {
        if (GetHUDElement(name).Alive is { } element && (bForceShow || element.IsShowing != bShow))
            element.Show(element.Activate(bShow) && bShow);
    }

    public static void Hide(string name) => Show(name, bShow: false);

    public static void Toggle(string name)
    {
        if (GetHUDElement(name).Alive is { } element)
            ShowThenActivate(element, !element.IsShowing);
    }

    public static void SetHUDElementActive(string name, bool bActive) =>
        GetHUDElementObject(name).Alive?.Active = bActive;

    /// <param name="index">-1 if the name may be taken, in which case the first element keeps it.</param>
    public bool AddHUDElement(SceneObject obj, bool bShow, int index) =>
        (index != -1 || !hudElements.ContainsKey(obj.Name)) && AddHUDElement(obj.Name, obj, bShow);

    public bool AddHUDElement(string name, SceneObject obj, bool bShow)
    {
        if (obj.Get<HUD_ElementBase>().Alive is not { } element || !hudElements.TryAdd(name, element))
        {
            Log.Error($"{obj.Path} is no element of the HUD, or the name \"{name}\" is taken.");
            return false;
        }

        obj.Transform.SetParent(Transform);
        element.Show(bShow);
        return true;
    }

    /// <param name="index">Unless -1, it is appended to the template's name.</param>
    /// <param name="forceName">Unless empty, it replaces name and index.</param>
    /// <returns>Null if the template is pooled and all its instances are in use.</returns>
    public SceneObject? CreateHUDElementFromPrefab(
        SceneObject template, bool bShow, int index = -1, string forceName = "")
    {
        var made = template.Get<PoolObject>() == null
            ? template.CopyInactive()
            : SceneManager.ObjectPools?.Instantiate(template, Vector3.Zero, Quaternion.Identity, Transform);
        if (made == null)
            return null;

        made.Name = forceName != "" ? forceName : $"{Helper.WithoutCloneMark(made.Name)}{(index == -1 ? "" : index)}";
        AddHUDElement(made, bShow, index);
        return made;
    }

    public void RemoveHUDElement(string name)
    {
        if (hudElements.Remove(name, out var element))
            Destroy(element.Alive?.Host);
    }

    public void Empty()
    {
        foreach (var name in hudElements.Keys.ToArray())
            RemoveHUDElement(name);
    }

    /// <summary>One of the numbered copies of an element that is not in use.</summary>
    public SceneObject? GetAvailableHUDElementObject(string partOfName) => hudElements
        .Where(entry => entry.Key.Contains(partOfName))
        .Select(entry => entry.Value.Alive?.Host)
        .FirstOrDefault(obj => obj != null && !obj.ActiveInHierarchy);

    /// <summary>What floats in the HUD's partition, such as health bars, goes off either way.</summary>
    public void EnableAllHUDs(bool enable)
    {
        foreach (var element in hudElements.Values.ToArray())
        {
            element.Alive?.Host.Active = enable;
            element.IsShowing = enable;
        }

        var partition = SceneManager.GetPartition(PartitionID.HUD).Transform;
        foreach (var below in partition.Host.AllBelow<Transform>().Where(below => below != partition))
        {
            below.Get<HUD_ElementBase>().Alive?.IsShowing = false;
            below.Host.Active = false;
        }
    }

    public void DisableAllHUDs() => EnableAllHUDs(false);

    /// <summary>Hides what shows, until <see cref="ShowActiveHUDs"/>.</summary>
    public void HideActiveHUDs()
    {
        foreach (var (name, element) in hudElements.ToArray())
        {
            if (!IsShowing(name) || !element.AllowAutoToggleHandling || toggleAllList.Contains(element))
                continue;

            toggleAllList.Add(element);
            ShowThenActivate(element, false);
        }
    }

    public void ShowActiveHUDs()
    {
        foreach (var element in toggleAllList.Where(element => element != null && !element.IsShowing))
            ShowThenActivate(element, true);
        toggleAllList.Clear();
    }

    public void Enable3DHUDCamera() => SwitchCameras(true);

    public void Disable3DHUDCamera() => SwitchCameras(false);

    public void RegisterTextSpawner(UITextSpawner? spawner) => TextSpawner = spawner;

    /// <summary>For a game that makes its elements in groups; this one makes all at the start.</summary>
    public virtual void CreateHUDGroups()
    {
    }

    /// <inheritdoc cref="CreateHUDGroups"/>
    public virtual void CreateHUDGroup(string name)
    {
    }

    protected virtual void CreateGameSpecificHUDs()
    {
    }

    static void ShowThenActivate(HUD_ElementBase element, bool shown)
    {
        element.Show(shown);
        element.Activate(shown);
    }

    void OnLevelExit(Component? source, EventArgs? args) => DisableAllHUDs();

    SceneObject? CreateCamera(SceneObject? template)
    {
        if (template == null)
            return null;

        var camera = template.Copy(Host);
        camera.Name = template.Name;
        return camera;
    }

    void SwitchCameras(bool on)
    {
        HudCamera.Alive?.Active = on;
        HudCameraPerspective.Alive?.Active = on;
    }
}
