namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>The chat of the player's cartel; without one, cartels to join, or the level that this takes.</summary>
    public sealed class PageCartel : PageChatBase
    {
        readonly SceneObject joinedUI, availableUI, lockedUI;
        readonly CartelSearchUI searchUI = new();
        readonly UIImage uiImageClanIcon;
        readonly UISystemText uiSystemTextClanName;
        readonly UITextBlock uiTextBlockLevelInfo;
        CartelSearchUI.InitialPopulate cartelsToList = CartelSearchUI.InitialPopulate.Random;
        MetaID? lastGoodCartelUID = MetaID.None;
        MetaCartelRank lastGoodCartelRank = MetaCartelRank.Banished;
        int lastGoodUpdateCounter = Poller.UpdateCounter;
        bool cartelUIIsActive, showAllMessages = true;

        public PageCartel(ChatWindow parentObject, SceneObject goParent)
            : base(parentObject, goParent)
        {
            joinedUI = goParent.Need("Grid: Joined");
            uiImageClanIcon = joinedUI.Need<UIImage>("Image: Clan Icon");
            uiSystemTextClanName = joinedUI.Need<UISystemText>("SystemText: Clan Name");
            BindButton(joinedUI, "Button: Info", OnClickClanInfo);
            BindButton(joinedUI, "Button: Request Troops", _ => ModalTroopRequestDialog.CheckAndInvokeAsync());

            availableUI = goParent.Need("Grid: Available");
            searchUI.Bind(availableUI);
            BindButton(availableUI, "Button: Create", _ => MenuController.TransitionToMode(MenuModes.CartelUtils));

            lockedUI = goParent.Need("Grid: Locked");
            uiTextBlockLevelInfo = lockedUI.Need<UITextBlock>("Text:LevelInfo");
            ShowOnly(lockedUI);
        }

        static ChatCartelManager Poller => ChatCartelManager.Instance;

        static MetaID? CartelUID => Profile.GetProfile().CartelUID;

        public UIElement? GetFirstCartelButton() => availableUI.Active ? searchUI.GetFirstCartelElement() : null;

        public override void Open()
        {
            ShowPanel();
            base.Open();
        }

        public override void Populate()
        {
            base.Populate();
            ShowPanel();
            if (availableUI.Active)
                searchUI.Populate(cartelsToList);
        }

        public override void Update()
        {
            base.Update();
            if (lockedUI.Active)
                return;

            if (!cartelUIIsActive && CartelHelpers.GetIsPlayerCartelValid())
                ShowJoined();
            if (cartelUIIsActive && IslandsAreKnown())
                UpdateMessages();
        }

        public override void OnLoseFocus()
        {
            searchUI.OnLoseFocus();
            base.OnLoseFocus();
        }

        public override void CleanUp()
        {
            // Who only looks at a cartel of the list comes back to the same. Who looks at their own may leave it there.
            cartelsToList = availableUI.Active && ModalLeftStripDialog.AutoShowChatTab == ChatWindow.ActiveTab.Cartel
                ? CartelSearchUI.InitialPopulate.Existing
                : CartelSearchUI.InitialPopulate.Random;
            searchUI.CleanUp();
            base.CleanUp();
        }

        public override void Shutdown()
        {
            (lastGoodUpdateCounter, showAllMessages) = (Poller.UpdateCounter, true);
            base.Shutdown();
        }

        protected override void AddMessage(string messageText) =>
            Profile.RequestCartelChatPutNew([ChatKeys.Typed, messageText], MenuMode_Helpers.OrShowError(() =>
            {
                KeepIfRefused(messageText);
                ForceScrollToTopOnNewContent = true;
                Poller.RequestUpdate();
            }));

        protected override void OnMessageTaken(MetaChatMessage message)
        {
            if (message.TimeStamp is { } time)
                Poller.Sync(time);
        }

        static void OnClickClanInfo(UIControl control)
        {
            ChatWindow.ReopenOnReturn();
            MenuMode_Cartel.ShowCartelID = CartelUID ?? MetaID.None;
            MenuController.TransitionToMode(MenuModes.Cartel);
        }

        void ShowPanel()
        {
            if (!CartelHelpers.CanJoinCartel())
            {
                uiTextBlockLevelInfo.Text = CartelHelpers.LockedText;
                ShowOnly(lockedUI);
            }
            else if (CartelHelpers.GetIsPlayerCartelValid())
            {
                ShowJoined();
                PopulateMessages();
            }
            else
            {
                ShowOnly(availableUI);
            }
        }

        void ShowOnly(SceneObject panel)
        {
            foreach (var other in (ReadOnlySpan<SceneObject>)[joinedUI, availableUI, lockedUI])
                other.Active = other == panel;
            cartelUIIsActive = panel == joinedUI;
        }

        void ShowJoined()
        {
            ShowOnly(joinedUI);
            uiSystemTextClanName.Text = Profile.CartelData?.Name?.Text;
            uiImageClanIcon.AtlasSprite = MenuMode_Helpers.GetCartelIconFromIndex(Profile.CartelData?.Icon ?? 0);
        }

        /// <summary>Which lines the player may see depends on the rank.</summary>
        void PopulateMessages()
        {
            var rank = Profile.CartelMember?.Rank ?? MetaCartelRank.Banished;
            if (CartelUID != lastGoodCartelUID || rank != lastGoodCartelRank)
                StartOver();
            lastGoodCartelRank = rank;
            Poller.RequestUpdate();
        }

        void StartOver()
        {
            RemoveAllMessages();
            Poller.ClearAllMessages();
            Poller.RequestUpdate();
            (lastGoodCartelUID, lastGoodUpdateCounter, showAllMessages) = (CartelUID, Poller.UpdateCounter, true);
        }

        void UpdateMessages()
        {
            if (CartelUID != lastGoodCartelUID)
                StartOver();
            if (lastGoodUpdateCounter == Poller.UpdateCounter)
                return;

            var most = Tunables.ChatCartelMaxMessageCount;
            if (showAllMessages)
            {
                RemoveAllMessages();
                AppendWithMessages(Poller.AllMessages.Concat(Poller.AllLocalMessages), most);
            }
            else
            {
                RemoveMessages(Poller.DelMessages);
                ModifyMessages(Poller.ModMessages);
                AppendWithMessages(Poller.NewMessages.Concat(Poller.NewLocalMessages), most);
            }

            (lastGoodUpdateCounter, showAllMessages) = (Poller.UpdateCounter, false);
            Poller.ClearMessageDeltas();
        }
    }
}
