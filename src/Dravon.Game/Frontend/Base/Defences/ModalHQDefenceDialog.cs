/*
 * Lets the player pick a slot of the headquarters and then a gun or mech to put there. InvokeAsync
 * loads the dialog's group and the animators, and only then opens the dialog for the headquarters'
 * card. A click on a slot selects it and filters the choices to guns or mechs; a click on a choice
 * asks for confirmation, then writes it to Slots and commits. The two are tied by
 * selectedDialogPanel, which Populate sets before the dialog is shown.
 */
namespace Dravon;

/// <summary>Arms the headquarters with guns and a mech. Each choice is sent at once, and the dialog stays open.</summary>
public sealed class ModalHQDefenceDialog : ModalBuildingDefenceDialogBase
{
    const float SlotScale = 10;

    static readonly UIHQDefencePanel.IconPose ConfirmationPose = new(10, new(0, 50, 0), new(0, 180, 0));

    UIHQDefencePanel selectedDialogPanel = null!;

    public static void InvokeAsync() => MenuController.Instance.StartCoroutine(InvokeAsyncI());

    public static ModalHQDefenceDialog? FetchDialog() => Fetch<ModalHQDefenceDialog>("UIRoot:HQDefenceDialog");

    public static MetaID? GetHQCardID() => Island?.Cards(CardTypes.Building)
        ?.FirstOrDefault(card => BuildingCardDefinition.Definition(card) is { IsHeadquarters: true })?.IID;

    public override void OnPanelClick(UIHQDefencePanel panel)
    {
        // A panel in neither list, such as a locked slot, does nothing.
        if (DialogPanels.Contains(panel))
        {
            Audio.Post("Hud/Toggle");
            OnClickDialogPanel(panel);
        }
        else if (ConsumablePanels.Contains(panel))
        {
            Audio.Post("Hud/Select");
            OnClickTurretPanel(panel.AttributeFID);
        }
    }

    protected override Steps Populate(MetaCard card)
    {
        PopulateDialogPanels(SlotScale, Island!.CountAvailableHQTurretSlots());
        yield return Packaged.Room;
        PopulateConsumablePanels(card);
        // A refill keeps the player's slot if it is still open. Otherwise the first vacant gun
        // slot is taken, or the first open panel if none is vacant. This comes after the choices
        // are made, because selecting a slot also filters them.
        var stays = IsOpen && DialogPanels.Contains(selectedDialogPanel);
        OnClickDialogPanel(stays ? selectedDialogPanel : VacantPlace().Alive ?? DialogPanels[0]);
    }

    static Steps InvokeAsyncI()
    {
        yield return Wait.For(MenuController.Instance.EnsureGroupLoaded(SceneGroupID));
        var loaded = false;
        GameAssetManager.Instance.LoadAnimators(_ => loaded = true);
        while (!loaded)
            yield return Wait.Frame;

        FetchDialog().Alive?.InvokeDialog(GetHQCardID());
    }

    static bool IsMechPanel(UIHQDefencePanel panel) => panel.Host.Name == MechPanelName;

    /// <summary>
    /// The mech's slot is left out, so an empty one is not selected by itself after a gun is
    /// placed.
    /// </summary>
    UIHQDefencePanel? VacantPlace() =>
        DialogPanels.Find(panel => !IsMechPanel(panel) && panel.AttributeFID == AttributeCardDefinition.EmptySlot);

    void OnClickDialogPanel(UIHQDefencePanel panel)
    {
        selectedDialogPanel.Alive?.SetSelected(false);
        selectedDialogPanel = panel;
        panel.SetSelected(true);
        ShowConsumablePanels(IsMechPanel(panel));
    }

    void ShowConsumablePanels(bool mechs)
    {
        foreach (var choice in ConsumablePanels)
            choice.Get<UIElement>()!.SetShown(DefenceSlots.IsMech(choice.AttributeFID) == mechs);
    }

    void OnClickTurretPanel(string attribute) => UIDefenceConfirmDialog.Show(
        attribute, Island!.Card(GetHQCardID())!, standing: selectedDialogPanel.AttributeFID, ConfirmationPose,
        confirmed =>
        {
            if (confirmed)
                OnConfirmTurretPanel(attribute);
        });

    void OnConfirmTurretPanel(string attribute)
    {
        // The mech goes behind the last open slot. Read from the card again, it is back in the last of all.
        var panel = selectedDialogPanel;
        // With two gun slots open the panels are gun 0, gun 1 and mech, so the mech gives 2 here.
        var slot = DialogPanels.IndexOf(panel);
        Slots.AssignAttributeToSlot(slot, attribute);
        // Shown before the server has answered. It also sets the panel's AttributeFID, without
        // which VacantPlace would find this same slot again.
        ShowInSlot(panel, attribute, SlotScale);
        if (!IsMechPanel(panel) && VacantPlace().Alive is { } next)
            OnClickDialogPanel(next); // or the next gun would replace this one
        // The callback works on the local panel, since selectedDialogPanel may already be the next
        // vacant slot.
        CommitToProfile(force: false, () =>
        {
            // Slots has been read from the card again by now. If the request failed, this is what
            // stood there before and the panel goes back to it; if it went through, the model is
            // left as it is.
            var kept = Slots.Current[IsMechPanel(panel) ? DefenceSlots.MechSlot : slot];
            if (kept != attribute)
                ShowInSlot(panel, kept, SlotScale);
        });
    }
}
