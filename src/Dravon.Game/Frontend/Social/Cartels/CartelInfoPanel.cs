namespace Dravon;

/// <summary>One cartel in a list. A tap opens it.</summary>
public sealed class CartelInfoPanel
{
    static readonly Colour ColorDefaultBackground = Colour.FromBytes(230, 223, 201);
    static readonly Colour ColorOwnBackground = Colour.FromBytes(143, 211, 137);

    readonly XUIButton buttonAction = new();
    SceneObject goPanel = null!;
    MetaID cartelInternalID = MetaID.None;

    /// <summary>The player and the player's cartel stand out in green.</summary>
    public static Colour Background(bool own) => own ? ColorOwnBackground : ColorDefaultBackground;

    public UIButton? GetUIButton() => buttonAction.GetUIButton();

    public void CreateAndBind(UIElement parent)
    {
        goPanel = MenuControllerAssets.Instance.UiPrefabs.PrefabCartelInfoPanel!.Copy();
        parent.AddChild(goPanel.Get<UIElement>());
        buttonAction.Bind(
            goPanel.Get<UIButton>(), _ => OnClick(), XUIButton.StateType.AnimateBorderColoursTweenLesserScale);
        buttonAction.InstallEventHandlers();
    }

    public void Populate(MetaCartel cartel)
    {
        cartelInternalID = cartel.InternalID ?? MetaID.None;
        goPanel.Name = $"Cartel: {cartel.Name}";
        goPanel.Need<UIBorder>("Border: Background").Colour =
            Background(CartelHelpers.GetIsPlayerCartel(cartelInternalID));
        goPanel.Need<UISystemText>("SystemText: Name").Text = $"{cartel.Name}";
        goPanel.Need<UIImage>("Image: Icon").AtlasSprite = MenuMode_Helpers.GetCartelIconFromIndex(cartel.Icon);
        goPanel.Need<UITextBlock>("TextBlock: Type").TextManagerMessage =
            MenuMode_Helpers.GetCartelAccessibilityAsManagedText(cartel.Access);
        goPanel.Need<UITextBlock>("TextBlock: Members").Text =
            CartelHelpers.FormatMembers("CARTEL_Info_Membership", cartel.NumMembers);
        goPanel.Need<UITextBlock>("TextBlock: Trophies").Text = MenuMode_Helpers.FormatNumber(cartel.Trophies);
        goPanel.Need<UIImage>("Image: Avatar Overlay").SetDrawn(cartel.HaloCartel?.IsInTheFuture() == true);
    }

    void OnClick()
    {
        if (!cartelInternalID.Valid)
            return;

        if (ModalLeftStripDialog.IsChatWindowActive()) // the search stands on the screen of the own cartel, too
            ChatWindow.ReopenOnReturn();
        MenuMode_CartelView.ShowWithCartel(cartelInternalID);
    }
}
