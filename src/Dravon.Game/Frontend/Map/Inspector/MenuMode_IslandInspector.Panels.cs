namespace Dravon;

// The drawer of piers under the squad, and the switch for the pins. Both stay as the player left them.
public sealed partial class MenuMode_IslandInspector
{
    const string PreferenceKeyMPV = "UI_IslandInspector_MapPinsVisible";
    const string PreferenceKeyPIIV = "UI_IslandInspector_PierPanelIsVisible";
    const float BottomStripTransOffset = -162, SlideSeconds = 0.15f;

    readonly XUIElementTransitionHelper bottomStripTransition = new();
    XUIElementTransitionHelper.Item bottomStripTransitionItem = null!;
    BottomStripInfoPanel bottomStripInfoPanel = null!;
    PlayerInfoPanel playerInfoPanel = null!;
    PlayerTrophyPanel playerTrophyPanel = null!;
    XUIButton buttonPierInfo = null!;
    UIElement bottomStrip = null!, uiElementMapPin = null!;
    MapPinSwitch mapPins = null!;
    bool bottomStripInfoPanelIsVisible;

    /// <summary>A test of somebody's defences has nothing to win.</summary>
    static bool IsTest => MissionManager.ActiveMissionInstance is { IsBaseTestMission: true };

    static bool GetHasFullPVPBarges() => missionUID == Tunables.MissionUID_pvpEnemy && MissionManager.AllDocksTaken;

    void BindPanels()
    {
        bottomStrip = uiScene.Need<UIElement>("BottomStrip");
        bottomStripInfoPanel = new(uiScene.Need("Border: Pier Info"), buttons, OnClickPier);
        playerInfoPanel = new(uiScene.Need<UIElement>("Grid: Player Info Panel"), buttons);
        playerTrophyPanel = new(uiScene.Need<UIElement>("Grid: Player Trophy Panel"));
        buttonPierInfo = buttons.Bind(uiScene, "Button: Pier Info Tab", OnClickPierInfoTab);

        uiElementMapPin = uiScene.Need<UIElement>("Grid: MapPin");
        mapPins = new(uiElementMapPin, buttons, PreferenceKeyMPV);

        bottomStripTransitionItem = new(
            bottomStrip, XUIElementTransitionHelper.Orientation.Vertical, SlideSeconds,
            0, 0, TurnPierInfoTab, BottomStripTransOffset, 0, TurnPierInfoTab, null,
            EasingFunctions.EaseType.CircEaseIn, EasingFunctions.EaseType.CircEaseOut);
        bottomStripTransition.Clear();
        bottomStripTransition.Add(bottomStripTransitionItem);
    }

    /// <summary>The drawer opens by itself when it has to say what speaks against this raid.</summary>
    void ShowPanelsAsLeft()
    {
        bottomStripInfoPanelIsVisible = PlayerPrefsHelper.ReadBool(PreferenceKeyPIIV)
            || !squadInfoPanel.GetAreRequirementsMet() || GetHasFullPVPBarges();
        PopulatePierInfo(handleTransition: false);
        if (CanShowPierInfo() && bottomStripInfoPanelIsVisible)
            bottomStripTransition.SetOnScreen();
        else
            bottomStripTransition.SetOffScreen();

        TurnPierInfoTab();
        mapPins.ShowAsLeft();
    }

    bool CanShowPierInfo() => selectionMode != SelectionMode.ViewPlayerBase && !RBaseManager.Instance.AttackingRBase;

    float GetPierInfoPanelOffsetMax() =>
        CanShowPierInfo() && (GetHasFullPVPBarges() || IsPvP || piers.Length > 0) ? BottomStripTransOffset : 0;

    void PopulatePierInfo(bool handleTransition)
    {
        if (!CanShowPierInfo())
            return;

        bottomStripInfoPanel.Populate(GetIslandCards(), piers, GetHasFullPVPBarges());
        bottomStripInfoPanel.UpdateForBarrackChange(requirementSet, squadInfoPanel.GetRaidingSquad());
        if (!handleTransition)
            return;

        bottomStripTransitionItem.SetOnScreen(GetPierInfoPanelOffsetMax());
        if (bottomStripInfoPanelIsVisible)
            bottomStripTransition.TransitionOnScreen();
    }

    void OnClickPierInfoTab(UIControl control)
    {
        bottomStripInfoPanelIsVisible = !bottomStripInfoPanelIsVisible;
        PlayerPrefsHelper.WriteBool(PreferenceKeyPIIV, bottomStripInfoPanelIsVisible);
        if (bottomStripInfoPanelIsVisible)
            bottomStripTransition.TransitionOnScreen();
        else
            bottomStripTransition.TransitionOffScreen();

        if (!touchCameraControl.CameraUserModified)
            SetPierCamera(initialise: false);
    }

    void TurnPierInfoTab() =>
        uiScene.Need<UIElement>("Grid: Scaler").Scale = new(1, bottomStripInfoPanelIsVisible ? -1 : 1);
}
