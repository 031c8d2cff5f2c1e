namespace Dravon;

/// <summary>A player's row. Its menu leads to their base and their cartel.</summary>
public sealed class LeaderboardPlayerEntryItem : LeaderboardEntryItemBase
{
    [Flags]
    public enum MenuOptions { None = 0, ViewBase = 1, ViewCartel = 2 }

    MetaID profileID = MetaID.None, cartelID = MetaID.None;
    MetaUTF8String? name;

    bool IsOwn => profileID == ProfileManager.Instance.GetAnalID();

    public void Populate(MetaPersonalLBSlot player, int position, Content content, string? subtitle)
    {
        (profileID, name, cartelID) = (player.ProfileID ?? MetaID.None, player.Name, player.CartelID ?? MetaID.None);
        PopulateColours(IsOwn);
        PopulatePosition(position);
        PopulateNames(
            avatar: null, name, cartelID.Valid ? $"{player.CartelName}" : null, cartelID.Valid ? player.CartelIcon : null);
        PopulateContent(content, player.Value, subtitle);
        ButtonPanel.RemoveEventHandlers();
        ButtonMenu.GetUIButton().Alive?.SetShown(GetMenuOptions() != MenuOptions.None);
        ButtonMenu.InstallEventHandlers();
    }

    public MenuOptions GetMenuOptions() =>
        IsOwn ? MenuOptions.None
        : CartelHelpers.GetCanViewCartel(cartelID) ? MenuOptions.ViewBase | MenuOptions.ViewCartel
        : MenuOptions.ViewBase;

    protected override void OnClickMenu(UIControl control)
    {
        List<(string, Action<UIControl>?)> choices = [];
        var options = GetMenuOptions();
        if (options.HasFlag(MenuOptions.ViewBase))
            choices.Add((TextManager.Msg("CHAT_PopUpMenu_ViewBase"), OnMenuViewBase));
        if (options.HasFlag(MenuOptions.ViewCartel))
            choices.Add((TextManager.Msg("CHAT_PopUpMenu_ViewCartel"), OnMenuViewCartel));

        ModalPopupMenuDialog.FetchDialog().Alive?.InvokeDialog(
            UIUtility.CalculateRenderRect(control, uiSpace: false).Center, $"{name}", choices);
    }

    void OnMenuViewBase(UIControl control) =>
        MenuMode_IslandInspector.ShowIslandForPlayer(profileID, playerVisibleLeague: -1, playerVisibleTrophies: -1);

    void OnMenuViewCartel(UIControl control) => MenuMode_CartelView.ShowWithCartel(cartelID);
}
