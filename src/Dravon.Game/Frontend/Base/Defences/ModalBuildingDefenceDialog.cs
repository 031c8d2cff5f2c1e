namespace Dravon;

/// <summary>Loads and reloads one gun, garage or minefield.</summary>
public sealed class ModalBuildingDefenceDialog : ModalBuildingDefenceDialogBase
{
    const int Slot = 0;
    const float SlotScale = 25;

    public UITextBlock TextBlockDescription = null!, TextBlockAlert = null!, TextBlockTitle = null!;
    public UITextBlock TextBlockAmmoAmount = null!;
    public UIBorder UpgradeBorder = null!;
    public UIVariableDecorator DecoratorATK = null!, DecoratorHP = null!;
    public UIGrid AmmoGrid = null!, AtkGrid = null!;
    public UIImage AmmoBarImage = null!;

    readonly XUIPurchaseButton buttonPurchase = new();
    UIHQDefencePanel? selectedConsumablePanel;
    bool isPartialReloadType;

    public static void InvokeAsync(MetaID cardID) =>
        InvokeWhenLoaded(SceneGroupID, FetchDialog, dialog => dialog.Alive?.InvokeDialog(cardID));

    public static ModalBuildingDefenceDialog? FetchDialog() =>
        Fetch<ModalBuildingDefenceDialog>("UIRoot:BuildingDefenceDialog");

    public override void OnPanelClick(UIHQDefencePanel panel)
    {
        if (!ConsumablePanels.Contains(panel) || panel == selectedConsumablePanel)
            return;

        Audio.Post("Hud/Select");
        OnClickConsumablePanel(panel);
    }

    protected override void BindElements()
    {
        buttonPurchase.Bind(Host.Need<UIButton>("Button: Purchase"), _ => CommitToProfile(force: true, DismissDialogI));
        Buttons.Add(buttonPurchase.GetButton());
        base.BindElements();
    }

    protected override Steps Populate(MetaCard card)
    {
        var isReloadType = card.BuildingIsReloadType();
        isPartialReloadType = card.BuildingIsPartialReloadType();
        PopulateDialogPanels(SlotScale, slotCount: 1);
        yield return Packaged.Room;
        PopulateConsumablePanels(card);
        yield return Packaged.Room;
        Host.Need<UIGrid>("Grid: Turrets").SetShown(ConsumablePanels.Count > 1);
        var equipped = ConsumablePanels.Find(panel => panel.AttributeFID == card.AssignedFIDs?.FirstOrDefault());
        if ((equipped.Alive ?? ConsumablePanels.FirstOrDefault()).Alive is { } first)
            OnClickConsumablePanel(first);

        var ammo = card.AssignedAmmo();
        AmmoGrid.SetShown(isReloadType);
        AtkGrid.SetShown(!isReloadType);
        AmmoBarImage.FillAmount = (float)ammo / BuildingAmmo.Full;
        TextBlockAmmoAmount.Text = MenuMode_Helpers.FormatLabelled(
            TextManager.Msg("DEFENCES_Ammo"), MenuMode_Helpers.FormatPercentage(ammo));
        TextBlockTitle.Text = TextManager.Msg(isReloadType ? "DEFENCES_BuildingTitleReload" : "DEFENCES_BuildingTitle");
    }

    void OnClickConsumablePanel(UIHQDefencePanel panel)
    {
        selectedConsumablePanel.Alive?.SetSelected(false);
        selectedConsumablePanel = panel;
        panel.SetSelected(true);

        var id = panel.AttributeFID;
        var (attribute, building) = (DefenceChoice.Definition(id)!, Island!.Card(BuildingCardID)!);
        DialogPanels[Slot].Assign(id, new(SlotScale, DialogPanelOffset, DialogPanelRotationBD));
        if (isPartialReloadType && BuildingCardDefinition.Definition(building) is { } gun)
            DialogPanels[Slot].ShowLevel(gun.Level); // its ammunition has a level of its own
        TextBlockDescription.Text = attribute.CardDesc();
        DecoratorATK.ShowAttack(attribute.GetDamagePerSecond(), attribute.GetAttackType());
        DecoratorHP.ShowHitPoints("TROOPS_Info_Stat_HitPoints", attribute.GetHitPoints(building));
        if (panel.Locked)
        {
            var why = attribute.UpgradeAlertText(MetaCard.WarFactoryPrefix, held: true);
            Refuse(attribute, "DEFENCES_Equip", why);
            return;
        }

        var equipped = Slots.AssignedToProfile(Slot, id);
        var (loaded, ammoLeft) = isPartialReloadType ? (Slots.HasFullAmmo(Slot), Slots.Ammo(Slot)) : (Slots.HasAmmo(Slot), 0);
        if (equipped && loaded)
        {
            var (heading, alert) = isPartialReloadType
                ? ("DEFENCES_Reload", "DEFENCES_FullyLoaded")
                : ("DEFENCES_Equip", "DEFENCES_AlreadyEquipped");
            Refuse(attribute, heading, TextManager.Msg(alert));
            return;
        }

        Slots.AssignAttributeToSlot(Slot, id);
        buttonPurchase.ShowLoadPrice(attribute, ammoLeft, equipped ? "DEFENCES_Reload" : "DEFENCES_Equip");
        buttonPurchase.EnableButton(true);
        var lost = equipped || !Slots.HasAmmo(Slot) ? null : DefenceChoice.Definition(Slots.InProfile(Slot));
        ShowAlert(lost == null ? null : TextManager.Msg("DEFENCES_Replaces", ("<NAME>", lost.CardTitle())));
    }

    /// <summary>Shows what a whole load costs, and why it cannot be bought now.</summary>
    void Refuse(AttributeCardDefinition attribute, string heading, string why)
    {
        buttonPurchase.ShowLoadPrice(attribute, ammoLeft: 0, heading);
        buttonPurchase.EnableButton(false);
        ShowAlert(why);
    }

    void ShowAlert(string? alert)
    {
        UpgradeBorder.SetShown(alert != null);
        TextBlockAlert.Text = alert ?? "";
    }
}
