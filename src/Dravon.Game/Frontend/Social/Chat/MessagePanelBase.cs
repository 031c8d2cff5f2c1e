/*
 * Gives chat rows their shared look and menu. Create picks the row class by the kind of message;
 * Bind finds the controls, Populate fills them from ChatMessage, and Modify swaps the message and
 * populates again. Derived rows call the base version of Bind and Populate first and then add
 * their own. Cropping is spread over frames: ShowCropped sets the text and a flag, and Update
 * measures once the layout has settled. GetMenuOptions decides both whether the menu button is
 * drawn and which entries the menu lists.
 */
using MenuEntry = (string Label, System.Action<Dravon.UIControl>? Action);

namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>The row of a line that somebody wrote: who it was, and what can be done about them.</summary>
    public abstract class MessagePanelBase(PageChatBase parentObject, MetaChatMessage message)
        : PanelBase(message.InternalID ?? MetaID.None, TimeOf(message))
    {
        /// <summary>
        /// Powers of two, so that options can be combined: Reply 128, CopyToClipboard 64 and
        /// ViewBase 1 make 193, and Mute adds 8 for 201. HasFlag is true for None on any value, so
        /// None must not get an entry in the menu table.
        /// </summary>
        [Flags]
        public enum MenuOptions
        {
            None = 0,
            ViewBase = 1,
            InviteToJoinCartel = 2,
            TestPVPSafehouse = 4,
            Mute = 8,
            ViewCartel = 16,
            BanPlayer = 32,
            CopyToClipboard = 64,
            Reply = 128,
        }

        static readonly Colour ColourDefaultBackground = Colour.FromBytes(244, 244, 225);
        static readonly Colour ColourDefaultBackgroundVIP = Colour.FromBytes(244, 204, 91);
        static readonly Colour ColourDefaultBackgroundQOR = Colour.FromBytes(254, 180, 98);
        static readonly Colour ColourDefaultBackgroundMod = Colour.FromBytes(6, 136, 194);
        static readonly Colour ColourDefaultText = Colour.FromBytes(54, 48, 36);
        static readonly Colour ColourDefaultTextMessage = Colour.Black;
        /// <summary>
        /// Each number is both sent to the server as the length and appended to a text key, so a
        /// new one needs a text for each type of ban.
        /// </summary>
        static readonly int[] BanDays = [1, 3, 7];

        UITextBlock uiTextBlockType = null!;
        XUIButton buttonMenu = null!;
        /// <summary>
        /// The first means that a new text still waits to be measured, the second that the text is
        /// cut off and a tap may open it.
        /// </summary>
        bool handleMessageCropping, messageCanBeExpanded;

        protected PageChatBase ParentObject => parentObject;

        protected MetaChatMessage ChatMessage { get; private set; } = message;

        /// <summary>
        /// The first match wins: a moderator who is also a VIP gets the moderator's colour.
        /// </summary>
        protected Colour AuthorBackground => ChatMessage switch
        {
            { IsQORMember: true } => ColourDefaultBackgroundQOR,
            { IsChatModerator: true } => ColourDefaultBackgroundMod,
            { IsVIPMember: true } => ColourDefaultBackgroundVIP,
            _ => ColourDefaultBackground,
        };

        Vector2 MenuPosition => ScreenRoom.AreaOf(buttonMenu.GetUIButton()!).Center;

        /// <returns>Null for a kind that has no row, and for a request whose numbers cannot be read.</returns>
        public static MessagePanelBase? Create(PageChatBase parentObject, MetaChatMessage chatMessage) =>
            chatMessage.MsgType switch
            {
                MetaChatType.NewGlobal or MetaChatType.NewCartel
                    when chatMessage.TextOrEmpty(0) != ChatKeys.TroopRequest =>
                    new MessagePanelText(parentObject, chatMessage),
                MetaChatType.NewGlobal or MetaChatType.NewCartel
                    when TroopRequestLine.Read(chatMessage) is { } request =>
                    new MessagePanelDonateTroops(parentObject, chatMessage, request),
                MetaChatType.CartelJoinRequest when FetchXP(chatMessage) != null =>
                    new MessagePanelJoinRequest(parentObject, chatMessage),
                _ => null,
            };

        /// <summary>
        /// Either half may be empty, and Trim then removes the joining space. A VIP of Unknown rank
        /// yields the VIP text alone; with neither the result is empty, and Populate hides the
        /// block.
        /// </summary>
        public static string GetTypeText(bool isVIP, MetaCartelRank cartelRank)
        {
            var vip = isVIP ? TextManager.Msg("VIPNAME") : "";
            var rank = cartelRank == MetaCartelRank.Unknown ? "" : MenuMode_Helpers.GetCartelRankAsText(cartelRank);
            return $"{vip} {rank}".Trim();
        }

        public static MenuOptions GetMenuOptions(MetaChatMessage line)
        {
            // With no options on the player's own line, the menu button is not drawn and a long
            // press starts no reply.
            if (IsPlayer(line.AuthorID))
                return MenuOptions.None;

            // Both are false for a join request, which is therefore left with Reply, ViewBase,
            // CopyToClipboard and perhaps ViewCartel.
            var (global, inCartel) = (line.MsgType == MetaChatType.NewGlobal, line.MsgType == MetaChatType.NewCartel);
            var options = MenuOptions.Reply | MenuOptions.ViewBase | MenuOptions.CopyToClipboard;
            if (global)
                options |= MenuOptions.Mute;
            if (global && CartelHelpers.GetCanInvitePlayerToCartelByXP(line.CartelID, line.XP))
                options |= MenuOptions.InviteToJoinCartel;
            if (inCartel && !ChatCartelManager.Instance.GetHasPlayerKickedOrLeftCartelMessage(line.AuthorID))
                options |= MenuOptions.TestPVPSafehouse;
            if (CartelHelpers.GetCanViewCartel(line.CartelID))
                options |= MenuOptions.ViewCartel;
            // The "or" belongs to the pattern, not to the whole condition: testers as well as
            // administrators need a global or cartel line. A null profile matches neither.
            if ((global || inCartel) && Profile.GetProfile() is { IsAdministrator: true } or { IsTester: true })
                options |= MenuOptions.BanPlayer;
            return options;
        }

        public override void Update()
        {
            base.Update();
            var text = UiSystemTextMessage;
            // The height counts only after layout has run on the new text. Until then, and for a
            // height of zero, NaN or infinity, the flag stays set and the next frame tries again.
            if (!handleMessageCropping || text.MeasureDirty || text.ArrangeDirty
                || text.RenderSize.Height is not (> 0 and < float.PositiveInfinity))
                return;

            handleMessageCropping = false;
            // Dividing by the scalar brings the rendered height to the units of the limit: at a
            // scalar of 2, a rendered 300 is compared as 150. A text exactly as tall as the limit
            // stays whole.
            Crop(text.RenderSize.Height / UIManager.DefinitionScalar > Tunables.ChatMaximumMessageTextHeight);
        }

        public override void Modify(MetaChatMessage chatMessage)
        {
            // Replaced before Populate, which reads it. The id and time handed to PanelBase at
            // construction are not touched here.
            ChatMessage = chatMessage;
            Populate();
        }

        protected override void Bind()
        {
            base.Bind();
            uiTextBlockType = GoPanel.Need<UITextBlock>("TextBlock: Type");
            buttonMenu = BindButton(GoPanel, "Button: Menu", OnClickMenu, XUIButton.StateType.AnimateImageBrightness);
            // One button serves two gestures: a tap opens a cropped text, a long press starts a
            // reply.
            BindButton(GoPanel, "Button: Panel", OnClickPanel, XUIButton.StateType.AnimateSizeTween)
                .SetLongEventHandler(OnLongClickPanel);
        }

        protected override void Populate()
        {
            var line = ChatMessage;
            UiSystemTextName.Text = FetchName();
            PopulateStanding(line);

            var inCartel = line.MsgType == MetaChatType.NewCartel;
            // Rank is shown only in cartel lines; elsewhere Unknown makes GetTypeText leave it
            // out.
            uiTextBlockType.Text = GetTypeText(line.IsVIPMember, inCartel ? line.Rank : MetaCartelRank.Unknown);
            uiTextBlockType.SetShown(uiTextBlockType.Text.Length > 0);

            // Lines of the cartel's own chat do not repeat its name. An empty name, whether for
            // that reason or because the author has none, hides the whole dock.
            var cartelName = inCartel ? "" : line.CartelName?.Text ?? "";
            GoPanel.Need<UIElement>("DockPanel: Cartel").SetShown(cartelName.Length > 0);
            if (cartelName.Length > 0)
            {
                GoPanel.Need<UISystemText>("SystemText: Cartel").Text = cartelName;
                GoPanel.Need<UIImage>("Image: Cartel").AtlasSprite =
                    MenuMode_Helpers.GetCartelIconFromIndex(line.CartelIcon);
            }

            buttonMenu.GetUIButton()!.SetDrawn(GetMenuOptions(line) != MenuOptions.None);
            // Puts back the usual colours, so a derived row that wants others must set them after
            // base.Populate.
            SetTextColours(null);
        }

        /// <param name="colour">Null for the usual ones.</param>
        protected void SetTextColours(Colour? colour)
        {
            UiSystemTextName.FontColour = UiTextBlockTime.FontColour = uiTextBlockType.FontColour =
                colour ?? ColourDefaultText;
            UiSystemTextMessage.FontColour = colour ?? ColourDefaultTextMessage;
        }

        /// <summary>If the text turns out too tall, it is cut off until the player taps it.</summary>
        protected void ShowCropped(string text)
        {
            UiSystemTextMessage.Text = text;
            // A height left from an earlier crop has to go first. Otherwise the new text would be
            // measured at exactly the limit and not be found too tall.
            Crop(false);
            UiSystemTextMessage.InvalidateMeasure();
            handleMessageCropping = true;
        }

        static bool IsJoinRequest(MetaChatMessage line) => line.MsgType == MetaChatType.CartelJoinRequest;

        /// <summary>
        /// A join request carries its XP as text in string 4, other kinds in a field. "1200" gives
        /// 1200; text that is no number gives null, for which Create makes no row and
        /// PopulateStanding counts 0.
        /// </summary>
        static int? FetchXP(MetaChatMessage line) =>
            !IsJoinRequest(line) ? line.XP : int.TryParse(line.TextOrEmpty(4), out var xp) ? xp : null;

        static void LeaveFor(Action screen)
        {
            // Comes before the change of screen, so that the tab is stored while it is still the
            // one the player is leaving.
            ChatWindow.ReopenOnReturn();
            screen();
        }

        /// <summary>
        /// A join request carries the name of the one who asks in string 0; a missing name on other
        /// lines becomes an empty text.
        /// </summary>
        string FetchName() => IsJoinRequest(ChatMessage) ? ChatMessage.TextOrEmpty(0) : ChatMessage.Name?.Text ?? "";

        void PopulateStanding(MetaChatMessage line)
        {
            // Badge and avatar take turns: staff and moderators show the badge, everybody else the
            // league icons. The sprites are set either way.
            var official = line.IsQORMember || line.IsChatModerator;
            GoPanel.Need<UIElement>("Image: Badge").SetDrawn(official);
            GoPanel.Need<UIElement>("Grid: Avatar").SetDrawn(!official);
            MenuMode_Helpers.GetLeagueIconsFromIndex(line.League, out var major, out var minor);
            GoPanel.Need<UIImage>("Image: Avatar").AtlasSprite = major;
            GoPanel.Need<UIImage>("Image: Avatar Overlay").AtlasSprite = minor;

            var (vip, crest) = (GoPanel.Need<UIImage>("Image: VIP"), VIPManager.Instance.CrestOf(line.VIPPoints));
            // An empty crest name stands for no crest, and hides the image.
            vip.SetShown(crest.Length > 0);
            vip.AtlasSprite = crest;
            GoPanel.Need<UITextBlock>("TextBlock: XP Level").Text =
                MenuMode_Helpers.FormatNumber(MenuMode_Helpers.GetXPProgressAsLevel(FetchXP(line) ?? 0));
        }

        void Crop(bool cropped)
        {
            // NaN lifts the fixed height, so that the text takes the room it needs.
            UiSystemTextMessage.Height = cropped ? Tunables.ChatMaximumMessageTextHeight : float.NaN;
            // The parent does the clipping, since the text itself is what gets shortened. Setting
            // both flags together means that a tap can open a row exactly when it is cropped.
            UiSystemTextMessage.Parent!.ClipContents = messageCanBeExpanded = cropped;
        }

        void OnClickPanel(UIControl control)
        {
            // Opening lasts until ShowCropped runs again, for example when a text row is populated
            // anew.
            if (messageCanBeExpanded)
                Crop(false);
        }

        void OnLongClickPanel(UIControl control)
        {
            if (GetMenuOptions(ChatMessage).HasFlag(MenuOptions.Reply))
                OnMenuReply();
        }

        void OnClickMenu(UIControl control)
        {
            // The row may show another line by the time the player has chosen.
            var (line, name, text) = (ChatMessage, FetchName(), UiSystemTextMessage.Text);
            var (author, position) = (line.AuthorID, MenuPosition);
            (MenuOptions Option, string Key, Action Run)[] entries =
            [
                (MenuOptions.Reply, "CHAT_PopUpMenu_Reply", OnMenuReply),
                (MenuOptions.ViewBase, "CHAT_PopUpMenu_ViewBase",
                    () => LeaveFor(() => MenuMode_IslandInspector.ShowIslandForPlayer(author, -1, -1))),
                (MenuOptions.InviteToJoinCartel, "CHAT_PopUpMenu_InviteToJoinCartel",
                    () => MenuMode_Helpers.InviteToCartel(author)),
                (MenuOptions.TestPVPSafehouse, "CHAT_PopUpMenu_TestBase",
                    () => MenuController.Instance.ShowAttackDialog(Tunables.MissionUID_remoteBaseTest, author)),
                (MenuOptions.Mute, "CHAT_PopUpMenu_MutePlayer", OnMenuMutePlayer),
                (MenuOptions.ViewCartel, "CHAT_PopUpMenu_ViewCartel",
                    () => LeaveFor(() => MenuMode_CartelView.ShowWithCartel(line.CartelID!))),
                (MenuOptions.BanPlayer, "CHAT_PopupMenu_Ban",
                    () => MenuController.Instance.StartCoroutine(ShowBanPlayerDialogAsync(position))),
                (MenuOptions.CopyToClipboard, "CHAT_PopUpMenu_CopyToClipboard", () => QORClipboard.SetClipboard(text)),
            ];

            // Worked out again at the click, since cartel membership or rights may differ from
            // when the row was filled. The menu follows the order of the table above, not that of
            // the enum values.
            var options = GetMenuOptions(line);
            List<MenuEntry> menu = [];
            foreach (var entry in entries.Where(entry => options.HasFlag(entry.Option)))
                menu.Add((TextManager.Msg(entry.Key), _ => entry.Run()));
            ModalPopupMenuDialog.FetchDialog().Alive?.InvokeDialog(position, name, menu);
        }

        /// <summary>
        /// The space at the end separates the name from what the player types next.
        /// </summary>
        void OnMenuReply() => parentObject.StartNewMessage(
            TextManager.Msg("CHAT_PopUpMenu_Reply_MsgTemplate", ("<NAME>", FetchName())) + " ");

        void OnMenuMutePlayer() => MenuMode_Helpers.ShowMessage(
            "CHAT_MUTE_Title", TextManager.Msg("CHAT_MUTE_Prompt"), "CHAT_MUTE_ButtonText",
            () => ChatGlobalMessagePool.Instance.MutePlayer(ChatMessage.AuthorID, FetchName()), onClose: null);

        Steps ShowBanPlayerDialogAsync(Vector2 position)
        {
            // The ban list uses the same popup dialog as the menu that led here, so that one is
            // dismissed first, and the loop waits frame by frame until no modal is active.
            ModalPopupMenuDialog.ForceDismissDialog();
            while (UIRoot.IsModalActive())
                yield return null;

            // With three lengths, a tester gets three chat bans; an administrator gets six
            // entries, the chat bans first and then the profile bans.
            var menu = Entries("CHAT_PopupMenu_ChatBan", BanType.Chat);
            if (Profile.GetProfile() is { IsAdministrator: true })
                menu = menu.Concat(Entries("CHAT_PopupMenu_ProfBan", BanType.Profile));
            ModalPopupMenuDialog.FetchDialog().Alive?.InvokeDialog(position, FetchName(), [.. menu]);

            // The key and the number are joined, so the chat ban of 7 days is labelled by
            // "CHAT_PopupMenu_ChatBan7".
            IEnumerable<MenuEntry> Entries(string key, BanType type) =>
                BanDays.Select(MenuEntry (days) => (TextManager.Msg(key + days), _ => DoBanPlayer(type, days)));
        }

        /// <summary>
        /// Choosing a length only opens a prompt; the request goes to the server from the prompt's
        /// button.
        /// </summary>
        void DoBanPlayer(BanType type, int days) => MenuMode_Helpers.ShowMessage(
            "CHAT_BAN_Title", TextManager.Msg("CHAT_BAN_Prompt"), "CHAT_BAN_ButtonText",
            () => MenuMode_Helpers.AskServer(
                done => Profile.RequestBanProfile(ChatMessage.AuthorID, (int)type, days, done)),
            onClose: null);
    }
}
