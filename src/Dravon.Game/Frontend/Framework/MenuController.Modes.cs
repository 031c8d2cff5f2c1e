namespace Dravon;

// Which screens there are, and the switch from one to another.
public sealed partial class MenuController
{
    const MenuModes None = (MenuModes)LogicModeBase.NoMode;

    static readonly string[] ScreenGroups =
        ["Main", "Mission", "Options", "Squad", "Misc", "Cartel", "Profile", "Hero", "PVP"];

    static readonly string[] GroupsThatNeedPostBoot =
    [
        "Mission", "MissionDialogs", "Options", "Squad", "Misc", "Cartel", "Profile", "Hero", "DialogProxy", "Dialogs",
        "PVP",
    ];

    readonly Dictionary<string, Routine> groupLoads = [];

    /// <summary>False while the front end comes or goes, and between two screens.</summary>
    public static bool IsOnAScreen =>
        GetMode() is > MenuModes.Boot and not (MenuModes.Exit or MenuModes.Debug or MenuModes.NoMode);

    /// <summary>A screen shows, and neither a transition nor a wait for the server holds the player back.</summary>
    public static bool IsFreeForInput =>
        IsOnAScreen && !ControlHold.Any
        && UIHelper.GetWaitDialogGo().Alive?.ActiveInHierarchy == false;

    MenuModes CurrentMode => (MenuModes)menuModeController.CurrentMode;

    /// <returns>-1 outside the front end.</returns>
    public static MenuModes GetMode() => Live.Alive?.CurrentMode ?? None;

    /// <summary>Whether the game has that screen. A button that would lead to another is hidden.</summary>
    public static bool HasMode(MenuModes mode) => Live.Alive?.menuModeController.IsManaged(mode) ?? false;

    /// <summary>
    /// A screen with transitions is left only once it has played its way out. No history is kept and no permission
    /// asked: buttons use <see cref="TransitionToMode"/>.
    /// </summary>
    public static void SetMode(MenuModes mode)
    {
        if (!LeadsTo(mode))
            return;

        GameFlowController.ResetInactivityTimeOut();
        ModalBottomStripDialog.HighlightMode(mode);
        var oldMode = GetMode();
        if (Instance.menuModeController.RequestMode(mode))
            AnnounceMode(mode, oldMode);
    }

    public static void ForceSetMode(MenuModes mode)
    {
        if (Live == null)
            return;

        var oldMode = GetMode();
        Live.menuModeController.ForceLogicMode((int)mode);
        AnnounceMode(mode, oldMode);
    }

    public static bool IsChangeAllowed(MenuModes mode) =>
        Live == null || (Live.RawLogicMode(GetMode())?.IsChangeAllowed(Live, (int)mode) ?? true);

    public static bool IsMenuModeTransitioningOut(MenuModes mode) =>
        Live.Alive?.RawLogicMode(mode)?.TransitionOutActive ?? false;

    public static string[] LogicModeMenuScenes(MenuModes mode) =>
        HasMode(mode) ? Instance.menuModeController.ScenesFromMode(mode) : [];

    public static string LogicModePrimaryMenuScene(MenuModes mode) =>
        HasMode(mode) ? Instance.menuModeController.PrimarySceneFromMode(mode) : "";

    public static string CurrentPrimaryMenuScene() => LogicModePrimaryMenuScene(GetMode());

    /// <summary>Not sent by a switch that went through a transition out.</summary>
    public static void BroadcastModeChange(MenuModes newMode, MenuModes oldMode) =>
        EventManager.BroadcastEvent("OnMenuModeChanged", Live, new MenuModeChangedEventArgs(oldMode, newMode));

    public MenuMode? RawLogicMode(MenuModes mode) => menuModeController.GetMenuMode(mode);

    public T? RawLogicMode<T>()
        where T : MenuMode => (T?)menuModeController.RawLogicMode(typeof(T));

    public List<MenuModes> EnumerateManagedModes() => menuModeController.EnumerateManagedModes();

    public void ProcessTransitionOut(MenuModes thisMode, MenuModes nextMode) =>
        StartCoroutine(menuModeController.LoadScenesAndChangeMode(thisMode, nextMode));

    /// <summary>This hides the group's screens and dialogs even if it was loaded already, so ask first.</summary>
    public Steps LoadScenesAndModes(string groupID)
    {
        yield return StartCoroutine(menuModeController.LoadScenesAndModes(groupID));
    }

    public Steps LoadScenesAndChangeMode(MenuModes thisMode, MenuModes nextMode)
    {
        yield return StartCoroutine(menuModeController.LoadScenesAndChangeMode(thisMode, nextMode));
    }

