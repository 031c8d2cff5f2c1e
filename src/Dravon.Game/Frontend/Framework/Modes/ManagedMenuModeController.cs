namespace Dravon;

/// <summary>The menu's mode machine: it loads the scenes that a screen needs, and unloads those that must go.</summary>
public sealed class ManagedMenuModeController : LogicControllerBase
{
    const int FramesBetweenScreens = 4;

    readonly OrderedDictionary<MenuModes, ManagedMenuMode> managedMenuModes = new(Enum.GetValues<MenuModes>().Length);

    /// <summary>For each group, those that may stay loaded while one of its screens shows.</summary>
    readonly OrderedDictionary<string, string[]> modeGroupCompatibilityMap = [];
    readonly Dictionary<MenuModes, string[]> modeToSceneRootMap = [];
    readonly Dictionary<string, string[]> modeGroupServerGroupMap = [];

    /// <summary>The old screen has played its way out, and the next has not begun.</summary>
    bool switching;

    bool exitRequested;

    /// <summary>Taken from the moment a screen begins to leave until the next one is there.</summary>
    internal ControlHold SwitchHold { get; } = new();

    static MenuControllerScenes Scenes => MenuControllerScenes.Instance;

    bool Exiting => CurrentMode == (int)MenuModes.Exit;

    public void AddManagedMode<T>(MenuModes mode)
        where T : MenuMode, new()
    {
        var record = new ManagedMenuMode<T>(mode);
        managedMenuModes.Add(mode, record);
        modeToSceneRootMap[mode] = record.EnumerateScenes();
        foreach (var scene in modeToSceneRootMap[mode].Where(scene => !Scene.Exists(scene)))
            Log.WrongName("scene", scene, typeof(T).Name);
    }

    public void RegisterModeWithController(MenuModes mode) => managedMenuModes[mode].RegisterMode(this);

    /// <param name="compatibleGroupsL">For a machine with little memory.</param>
    public void SetModeGroupCompatibility(string groupID, string[] compatibleGroupsH, string[] compatibleGroupsL) =>
        modeGroupCompatibilityMap[groupID] = DeviceSettings.UseSmallMemoryModel ? compatibleGroupsL : compatibleGroupsH;

    public void SetModeGroupServerDataGroups(string groupID, string[] serverGroups) =>
        modeGroupServerGroupMap[groupID] = serverGroups;

    public void Release()
    {
        SwitchHold.GiveBack();
        managedMenuModes.Clear();
        modeGroupCompatibilityMap.Clear();
        modeToSceneRootMap.Clear();
    }

    public bool IsManaged(MenuModes mode) => managedMenuModes.ContainsKey(mode);

    public List<MenuModes> EnumerateManagedModes() => [.. managedMenuModes.Keys];

    public string[] GetServerDataGroupsForMode(string groupID) =>
        modeGroupServerGroupMap.GetValueOrDefault(groupID, []);

    public List<string> IncompatibleGroups(IReadOnlyCollection<string> groupIDs)
    {
        var compatible = groupIDs.SelectMany(id => modeGroupCompatibilityMap.GetValueOrDefault(id, []));
        return groupIDs.Count == 0 ? [] : [.. modeGroupCompatibilityMap.Keys.Except(compatible)];
    }

    public string[] ScenesFromMode(MenuModes mode) => modeToSceneRootMap[mode];

    public string PrimarySceneFromMode(MenuModes mode) => ScenesFromMode(mode) is [var primary, ..] ? primary : "";

    public string[] EnumerateModeScenes(MenuModes mode) => IsManaged(mode) ? ScenesFromMode(mode) : [""];

    public List<MenuModes> ModesFromScenes(IReadOnlyCollection<string> scenes) =>
        [.. managedMenuModes.Keys.Where(mode => ScenesFromMode(mode).Any(scenes.Contains))];

    public MenuMode? GetMenuMode(MenuModes mode) =>
        managedMenuModes.TryGetValue(mode, out var record) ? record.RegisteredMode() : null;

    /// <summary>Also finds a screen whose scenes have never been loaded.</summary>
    public new MenuMode? RawLogicMode(Type type)
    {
        foreach (var (_, record) in managedMenuModes)
        {
            if (record.RegisteredMode() is { } screen && screen.GetType() == type)
                return screen;
        }

        return null;
    }

    /// <returns>Whether the switch is done. If not, it may be under way.</returns>
    public bool RequestMode(MenuModes mode)
    {
        // A late reply must not send the player to a screen while the last one fades out for good.
        if (exitRequested && mode != MenuModes.Exit)
            return false;

        exitRequested = mode == MenuModes.Exit;

        // Only the way out overtakes a switch.
        if (switching)
            return mode == MenuModes.Exit && ForceLogicMode((int)mode);

        if (RawLogicMode((int)mode) != null)
            return ChangeLogicMode((int)mode, canChangeToSameMode: true);

        // Its scenes are not loaded. That happens behind the transition out, so a screen without one cannot lead there.
        if (RawLogicMode() is MenuMode current && current.ProcessTransitions())
            current.CallCanChange((int)mode);

        return false;
    }

    public void TryAwakeMode(MenuModes mode)
    {
        if (GetMenuMode(mode) is { ModeAwake: false } screen && Scenes.ScenesLoaded(ScenesFromMode(mode)))
            screen.Awake(MenuController.Instance);
    }

