/*
 * Fills a dialog with groups of card tiles and opens the info dialog for the one that is tapped.
 * InvokeAsync waits until the scene is loaded; InvokeDialog then turns the ids into definitions,
 * sorts them into groups and has AddGroup build a tile and a panel for each card. The panels list
 * is what the later steps work on: OnStep updates it, the closing of an info dialog refreshes it,
 * and OnShutDown empties it. A School record carries the caller's filters through to each info
 * dialog.
 */
namespace Dravon;

/// <summary>All that a boot camp or a war factory can research, each with its price or the reason why not.</summary>
public sealed class ModalTroopUpgradeDialog : ModalDialogBase
{
    /// <summary>
    /// Has to agree with the number of star columns that AddGroup sets on the grid.
    /// </summary>
    const int Columns = 3;

    readonly List<TroopPanel> panels = [];
    UIStackPanel uiStackPanel = null!;
    Action? onCloseAction;

    public static ModalTroopUpgradeDialog? FetchDialog() => Fetch<ModalTroopUpgradeDialog>("UIRoot:TroopUpgradeDialog");

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <param name="cardFilter">The first level of each card to list.</param>
    /// <param name="groups">A card goes to the first whose prefix begins its id.</param>
    public static void InvokeAsync(
        string titleKey, string promptKey, string unlockBuildingFIDPrefix, string[] cardFilter, string[] statFilter,
        (string Prefix, string NameKey)[] groups, bool showAttackTypes, Action? onClose) =>
        InvokeWhenLoaded(ModalQuitDialog.SceneGroupID, FetchDialog, dialog => dialog.Alive?.InvokeDialog(
            titleKey, promptKey, new(unlockBuildingFIDPrefix, cardFilter, statFilter, showAttackTypes),
            groups, onClose));

    protected override void BindElements()
    {
        BindCloseButton();
        uiStackPanel = Host.Need<UIStackPanel>("StackPanel: Card Groups");
    }

    protected override void OnStep()
    {
        base.OnStep();

        // The dialog of one card covers them, and a new rank is to be seen.
        if (!InStartup && !InShutdown && SceneObject.First<ModalTroopInfoDialog>() == null)
            panels.ForEach(static panel => panel.Update());
    }

    /// <summary>
    /// The panels are cleaned up while their tiles still exist. List and stack are then both
    /// emptied, or the next opening would add its groups below the old ones. The caller's action
    /// runs last.
    /// </summary>
    protected override void OnShutDown()
    {
        panels.ForEach(panel => panel.CleanUp());
        panels.Clear();
        uiStackPanel.DestroyChildElements();
        onCloseAction?.Invoke();
    }

    void InvokeDialog(
        string titleKey, string promptKey, School school, (string Prefix, string NameKey)[] groups, Action? onClose)
    {
        // Stored even if the dialog is already up, so the latest caller's action is the one that
        // runs at closing, while the content stays as it was.
        onCloseAction = onClose;
        if (IsUp)
            return;

        Host.Need<UITextBlock>("TextBlock:Title").TextManagerMessage = titleKey;
        Host.Need<UITextBlock>("TextBlock: Prompt").TextManagerMessage = promptKey;

        // Ids without a definition drop out at OfType. A card that fits no prefix gets the key -1,
        // which the loop below does not ask for, so it is not shown.
        var listed = school.CardFilter
            .Select(id => CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(id))
            .OfType<AttributeCardDefinition>()
            .ToLookup(card => Array.FindIndex(groups, group => card.FriendlyID.HasPrefix(group.Prefix)));
        // Groups keep the caller's order, and those without a card are skipped.
        foreach (var (index, group) in groups.Index().Where(group => listed.Contains(group.Index)))
            AddGroup(group.NameKey, [.. listed[index]], school);

        ShowDialog(true);
    }

    /// <summary>
    /// An empty nameKey gives a group without a header.
    /// </summary>
    void AddGroup(string nameKey, AttributeCardDefinition[] cards, School school)
    {
        var templates = MenuControllerAssets.Instance.UiPrefabs;
        var group = templates.PrefabItemGroupPanel!.Copy();
        uiStackPanel.AddChild(group.Get<UIElement>());
        group.Need<UIElement>("Button: Sort").SetShown(false);
        group.Need<UIElement>("Border: Header").SetShown(nameKey.Length > 0);
        group.Need<UITextBlock>("TextBlock: Header").Text = nameKey.Length > 0 ? TextManager.Msg(nameKey) : "";

        var grid = group.Need<UIGrid>("Grid: Items");
        grid.SetStarColumns(1, 1, 1);
        // One row for each three cards or part of three: 7 cards make 3 rows.
        grid.RowDefinitions = [.. cards.Chunk(Columns).Select(_ => new UIGridRow { Height = UIGridLength.Auto })];
        // The index fills the rows from left to right, so index 4 lands in row 1, column 1.
        foreach (var (index, card) in cards.Index())
        {
            var tile = templates.PrefabTroopCard!.Copy().Get<UIButton>()!;
            tile.Host.Name = $"Troop: {FriendlyIDs.Base(card.FriendlyID)}";
            (tile.Row, tile.Column) = Math.DivRem(index, Columns);
            grid.AddChild(tile);
            panels.Add(new(tile, card, school.UnlockBuildingFIDPrefix, panel => OnClickCard(panel, school)));
        }
    }

    /// <summary>
    /// Taps count only while the dialog is fully open. The definition is read from the panel at the
    /// tap, not captured when the tile was made.
    /// </summary>
    void OnClickCard(TroopPanel panel, School school)
    {
        if (!IsOpen)
            return;

        var payload = new ModalTroopInfoDialog.Payload
        {
            CardDef = panel.CardDef,
            UnlockBuildingFIDPrefix = school.UnlockBuildingFIDPrefix,
            CardFilter = school.CardFilter,
            StatFilter = school.StatFilter,
            ShowAttackTypes = school.ShowAttackTypes,
        };
        // All the panels are refreshed, not just the tapped one, because research begun or
        // finished on one card bears on the others of the same building.
        ModalUpgradeDialogBase.InvokeAsync(payload, () => panels.ForEach(other => other.Refresh()));
    }

    /// <summary>
    /// What stays the same for each card of one opening.
    /// </summary>
    sealed record School(
        string UnlockBuildingFIDPrefix, string[] CardFilter, string[] StatFilter, bool ShowAttackTypes);
}