    /// <summary>
    /// What a dialog does before it opens: loads its group behind the wait dialog, unless it is there.
    /// </summary>
    public Steps EnsureGroupLoaded(string groupID, float visibilityDelaySecs = 1 / 15f)
    {
        // All who ask share one load: the end of a second would hide the dialog that the first has opened.
        if (groupLoads.GetValueOrDefault(groupID) is not { Running: true } load)
        {
            if (MenuControllerScenes.IsGroupLoaded(groupID))
                yield break;

            groupLoads[groupID] = load = StartCoroutine(menuModeController.LoadScenesAndModes(groupID));
        }

        UIHelper.ShowServerWaitDialog(visibilityDelaySecs);
        yield return load;
        UIHelper.DismissServerWaitDialog();
    }

    /// <summary>A mode without a screen is told; outside the front end nothing leads anywhere.</summary>
    static bool LeadsTo(MenuModes mode)
    {
        if (Live != null && !HasMode(mode))
            Log.WrongName("screen", $"{mode}");

        return HasMode(mode);
    }

    static void AnnounceMode(MenuModes newMode, MenuModes oldMode)
    {
        BroadcastModeChange(newMode, oldMode);
        AnalyticsDataManager.Instance.SetUIGamePoint(newMode);
    }

    void RegisterLogicModes()
    {
        var modes = menuModeController;
        modes.AddManagedMode<MenuMode_Boot>(MenuModes.Boot);
        modes.AddManagedMode<MenuMode_Exit>(MenuModes.Exit);
        modes.AddManagedMode<MenuMode_MainMenu>(MenuModes.MainMenu);
        modes.AddManagedMode<MenuMode_LayoutEditor>(MenuModes.LayoutEditor);
        modes.AddManagedMode<MenuMode_RBaseEditor>(MenuModes.RBaseEditor);
        modes.AddManagedMode<MenuMode_Archipelago>(MenuModes.Archipelago);
        modes.AddManagedMode<MenuMode_PVPBattleLog>(MenuModes.PvpBattleLog);
        modes.AddManagedMode<MenuMode_Options>(MenuModes.Options);
        modes.AddManagedMode<MenuMode_Options_Legal>(MenuModes.OptionsLegal);
        modes.AddManagedMode<MenuMode_Squad>(MenuModes.Squad);
        modes.AddManagedMode<MenuMode_Attributes>(MenuModes.Attributes);
        modes.AddManagedMode<MenuMode_IslandInspector>(MenuModes.IslandInspector);
        modes.AddManagedMode<MenuMode_Gacha>(MenuModes.Gacha);
        modes.AddManagedMode<MenuMode_Cartel>(MenuModes.Cartel);
        modes.AddManagedMode<MenuMode_CartelConfig>(MenuModes.CartelConfig);
        modes.AddManagedMode<MenuMode_CartelUtils>(MenuModes.CartelUtils);
        modes.AddManagedMode<MenuMode_CartelView>(MenuModes.CartelView);
        modes.AddManagedMode<MenuMode_Leaderboards>(MenuModes.Leaderboards);
        modes.AddManagedMode<MenuMode_QuestEvent>(MenuModes.QuestEvent);
        modes.AddManagedMode<MenuMode_Offer>(MenuModes.Offer);
        modes.AddManagedMode<MenuMode_VIP>(MenuModes.VIP);
        modes.AddManagedMode<MenuMode_NoMode>(MenuModes.NoMode);
        modes.AddManagedMode<MenuMode_DebugMenu>(MenuModes.Debug);
        modes.AddManagedMode<MenuMode_SquadMember>(MenuModes.SquadMember);
        modes.AddManagedMode<MenuMode_PickSquadMember>(MenuModes.PickSquadCard);

        // These have no scenes. A screen is registered when its group has loaded.
        foreach (var mode in (MenuModes[])[MenuModes.Boot, MenuModes.NoMode, MenuModes.Debug, MenuModes.Exit])
            modes.RegisterModeWithController(mode);

        foreach (var group in ScreenGroups)
        {
            // With little memory only the home and the way into a raid stay, and from there the squad is at hand.
            string[] kept = group == "Mission" ? ["Mission", "Main", "Squad"] : [group, "Main", "Mission"];
            modes.SetModeGroupCompatibility(group, ScreenGroups, kept);
        }

        foreach (var group in GroupsThatNeedPostBoot)
            modes.SetModeGroupServerDataGroups(group, ["PostBoot"]);
    }
}