    public Steps TryAwakeMode_Async(MenuModes mode)
    {
        if (GetMenuMode(mode) is { } screen)
            yield return Wait.For(screen.Awake_Async(MenuController.Instance));
    }

    public Steps LoadScenesAndModes(string groupID) => LoadScenesAndModes([groupID]);

    /// <summary>If a data file cannot be fetched, the error is shown and nothing is loaded.</summary>
    public Steps LoadScenesAndModes(IReadOnlyList<string> groupIDs)
    {
        foreach (var fileGroup in groupIDs.SelectMany(GetServerDataGroupsForMode))
        {
            var files = new ServerWait();
            var request = ProfileManager.Instance.GetServerFileGroup(fileGroup).RequestFiles_Async(null, files.Done);
            MenuController.Instance.StartCoroutine(request);
            yield return files;
            if (files.Failed)
            {
                ServerErrorHandler.ProcessServerError();
                yield break;
            }
        }

        foreach (var id in groupIDs)
            yield return Wait.For(Scenes.Load(id));

        var groups = groupIDs.Select(Scenes.AttachedSceneGroup).OfType<SceneGroup>().ToList();
        var scenes = ScenesOf(groups);
        groups.ForEach(group => group.ActivateRootNodes(true, activateDisabledRoots: true));
        scenes.ForEach(MenuController.SetUIRootCamera);

        var modes = ModesFromScenes(scenes);
        modes.ForEach(RegisterModeWithController);
        foreach (var mode in modes)
            yield return Wait.For(TryAwakeMode_Async(mode));

        modes.ForEach(TryAwakeMode);

        // A screen shows its own scenes when it begins.
        foreach (var root in groups.SelectMany(group => group.RootObjectMap.Values))
            MenuController.EnableSceneUIRoot(root, false);
    }

    public Steps UnloadScenesAndModes(IReadOnlyList<string> groupIDs)
    {
        foreach (var id in groupIDs.Where(id => Scenes.AttachedSceneGroup(id) == null))
            Log.Error($"Group not found for SceneGroup ID : {id}!!!");

        foreach (var mode in ModesFromScenes(ScenesOf(groupIDs.Select(Scenes.AttachedSceneGroup).OfType<SceneGroup>())))
            managedMenuModes[mode].DeRegisterMode(this);

        foreach (var id in groupIDs)
            yield return Wait.For(Scenes.Unload_Async(id, destroy: true));
    }

    /// <summary>The switch behind a transition. It gives up if the front end is left meanwhile.</summary>
    public Steps LoadScenesAndChangeMode(MenuModes thisMode, MenuModes nextMode)
    {
        var previousMode = CurrentMode;
        switching = true;
        SwitchHold.Take();
        yield return Wait.For(ExchangeScenes(thisMode, nextMode));
        switching = false;

        UIHelper.DismissServerWaitDialog();
        if (Exiting)
            yield break;

        if (!ForceLogicMode_Alias((int)nextMode, previousMode))
        {
            SwitchHold.GiveBack();
            TransitionManager.GiveWay();
        }

        AnalyticsDataManager.Instance.SetUIGamePoint(nextMode);
    }

    static List<string> ScenesOf(IEnumerable<SceneGroup> groups) =>
        [.. groups.SelectMany(group => group.SceneList).Distinct()];

    Steps ExchangeScenes(MenuModes thisMode, MenuModes nextMode)
    {
        var needed = Scenes.GroupIDsForScenes(ScenesFromMode(nextMode));
        var unwanted = IncompatibleGroups(needed).Except(Scenes.UnloadedGroups()).ToList();

        // The screen may wait for a reply that never comes. On a restart the exit sets a limit to that.
        var left = false;
        managedMenuModes[thisMode].ProcessExit_Async(() => left = true);
        while (!left && !Exiting && !MenuController.Instance.IsRestarting)
            yield return Wait.Frame;

        if (!Exiting && !needed.TrueForAll(MenuControllerScenes.IsGroupLoaded))
        {
            UIHelper.ShowServerWaitDialog();
            yield return Wait.EndOfFrame;
            yield return Wait.For(LoadScenesAndModes(needed));
        }

        if (!Exiting && thisMode != MenuModes.NoMode && MenuController.ShowsWorld(nextMode))
            yield return Wait.For(KeepPicture(thisMode));

        if (Exiting)
            yield break;

        ForceLogicMode((int)MenuModes.NoMode);
        SwitchHold.Take(); // which a mode that begins gives back
        yield return Wait.For(UnloadScenesAndModes(unwanted));
        yield return Core.WaitForEndOfFrames(FramesBetweenScreens);
    }

    /// <summary>The screen's last picture stays, without the spinner, until the next screen can show.</summary>
    Steps KeepPicture(MenuModes mode)
    {
        UIHelper.DismissServerWaitDialog();
        yield return Wait.EndOfFrame;
        yield return Wait.While(() => !TransitionManager.TransitionComplete() && !Exiting);
        if (Exiting)
            yield break;

        // A screen that is left before it could show has the picture of the one before.
        if (!TransitionManager.Holding)
            TransitionManager.HoldPicture();

        GetMenuMode(mode)?.EnableUIRoots(false);
        MenuController.Instance.StartCoroutine(HurryBehindPicture());
    }

    Steps HurryBehindPicture()
    {
        GameLoop.Hurried = true;
        yield return Wait.While(() => TransitionManager.Holding && !Exiting);
        if (!Exiting) // into a level, which hurries too
            GameLoop.Hurried = false;
    }
}
