/*
 * Runs the cycle by which a building's slots are armed. InvokeDialog takes a card and claims the
 * static activeDialog, Fill reads the slots and starts the subclass's Populate, and the dialog is
 * shown only when that has ended. Clicks on panels come back through ActiveDialog to OnPanelClick,
 * where a subclass edits Slots and calls CommitToProfile. Slots is a working copy, read from the
 * card anew at each fill and after each answer. While the dialog is open, OnStep fills it again if
 * the cards have changed and no longer agree with what is shown.
 */
using IconPose = Dravon.UIHQDefencePanel.IconPose;

namespace Dravon;

/// <summary>What the dialogs that arm a building have in common: its slots, the choices, and telling the server.</summary>
public abstract class ModalBuildingDefenceDialogBase : ModalDialogBase
{
    protected const string SceneGroupID = "Dialogs";
    protected const string MechPanelName = "Button: HQ";

    const float ConsumableScale = 15;

    /// <summary>By slot.</summary>
    static readonly string[] ItemPanels =
        ["Button: Turret0", "Button: Turret1", "Button: Turret2", "Button: Turret3", MechPanelName];

    /// <summary>
    /// Set before the first fill starts, so IsInUse already holds while the panels are being made
    /// and IsOpen is still false.
    /// </summary>
    static ModalBuildingDefenceDialogBase? activeDialog;

    public Vector3 ConsumablePanelOffset = new(0, 40, 180), DialogPanelOffset = new(0, -40, 180);
    public Vector3 ConsumablePanelRotation, DialogPanelRotation, DialogPanelRotationBD;

    UIStackPanel choiceRow = null!;
    /// <summary>
    /// Kept so that a newer fill or a forced exit can stop this one before it adds panels to a row
    /// that was cleared.
    /// </summary>
    Routine? filling;
    /// <summary>
    /// What the row was last filled with. IsOutdated compares it in order, so a mere change of
    /// order also fills the row anew.
    /// </summary>
    List<DefenceChoice> choices = [];
    CardsWatch cards;

    /// <summary>The open slots: the guns' in their order, then the mech's.</summary>
    protected List<UIHQDefencePanel> DialogPanels { get; } = [];

    protected List<UIHQDefencePanel> ConsumablePanels { get; } = [];

    protected DefenceSlots Slots { get; private set; } = new(null);

    protected MetaID? BuildingCardID { get; private set; }

    protected override bool IsInUse => activeDialog == this;

    /// <summary>Research can end while the dialog is open, and raiders can empty a gun while the machine sleeps.</summary>
    bool IsOutdated => Island?.Card(BuildingCardID) is { } card
        && !(choices.SequenceEqual(ChoicesFor(card)) && Slots.AreThoseOf(card));

    protected static IslandCards? Island => MapEditorManager.Instance.EditorIslandCards(refresh: true);

    public static ModalBuildingDefenceDialogBase? ActiveDialog() => activeDialog.Alive;

    public void InvokeDialog(MetaID? buildingCardID)
    {
        // A missing card ends the call before any state is claimed, so the modal flag is not left
        // set with nothing on screen.
        if (IsUp || Island?.Card(buildingCardID) is not { } card)
            return;

        Host.Active = true;
        (activeDialog, BuildingCardID, UiDialogRoot.Modal) = (this, buildingCardID, true);
        Fill(card);
    }

    /// <summary>What was not committed is dropped.</summary>
    public override void DismissDialogI()
    {
        ShowDialog(false);
        activeDialog = null;
    }

    public abstract void OnPanelClick(UIHQDefencePanel panel);

    protected abstract Steps Populate(MetaCard card);

    protected override void BindElements()
    {
        BindCloseButton();
        choiceRow = Host.Need<UIStackPanel>("StackPanel:Content");
    }

    protected override void OnStep()
    {
        base.OnStep();
        // Tested from left to right: the watch is not asked while the dialog is shut or input is
        // blocked, and the comparison of choices and slots comes last. IsOutdated is false when
        // the card is gone, so Fill gets a card.
        if (IsOpen && MenuController.IsFreeForInput && cards.Changes() && IsOutdated)
            Fill(Island!.Card(BuildingCardID)!);
    }

    protected override void CloseForExit()
    {
        // Read before DismissDialogI, which hides the dialog. If it was still filling it had never
        // been shown, so the modal flag and the active host that InvokeDialog set are taken back
        // below.
        var hadOpened = IsOpen;
        filling?.Stop();
        DismissDialogI();
        if (hadOpened)
            return;

        ClearChoices();
        (UiDialogRoot.Modal, Host.Active) = (false, false);
    }

    protected override void OnShutDown() => ClearChoices();

