namespace Dravon;

/// <summary>The screen on which the saved layouts of the home island are chosen and rearranged.</summary>
/// <remarks>Edits are only queued. Finishing sends them, and every other way out of a layout drops them.</remarks>
public sealed partial class MenuMode_LayoutEditor : MenuMode_EditorBase
{
    TimelineController cloudWipeTimelineController = null!;
    bool islandReady, saveChanges;

    /// <summary>What is being tried without having been chosen; empty for none.</summary>
    string overrideTheme = "", overrideWeather = "";

    static MapEditorManager Editor => MapEditorManager.Instance;

    static IslandManager Islands => IslandManager.Instance;

    static bool HasUnsavedChanges => Editor.LayoutEditorChangesMade > 0 || RouteCommitManager.Instance.HasRequests
        || LandscapingManager.Instance is { LandscapingRequests.Count: > 0 } or { BuildMoveRequests.Count: > 0 };

    static IslandCards EditedIsland => Editor.EditorIslandCards(refresh: true)!;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        BindScene();
        BindTopStrip(LayoutEditorRoot!.Host);
        cloudWipeTimelineController = MenuRoot!.Need<TimelineController>("TimelineController_CloudWipe");
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        (islandReady, saveChanges) = (false, false);
        base.Begin(menu, previousMode);
        UIContextPanel.Hide(showBottomStrip: false);
        ReleaseBaseEditor();
        Editor.SetMapEditorEnabled(true);
        Editor.OnOpenLayoutEditor();

