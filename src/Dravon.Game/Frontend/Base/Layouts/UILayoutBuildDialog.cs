namespace Dravon;

/// <summary>The layout editor's tray of buildings that stand nowhere.</summary>
public sealed class UILayoutBuildDialog : UIBuildDialogBase
{
    /// <summary>No finger moves so far, so none starts to scroll.</summary>
    const float LockedTolerance = 10_000;

    UITextBlock textBlockEmptyPanel = null!;
    UIButton buttonDebugTypeToggle = null!;
    bool showAllTypes, hiding;
    CardsWatch cards;

    /// <summary>Null while the tray may scroll.</summary>
    float? oldScrollTolerance;

    static UILayoutBuildDialog? Dialog { get; set; }

    static IslandCards? Island => MapEditorManager.Instance.EditorIslandCards(refresh: true);

    UIRoot Root => Get<UIRoot>()!;

    IEnumerable<UILayoutBuildPanel> Panels =>
        (GetStackPanel().Alive?.Children ?? []).Select(child => child.Get<UILayoutBuildPanel>()!);

    /// <summary>Does nothing to a tray that is open.</summary>
    public static void Show()
    {
        if (Dialog.Alive is { Host.Active: false } stale)
            DestroyNow(stale.Host);
        if (Dialog.Alive is { hiding: false })
            return;

        Dialog = Dialog.Alive
            ?? InstantiateDialog(UIGame.Instance.TemplateDialogLayoutBuild!).Get<UILayoutBuildDialog>()!;
        Dialog.ShowDialog();
    }

    public static void Hide() => Dialog.Alive?.HideDialog();

    /// <returns>Null also while it is on its way out for good.</returns>
    public static UIBuildDialogBase? GetBuildDialog() => Dialog.Alive is { hiding: false } tray ? tray : null;

    public static void AddNewCard(MetaCard card) => AddNewCards([card]);

    public static void AddNewCards(List<MetaCard> cards) => Dialog.Alive?.AddPanelsForNewCards(cards);

    /// <summary>Keeps the finger that carries a building from scrolling the tray.</summary>
    public static void LockScroll()
    {
        if (Dialog.Alive is not { } tray)
            return;

        tray.oldScrollTolerance ??= tray.Root.ScrollTolerance;
        tray.Root.ScrollTolerance = LockedTolerance;
    }

    public static void UnlockScroll()
    {
        if (Dialog.Alive is { oldScrollTolerance: { } tolerance } tray)
            (tray.Root.ScrollTolerance, tray.oldScrollTolerance) = (tolerance, null);
    }

    public override void ShowDialog()
    {
        (showAllTypes, hiding) = (false, false);
        base.ShowDialog();
        UnlockScroll();
    }

    public override void HideDialog()
    {
        if (hiding)
            return;

        base.HideDialog();
        hiding = true;
    }

    /// <summary>Offers a list of every kind of building, for looking at their panels.</summary>
    public void ShowButtonDebugTypeToggle(bool active) => buttonDebugTypeToggle.SetShown(active);

    protected override void OnAwakeDialog()
    {
        textBlockEmptyPanel = Host.Need<UITextBlock>("TextBlock:Empty");
        buttonDebugTypeToggle = Host.Need<UIButton>("Button:DebugTypeToggle");
        buttonDebugTypeToggle.OnReleaseEvent += OnDebugTypeToggle;
        ShowButtonDebugTypeToggle(false);
    }

    /// <summary>A building that waits here can reach its next level, and is then another than its entry says.</summary>
    protected override void UpdateDialog()
    {
        if (cards.Changes()
            && Panels.Any(panel => panel.CardIDs.Exists(id => BuildingCardDefinition.Definition(Island?.Card(id)) != panel.Def)))
        {
            Refresh();
        }
    }

    protected override void RefreshDialog(UIScrollViewer? activeScrollViewer)
    {
        GetStackPanel().Alive?.DestroyChildElements();
        var entries = showAllTypes ? GenerateItemsAllTypes() : GenerateItems(Island?.Buildings ?? []);
        foreach (var entry in entries.OrderBy(entry => entry.Definition.GenericSortKey(), StringComparer.InvariantCulture))
            CreateNewBuildPanelItem(entry, fadeIndex: 0);
        RefreshEmptyPanelMessage();
    }

