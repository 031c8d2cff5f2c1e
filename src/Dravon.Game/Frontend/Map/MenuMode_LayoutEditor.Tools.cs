using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

// The strip of tools that hangs over a layout while it is edited.
public sealed partial class MenuMode_LayoutEditor
{
    const float TopStripOffset = -180, TopStripSeconds = 0.15f;

    readonly XUIButtonSet buttons = new();
    readonly XUIElementTransitionHelper topStripTransitionHelper = new();

    XUIButton xuiButtonTopStripTab = null!, xuiButton_layoutErase = null!, xuiButton_layoutRemoveAll = null!;
    XUIButton xuiButton_layoutScoutView = null!;
    int lastLayoutEditorChangesMade;
    bool topStripPanelVisible, scoutViewEnabled, hasSecrets;

    void BindTopStrip(SceneObject root)
    {
        var strip = root.Need<UIElement>("TopStrip");
        xuiButtonTopStripTab = Bind("Button: LayoutEditorTab", () => SlideTopStrip(!topStripPanelVisible));
        xuiButton_layoutErase = Bind("Button: Erase", OnClickErase);
        xuiButton_layoutRemoveAll = Bind("Button: RemoveAll", OnClickRemoveAll);
        xuiButton_layoutScoutView =
            Bind("Button: ScoutView", () => ShowScoutView(!scoutViewEnabled, updateMap: true));
        Bind("Button: Theme", OnClickTheme);
        Bind("Button: Finish", OnClickFinish);
        Bind("Button: Cancel", OnClickCancel);

        var arrow = root.Need<UIElement>("Grid: Scaler");
        topStripTransitionHelper.Add(new(
            strip, XUIElementTransitionHelper.Orientation.Vertical, TopStripSeconds,
            TopStripOffset, 0, () => arrow.Scale = Vector2.One, 0, 0, () => arrow.Scale = new(1, -1), null,
            EaseType.CircEaseIn, EaseType.CircEaseOut));
        ShowTools(false);

        XUIButton Bind(string name, Action tool) => buttons.Bind(root, name, _ =>
        {
            if (islandReady)
                tool();
        });
    }

    void UpdateTopStrip()
    {
        topStripTransitionHelper.Update();
        if (!islandReady)
            return;

        if (lastLayoutEditorChangesMade != Editor.LayoutEditorChangesMade)
        {
            RefreshTopStripButtons();
            ShowScoutView(false, updateMap: true);
        }

        xuiButton_layoutScoutView.EnableButton(hasSecrets && UIGame.Instance.Alive?.SelectedGridCell == null);
    }

    void ShowTools(bool show)
    {
        SlideTopStrip(show);
        xuiButtonTopStripTab.GetUIButton()!.SetShown(show);
    }

    void SlideTopStrip(bool show)
    {
        topStripPanelVisible = show;
        if (show)
            topStripTransitionHelper.TransitionOnScreen();
        else
            topStripTransitionHelper.TransitionOffScreen();
    }

    void RefreshTopStripButtons()
    {
        lastLayoutEditorChangesMade = Editor.LayoutEditorChangesMade;
        hasSecrets = QuadrantRoot!.AllBelow<BuildingController>().Any(building => building.HasSecret);
        xuiButton_layoutErase.SetManagedText(Editor.LayoutEditorEraseMode ? "LAYOUT_Erase" : "LAYOUT_Erase_Off");
        xuiButton_layoutErase.SetBorderSprite(Editor.LayoutEditorEraseMode ? "Button_Red" : "Button_Blue");
        xuiButton_layoutRemoveAll.EnableButton(Editor.LayoutEditorRemovableBuildingCount() > 0);
    }

    /// <summary>Shows the island as an attacker would see it: without its mines and parked vehicles.</summary>
    /// <param name="updateMap">False when the island is about to be built anew anyway.</param>
    void ShowScoutView(bool state, bool updateMap)
    {
        var changed = scoutViewEnabled != state;
        scoutViewEnabled = state;
        xuiButton_layoutScoutView.SetText(TextManager.Msg(state ? "LAYOUT_ScoutViewOn" : "LAYOUT_ScoutViewOff"));
        if (!changed || !updateMap)
            return;

        foreach (var building in QuadrantRoot!.AllBelow<BuildingController>())
            building.ShowForScoutView(!state);
    }

    void OnClickErase()
    {
        Editor.LayoutEditorEraseMode = !Editor.LayoutEditorEraseMode;
        RefreshTopStripButtons();
        ShowScoutView(false, updateMap: true);
    }

    void OnClickRemoveAll() => MenuMode_Helpers.AskToConfirm(
        "LAYOUT_RemoveAll", "LAYOUT_RemoveAll_Prompt", "LAYOUT_RemoveAllOkay_Button", "LAYOUT_RemoveAllCancel_Button",
        RemoveAllBuildings);

    void RemoveAllBuildings()
    {
        UIGame.Instance.HideSelection();
        Editor.LayoutEditorRemoveAllBuildings();
    }

    void OnClickTheme()
    {
        // The tray's models would be drawn over the dialog. Every way out of it brings a new tray.
        ClearIslandControls();
        UICustomiseIslandDialog.Show(OnThemeChange, OnWeatherChange);
    }

    void OnClickFinish()
    {
        if (Editor.EditingActiveLayout && !EditedIsland.LayoutValid())
        {
            MenuMode_Helpers.ShowNotice(
                "LAYOUT_CannotSaveActive_Title", "LAYOUT_CannotSaveActive_Message", "LAYOUT_CannotSaveActive_Button");
            return;
        }

        var isTrying = overrideTheme.Length + overrideWeather.Length > 0;
        MenuMode_Helpers.AskToConfirm(
            "LAYOUT_ExitAndSaveChanges_Title",
            isTrying ? "LAYOUT_ExitAndSaveChanges_MessageTried" : "LAYOUT_ExitAndSaveChanges_Message",
            "LAYOUT_ExitAndSaveChanges_Button2", "LAYOUT_ExitAndSaveChanges_Button",
            () => MenuController.Instance.StartCoroutine(ReturnToSelectLayout_Async(save: true)));
    }

    void OnClickCancel()
    {
        if (!HasUnsavedChanges)
        {
            Drop();
            return;
        }

        MenuMode_Helpers.ShowMessage(
            "LAYOUT_CancelChanges_Title", TextManager.Msg("LAYOUT_CancelChanges_Message"), "LAYOUT_CancelChanges_Button",
            Drop, onClose: null, grave: true);

        void Drop() => MenuController.Instance.StartCoroutine(ReturnToSelectLayout_Async(save: false));
    }
}