        TakeOverScreen(OnAndroidBackButton);
        buttons.InstallEventHandlers();
        ClearThemeOverrides();
        ShowRBaseEditor(false);
        ShowLayoutEditor(true);
        topStripTransitionHelper.SetOffScreen();
        MenuController.ForceUIRootUpdate(ModeScene);
        menu.StartCoroutine(Open_Async());
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        UpdateTopStrip();
        if (islandReady)
            RaiseFinishedBuildings();
    }

    public override void End(MenuController menu, int nextMode)
    {
        UILayoutBuildDialog.Hide();
        Editor.OnCloseLayoutEditor();
        HandBackScreen(OnAndroidBackButton);
        buttons.RemoveEventHandlers();
    }

    public override void ProcessExit_Async(Action done)
    {
        islandReady = false;
        ShowTools(false);
        MenuController.Instance.StartCoroutine(Exit_Async(done));
    }

    public override bool ModeUsesBottomStrip() => false;

    /// <param name="transitionIn">True closes the clouds over the island, false parts them.</param>
    /// <returns>Holds until they have come to rest.</returns>
    public Wait CloudWipeTransition(bool transitionIn)
    {
        if (!transitionIn)
            MenuController.Instance.ShowSpinner(false); // touches still wait for the end
        var range = transitionIn ? "In" : "Out";
        cloudWipeTimelineController.PlayRange(range, forceUpdate: true);
        return Wait.Seconds(cloudWipeTimelineController.RangeLength(range));
    }

    /// <summary>Renews the pictures that are out of date, and leaves the given layout on show as the edited one.</summary>
    public Steps BuildLayoutsAndImages(string activeLayout)
    {
        var drawn = false;
        string[] keys = [.. IslandManager.IslandLayoutKeys().OrderBy(key => key == activeLayout)];
        Islands.BuildLayoutEditorIslandImages(
            QuadrantRoot, keys, activeLayout, MenuController.GetScreenShotCamera()!, () => drawn = true);
        yield return Wait.While(() => !drawn);

        Editor.SetEditLayout(activeLayout);
        yield return Core.WaitForEndOfFrames(SettleFrames);
    }

    protected override bool CanBeginTransitionIn() => islandReady;

    protected override void OnEndTransitionIn() => ShowLayoutChoice();

    protected override void OnBeginTransitionOut() => UILayoutBuildDialog.Hide();

    /// <summary>At home the label over a building sees to that.</summary>
    void RaiseFinishedBuildings()
    {
        foreach (var card in EditedIsland.Buildings)
        {
            if (LevelBuilder.Instance.GetGridCell(card).Alive is not { } cell
                || cell.BuildingController.Alive?.ShowsFormerLevel(card) != true)
                continue;

            cell.CreateBuilding_MapEditor(EditedIsland);
            ShowScoutView(false, updateMap: true);
        }
    }

    static Steps SyncChanges()
    {
        var (layout, sent) = (Editor.ActiveEditLayout, new ServerWait());
        yield return Wait.For(FlushEdits(IslandManager.LayoutIndexFromLayoutKey(layout), sent));
        if (!sent.Failed)
        {
            Islands.CommitLayout(layout, (sent = new ServerWait()).Done);
            yield return sent;
        }

        if (sent.Failed)
            ServerErrorHandler.ProcessServerError();
    }

    /// <summary>Sends the edits of the layout or drops them. What a failure has left unsent is dropped too.</summary>
    static Steps SettleChanges(bool save)
    {
        if (save)
            yield return Wait.For(SyncChanges());

        RouteCommitManager.Instance.ClearRequests();
        LandscapingManager.Instance.ClearRequests();
        Islands.ClearPendingLayoutRequests();
    }

    Steps Open_Async()
    {
        UIHelper.ShowServerWaitDialog();
        var validation = new ServerWait();
        Islands.ValidateLayouts(Editor.ActiveEditLayout, validation.Done);
        yield return validation;

        if (validation.Failed)
        {
            ServerErrorHandler.ProcessServerError();
        }
        else
        {
            // The pictures want the sea and the light that come with the view.
            ShowBaseEditor(true, mainMenu: false);
            yield return Wait.For(BuildLayoutsAndImages(Editor.ActiveEditLayout));
        }

        UIHelper.DismissServerWaitDialog();
        islandReady = true;
    }

    Steps Exit_Async(Action done)
    {
        yield return Wait.For(SettleChanges(saveChanges));
        done();
    }

    void ShowLayoutChoice() => UISelectLayoutDialog.Show(OnSelectLayout, IslandManager.IslandLayoutKeys());

    void OnSelectLayout(string layoutKey)
    {
        if (layoutKey.Length == 0)
        {
            saveChanges = true;
            MenuController.TransitionToMode(MenuModes.MainMenu);
            return;
        }

        (Editor.LayoutEditorEraseMode, Editor.LayoutEditorChangesMade) = (false, 0);
        Editor.SetEditLayout(layoutKey);
        MenuController.Instance.StartCoroutine(CreateIslandAndShow_Async());
    }

    Steps CreateIslandAndShow_Async()
    {
        UIHelper.ShowServerWaitDialog(0);
        ShowScoutView(false, updateMap: false);
        yield return CoverIsland();

        var built = false;
        Islands.BuildLayoutEditorIsland(
            QuadrantRoot, Editor.ActiveEditLayout, overrideTheme, overrideWeather, showPlacementResourceLabels: true,
            () => built = true);
        yield return Wait.While(() => !built);

        ShowBaseEditor(true, mainMenu: false);
        yield return Core.WaitForEndOfFrames(SettleFrames);
        yield return CloudWipeTransition(transitionIn: false);

        UIHelper.DismissServerWaitDialog();
        UILayoutBuildDialog.Show();
        RefreshTopStripButtons();
        ShowTools(true);
        islandReady = true;
    }

    Steps ReturnToSelectLayout_Async(bool save)
    {
        UIHelper.ShowServerWaitDialog();
        ShowTools(false);
        yield return CoverIsland();
        yield return Wait.For(SettleChanges(save));

        ClearThemeOverrides();
        yield return Wait.For(BuildLayoutsAndImages(Editor.ActiveEditLayout));
        yield return CloudWipeTransition(transitionIn: false);

        UIHelper.DismissServerWaitDialog();
        islandReady = true;
        ShowLayoutChoice();
    }

    Wait CoverIsland()
    {
        islandReady = false;
        ClearIslandControls();
        return CloudWipeTransition(transitionIn: true);
    }

    static void ClearIslandControls()
    {
        UILayoutBuildDialog.Hide();
        UIGame.Instance.Alive?.HideSelection();
    }

    void OnThemeChange(string view, string change)
    {
        if (change.Length > 0)
        {
            Islands.SelectLayoutTheme(EditedIsland, Editor.ActiveEditLayout, change);
            Editor.LayoutEditorChangesMade++;
        }

        var own = Islands.LayoutTheme(EditedIsland, Editor.ActiveEditLayout);
        overrideTheme = change.Length == 0 ? Tried(ThemeManager.ThemeKeyFromAttribute(view), own) : "";
        MenuController.Instance.StartCoroutine(CreateIslandAndShow_Async());
    }

    void OnWeatherChange(string view, string change)
    {
        if (change.Length > 0)
        {
            Islands.SelectLayoutWeather(EditedIsland, Editor.ActiveEditLayout, change);
            Editor.LayoutEditorChangesMade++;
        }

        var own = Islands.LayoutWeather(EditedIsland, Editor.ActiveEditLayout);
        overrideWeather = change.Length == 0 ? Tried(ThemeManager.WeatherKeyFromAttribute(view), own) : "";
        MenuController.Instance.StartCoroutine(CreateIslandAndShow_Async());
    }

    /// <summary>Who has tried others and goes back to the layout's own look is trying none.</summary>
    static string Tried(string look, string own) => look == own ? "" : look;

    void ClearThemeOverrides() => overrideTheme = overrideWeather = "";

    /// <summary>The list of layouts takes the key itself, so here one is being edited.</summary>
    void OnAndroidBackButton()
    {
        if (islandReady)
            OnClickCancel();
    }
}
