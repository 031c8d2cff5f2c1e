namespace Dravon;

/// <summary>The menu of what can be built. It is made anew for each opening.</summary>
public sealed class UIBuildDialog : UIBuildDialogBase
{
    /// <summary>What cannot be added is sorted behind all that can, by the level that will change that.</summary>
    const int BlockedKey = 10_000, NeverKey = 20_000, KeysPerLevel = 10;

    Routine? filling;
    CardsWatch cards;

    static UIBuildDialog? Dialog { get; set; }

    public static void Show()
    {
        Dialog = Dialog.Alive ?? InstantiateDialog(UIGame.Instance.TemplateDialogBuild!).Get<UIBuildDialog>()!;
        Dialog.Host.Active = true;
        Dialog.ShowDialog();
    }

    /// <summary>On the last tab, or on another if only that has something to add.</summary>
    public static void ShowNews()
    {
        // The badges leave out decorations, of which a player adds several in a row.
        var news = UIBuildNotificationManager.Instance;
        if (!BuildingCardDefinition.OnOffer(BuildingType).Any(building => building.CanBeAdded()))
            BuildingType = Types.FirstOrDefault(news.HasNotificationForBuildingType) ?? BuildingType;
        Show();
    }

    public static void ShowAndFocus(string buildingType, string buildingBaseID)
    {
        BuildingType = buildingType;
        Show();
        Dialog!.FocusOnPanelBaseID = buildingBaseID;
    }

    public static void Hide() => Dialog.Alive?.HideDialog();

    public static bool IsShowing() => Dialog.Alive?.IsUp == true;

    public static bool IsTransitioning() => Dialog.Alive?.Transitioning == true;

    public static UIBuildDialogBase? GetBuildDialog() => Dialog.Alive;

    public static string GetBuildingType() => BuildingType;

    public static UIButton? GetEconomyButton() => Dialog.Alive?.GetTabButton(BuildingCardDefinition.BuildingTypeEconomy);

    public static UIButton? GetDefenceButton() => Dialog.Alive?.GetTabButton(BuildingCardDefinition.BuildingTypeDefence);

    public static UIButton? GetSupportButton() => Dialog.Alive?.GetTabButton(BuildingCardDefinition.BuildingTypeSupport);

    public static UIButton? GetDecorationButton() => Dialog.Alive?.GetTabButton(BuildingCardDefinition.BuildingTypeDecoration);

    /// <summary>What can be added comes first, the cheapest before the others.</summary>
    public static List<BuildingCardDefinition> InBuildOrder(string type) =>
        [.. BuildingCardDefinition.OnOffer(type).OrderBy(BuildOrderKey).ThenBy(building => building.LevelUpCostSortKey())];

    public override void ShowDialog()
    {
        base.ShowDialog();
        ModalBottomStripDialog.GetDialog().Alive?.TransitionShow(false);
        UIBuildConfirmation.CancelPlacement();
        MapEditorManager.Instance.MapEditor.Alive?.SkipReveal();
    }

    public override void HideDialog()
    {
        if (!IsUp)
            return;

        base.HideDialog();
        UIGame.Instance.Alive?.HideSelection(); // its panel has gone as the menu opened
        ModalBottomStripDialog.GetDialog().Alive?.TransitionShow(true);
    }

    protected override void OnAwakeDialog() => MenuController.Instance.PushBackButtonDelegate(HideDialog);

    protected override void OnDestroyed() => MenuController.CachedInstance.Alive?.PopBackButtonDelegate(HideDialog);

    protected override void RefreshDialog(UIScrollViewer? activeScrollViewer)
    {
        if (GetStackPanel().Alive is not { } row)
            return;

        if (row.Children.Length > 0)
            FadeInAllPanelItems(activeScrollViewer);
        else
            filling = Run(Populate(row, InBuildOrder(BuildingType)));
    }

    /// <summary>Meanwhile a headquarters can be finished. The panels see to their own prices and obstacles.</summary>
    protected override void UpdateDialog()
    {
        if (filling is { Running: true } || !cards.Changes())
            return;

        RefreshNotifications();
        foreach (var type in Types)
            Sort(type);
    }

    protected override void TransitionFinished(bool easedIn)
    {
        if (easedIn)
            return;

        Host.Active = false;
        Destroy(Host);
    }

    static int BuildOrderKey(BuildingCardDefinition building)
    {
        if (building.GetMissingDependencies() is [_, ..] missing)
        {
            var needed = Pairs.Numbers(missing).LastOrDefault(lack => !Commodities.IsCommodity(lack.Name)).Number;
            return BlockedKey + 1 + KeysPerLevel * needed;
        }

        if (building.CountOwned() < building.BuildingLimit())
            return 0;

        return building.BuildingLimitIncreasesAtLevel() is var level and >= 1 ? BlockedKey + KeysPerLevel * level : NeverKey;
    }

    /// <summary>One panel a step: they fade in one by one anyway, and each brings a model.</summary>
    Steps Populate(UIStackPanel row, List<BuildingCardDefinition> buildings)
    {
        var template = UIGame.Instance.TemplatePanelBuild!;
        foreach (var (index, building) in buildings.Index())
        {
            var panel = template.Copy(row.Host).Get<UIBuildPanel>()!;
            panel.Host.Name = template.Name;
            panel.Def = building;
            panel.FadeDelay = index * (PanelStagger - Clock.Delta) + PanelDelay;
            panel.OnBuildClickDelegate = OnClickedBuildPanel;
            yield return Wait.Frame;
        }
    }

    void Sort(string type)
    {
        if (GetStackPanel(type).Alive is not { Children: { Length: > 0 } panels } row)
            return;

        var wanted = InBuildOrder(type);
        row.ReOrderChildren(
            [.. Enumerable.Range(0, panels.Length).OrderBy(place => wanted.IndexOf(panels[place].Get<UIBuildPanel>()!.Def!))]);
    }

    void OnClickedBuildPanel(UIBuildPanelBase panel)
    {
        if (Transitioning || MapEditorManager.Instance.EditorIslandCards(refresh: true) is not { } islandCards)
            return;

        if (PlotFor(panel, islandCards).Alive is not { } plot)
            return;

        HideDialog();
        plot.PlaceBuilding(panel.Def!);
    }
}