    /// <summary>Opens so many slots for guns, and the mech's if the dialog has one. The others are locked.</summary>
    protected void PopulateDialogPanels(float scale, int slotCount)
    {
        DialogPanels.Clear();
        // False sorts before true and the sort is stable, so the guns keep their order and the
        // mech comes last. With two gun slots open, DialogPanels holds gun 0, gun 1 and the mech.
        foreach (var panel in Host.AllBelow<UIHQDefencePanel>().OrderBy(panel => panel.Host.Name == MechPanelName))
        {
            // The choices are panels of the same type below the same host. Their names begin with
            // "Choice:", so they give -1 and are passed over.
            var slot = Array.IndexOf(ItemPanels, panel.Host.Name);
            if (slot < 0)
                continue;

            panel.SetSelected(false);
            // With a slotCount of 2, slots 0 and 1 open and guns 2 and 3 are locked. The mech's
            // slot opens whatever the count.
            if (slot == DefenceSlots.MechSlot || slot < slotCount)
            {
                ShowInSlot(panel, Slots.Current[slot], scale);
                DialogPanels.Add(panel);
                continue;
            }

            // Assign has to come first: for an empty slot it writes the text of a vacant one,
            // which ShowLocked then replaces with the level needed.
            panel.Assign(AttributeCardDefinition.EmptySlot, default, DefenceChoice.State.Locked);
            panel.ShowLocked(AttributeCardDefinition.BroughtAt(
                $"{AttributeCardDefinition.Turrets}_{slot}", BuildingCardDefinition.Headquarters));
        }
    }

    /// <summary>A mech moves by itself; all else swings.</summary>
    protected void ShowInSlot(UIHQDefencePanel panel, string attribute, float scale) =>
        panel.Assign(attribute, new(scale, DialogPanelOffset, DialogPanelRotation, !DefenceSlots.IsMech(attribute)));

    protected void PopulateConsumablePanels(MetaCard card)
    {
        var pose = new IconPose(ConsumableScale, ConsumablePanelOffset, ConsumablePanelRotation);
        // The list is stored as it is walked, since IsOutdated later compares it with a fresh one.
        foreach (var (attribute, standing) in choices = ChoicesFor(card))
        {
            var panel = MenuControllerAssets.Instance.UiPrefabs.PrefabHQDefencePanel!.Copy(choiceRow.Host)
                .Get<UIHQDefencePanel>()!;
            panel.Host.Name = $"Choice:{FriendlyIDs.WithoutLevel(attribute)}";
            panel.Assign(attribute, pose, standing);
            ConsumablePanels.Add(panel);
        }
    }

    /// <summary>Sends the slots behind the wait dialog, and puts the building up anew as its card is then.</summary>
    /// <param name="force">Also if no slot has changed, which reloads.</param>
    /// <param name="done">Runs whatever the answer was; the slots are then those of the card.</param>
    protected void CommitToProfile(bool force, Action done)
    {
        var profile = ProfileManager.Instance;
        // Each branch below ends in Answered, which takes this wait dialog down again. Unchanged
        // slots are answered at once without a request, and a card that cannot be found counts as
        // an error.
        UIHelper.ShowServerWaitDialog(0);
        if (!force && !Slots.AttributeSlotsChanged())
            Answered(error: false);
        else if (profile.FindCard(BuildingCardID) is { } card)
            profile.RequestAttachConsumable(card.IID, [.. Slots.Current], Answered);
        else
            Answered(error: true);

        void Answered(bool error)
        {
            // Drops the edited slots for those of the card, so a refused choice falls away here.
            // It must come before done, which may read Slots to see what was kept.
            BuildAttributeSlotCache();
            MenuController.Instance.StartCoroutine(BuildingOrders.Rebuild(Island, BuildingCardID));
            UIHelper.DismissServerWaitDialog();
            if (error)
                ServerErrorHandler.ProcessServerError();
            done();
        }
    }

    /// <summary>
    /// Serves both to fill the row and to test it in IsOutdated, so a difference between two
    /// results must mean that the cards differ. Without an island the attributes held are an empty
    /// list, not null.
    /// </summary>
    static List<DefenceChoice> ChoicesFor(MetaCard card) => DefenceChoice.For(
        BuildingCardDefinition.Definition(card)!,
        (Island?.Cards(CardTypes.Attribute) ?? []).Select(attribute => attribute.FID));

    void Fill(MetaCard card)
    {
        // The old fill is stopped before the row is cleared, or it could add its panels to the new
        // one. The slots are read before the routine starts, because Populate draws the panels
        // from them.
        filling?.Stop();
        ClearChoices();
        BuildAttributeSlotCache();
        filling = MenuController.Instance.Run(PopulateAndShow(card));
    }

    Steps PopulateAndShow(MetaCard card)
    {
        yield return Wait.For(Populate(card));
        yield return Packaged.Room;
        // Only a first fill shows the dialog, once its panels are there. A refill finds it open
        // and leaves it up.
        if (!IsOpen)
            ShowDialog(true);
        UiDialogRoot.ForceUpdate();
    }

    void ClearChoices()
    {
        ConsumablePanels.Clear();
        choiceRow.DestroyChildElements();
    }

    void BuildAttributeSlotCache() => Slots = new(Island?.Card(BuildingCardID));
}