    protected override void TransitionFinished(bool easedIn)
    {
        // It also slides away for the context panel, and comes back from there.
        if (easedIn || !hiding)
            return;

        Host.Active = false;
        Destroy(Host);
    }

    /// <summary>The waiting ones among the cards. Those of one kind, level and boost share an entry.</summary>
    static IEnumerable<LayoutBuildingEntry> GenerateItems(IEnumerable<MetaCard> cards) =>
        from card in cards
        let definition = BuildingCardDefinition.Definition(card)
        where card.GetRemoved() && IsListed(definition)
        group card.IID by (Definition: definition, card.FID, Boost: card.BoostSuffix()) into kind
        select new LayoutBuildingEntry(kind.Key.FID + kind.Key.Boost, kind.Key.Definition, kind.Key.Boost, [.. kind]);

    static IEnumerable<LayoutBuildingEntry> GenerateItemsAllTypes() => CardDefinitionManager.Instance
        .CardDefinitions<BuildingCardDefinition>()
        .Where(IsListed)
        .Select(definition => new LayoutBuildingEntry("", definition, "", []));

    static bool IsListed(BuildingCardDefinition? definition) =>
        definition is { Repositionable: true } && definition.CanDisplayInBuildPanel();

    void AddPanelsForNewCards(List<MetaCard> cards)
    {
        // It may come back out of sight, where the player would think it lost.
        if (cards is [var only])
            FocusOnPanelBaseID = BuildingCardDefinition.Definition(only)?.BaseID ?? "";

        var made = 0;
        foreach (var entry in GenerateItems(cards))
        {
            if (Panels.FirstOrDefault(panel => panel.SlotID == entry.SlotID).Alive is { } known)
                known.Refill(entry.CardIDs);
            else
                CreateNewBuildPanelItem(entry, made++);
        }

        RefreshEmptyPanelMessage();
    }

    void CreateNewBuildPanelItem(LayoutBuildingEntry entry, int fadeIndex)
    {
        var template = UIGame.Instance.TemplatePanelLayoutBuild!;
        var panel = template.Copy(GetStackPanel()!.Host).Get<UILayoutBuildPanel>()!;
        panel.Host.Name = template.Name;
        (panel.SlotID, panel.Def, panel.Boost) = (entry.SlotID, entry.Definition, entry.Boost);
        panel.CardIDs.AddRange(entry.CardIDs);
        panel.FadeDelay = fadeIndex * PanelStagger + PanelDelay;
        panel.OnDragAllowed = () => !UIGame.Instance.IsInLayoutRelocateMode();
        (panel.OnDragStarted, panel.OnDragFinished) = (LockScroll, UnlockScroll);
        panel.OnDraggedOffPanel = OnDraggedOffPanel;
    }

    void OnDraggedOffPanel(UILayoutBuildPanel panel)
    {
        if (Transitioning)
            return;

        Audio.Post("Hud/Select", panel.Host);
        if (panel.CardIDs is not [var id, ..] || Island is not { } island
            || island.CardFromMetaID(CardTypes.Building, id) is not { } card
            || PlotFor(panel, island).Alive is not { } plot)
            return;

        LockScroll();
        panel.TakeFirst(whenGone: () => RemovePanelAndSlideRemaining(panel));
        MapEditorManager.Instance.LayoutEditorPlaceBuilding(card, plot.Location);
    }

    /// <summary>The later panels stay where they are on the screen, and find their new places by themselves.</summary>
    void RemovePanelAndSlideRemaining(UILayoutBuildPanel layoutPanel)
    {
        foreach (var later in Panels.SkipWhile(panel => panel != layoutPanel).Skip(1))
        {
            var button = later.GetUIButton()!;
            button.Offset += new Vector2(button.DesiredSize.Width / UIUtility.AdjustForDefinition(1f), 0);
        }

        GetStackPanel()!.DestroyChild(layoutPanel.GetUIButton());
        RefreshEmptyPanelMessage();
    }

    void RefreshEmptyPanelMessage() => textBlockEmptyPanel.SetShown(!Panels.Any());

    void OnDebugTypeToggle(UIControl control)
    {
        showAllTypes = !showAllTypes;
        control.Host.Need<UITextBlock>("TextBlock").Text = showAllTypes ? "All" : "Removed";
        Refresh();
    }

    sealed record LayoutBuildingEntry(string SlotID, BuildingCardDefinition Definition, string Boost, MetaID[] CardIDs);
}
