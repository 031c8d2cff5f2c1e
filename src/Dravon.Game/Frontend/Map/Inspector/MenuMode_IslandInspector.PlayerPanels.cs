namespace Dravon;

public sealed partial class MenuMode_IslandInspector
{
    /// <summary>Whose island it is, with a menu of what can be done about them.</summary>
    sealed class PlayerInfoPanel
    {
        readonly UIElement ui;
        readonly UISystemText uiSystemTextName;
        readonly XUIButton buttonMenu;
        List<(string Label, Action<UIControl>? Action)> menuOptions = [];

        public PlayerInfoPanel(UIElement root, XUIButtonSet buttons)
        {
            ui = root;
            uiSystemTextName = root.Host.Need<UISystemText>("SystemText: Name");
            buttonMenu =
                buttons.Bind(root.Host, "Button: Menu", OnClickMenu, XUIButton.StateType.AnimateImageBrightness);
        }

        /// <param name="playerID">Null for an opponent, who has no menu.</param>
        public void Show(MetaID? playerID, MetaProfilePeek peek, int visibleLeague)
        {
            menuOptions = playerID is null ? [] : [.. GetMenuOptions(playerID, peek)];
            Fill(
                $"{peek.Name}", visibleLeague < 0 ? CardValue(peek, MiscCards.League) : visibleLeague,
                $"{peek.CartelName}",
                peek.Icon, VIPManager.Instance.CrestOf(VIPInfo.PointsIn(peek.Cards ?? [])));
        }

        public void Show(MetaCard rBaseCard, int visibleLeague)
        {
            menuOptions = [];
            Fill(TextManager.Msg("ARCH_TheirResourceBase", ("<OWNER>", rBaseCard.RBaseOwnerName())), visibleLeague, "",
                -1, "");
        }

        public void Hide() => ui.SetShown(false);

        static IEnumerable<(string, Action<UIControl>?)> GetMenuOptions(MetaID playerID, MetaProfilePeek peek)
        {
            var cartel = peek.CartelUID;
            if (CartelHelpers.GetCanViewCartel(cartel))
                yield return (TextManager.Msg("CHAT_PopUpMenu_ViewCartel"),
                    _ => MenuMode_CartelView.ShowWithCartel(cartel!));
            if (CartelHelpers.GetCanInvitePlayerToCartelByCards(cartel, peek.Cards))
                yield return (TextManager.Msg("CHAT_PopUpMenu_InviteToJoinCartel"),
                    _ => MenuMode_Helpers.InviteToCartel(playerID));
            if (cartel is { Valid: true } && cartel == Profile.GetProfile().CartelUID)
            {
                yield return (TextManager.Msg("CHAT_PopUpMenu_TestBase"),
                    _ => MenuController.Instance.ShowAttackDialog(Tunables.MissionUID_remoteBaseTest, playerID));
            }
        }

        void Fill(string name, int league, string cartelName, int cartelIcon, string vipSprite)
        {
            uiSystemTextName.Text = name;
            uiSystemTextName.RowSpan = cartelName.Length > 0 ? 1 : 2;
            ui.Host.Need<UISystemText>("SystemText: Cartel").Text = cartelName;
            MenuMode_Helpers.GetLeagueIconsFromIndex(league, out var major, out var minor);
            SetSprite("Image: Avatar", major);
            SetSprite("Image: Avatar Overlay", minor);
            SetSprite(
                "Image: Cartel", cartelName.Length > 0 ? MenuMode_Helpers.GetCartelIconFromIndex(cartelIcon) : "");
            SetSprite("Image: VIP", vipSprite);
            buttonMenu.GetUIButton()!.SetShown(menuOptions.Count > 0);
            ui.SetShown(true);
        }

        void SetSprite(string name, string sprite)
        {
            var image = ui.Host.Need<UIImage>(name);
            image.SetShown(sprite.Length > 0);
            image.AtlasSprite = sprite;
        }

        void OnClickMenu(UIControl control) => ModalPopupMenuDialog.FetchDialog().Alive?.InvokeDialog(
            ScreenRoom.AreaOf(control).Center, uiSystemTextName.Text, menuOptions);
    }

    sealed class PlayerTrophyPanel(UIElement ui)
    {
        public void Show(int visibleTrophies)
        {
            ui.Host.Need<UITextBlock>("TextBlock: Trophy Amount").Text = MenuMode_Helpers.FormatNumber(visibleTrophies);
            ui.SetDrawn(true);
        }

        public void Hide() => ui.SetDrawn(false);
    }
}
