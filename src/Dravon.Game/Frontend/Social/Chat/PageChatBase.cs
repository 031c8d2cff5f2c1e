namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>A chat: its lines, the newest at the top, and the field that the player writes into.</summary>
    public abstract class PageChatBase : PageBase
    {
        /// <summary>Who has scrolled further than this is reading, and is not pulled back by a new line.</summary>
        const float ReadingDistance = 96;

        /// <summary>So many new lines are seen and heard as they arrive. More of them are what the room held before.</summary>
        const int MostArrivals = 2;

        const float ArrivalSeconds = 0.3f;

        readonly List<PanelBase> messagePanels = [];
        readonly HashSet<MetaID> displayedMessageIDs = [];

        /// <summary>Lines that wait for their row.</summary>
        readonly List<MetaChatMessage> rowless = [];

        readonly UISystemText uiSystemTextMessage;

        /// <summary>What the player typed and did not send.</summary>
        string draft = "";

        bool doScrollToTop, arriving;
        float lastGoodStackPanelHeight;
        Routine? addingRows;

        protected PageChatBase(ChatWindow parentObject, SceneObject goParent)
            : base(parentObject, goParent)
        {
            uiSystemTextMessage = goParent.Need<UISystemText>("SystemText: Message Text");
            BindButton(
                goParent, "Button: Enter Message", _ => StartNewMessage(draft),
                XUIButton.StateType.AnimateBorderColoursNotSize);
        }

        /// <summary>The player has just written: the next lines bring the list back to its top.</summary>
        protected bool ForceScrollToTopOnNewContent { get; set; }

        bool IsReading => MathF.Abs(UiScrollViewer.GetCurrentPosition().Y) > ReadingDistance;

        public override void Populate()
        {
            Keep(draft);
            doScrollToTop = true;
        }

        public override void Update()
        {
            for (var i = messagePanels.Count - 1; i >= 0; i--)
                messagePanels[i].Update();

            var height = UiStackPanel.RenderSize.Height;
            if (doScrollToTop || (height != lastGoodStackPanelHeight && !IsReading))
                ScrollToTop();
            (doScrollToTop, lastGoodStackPanelHeight) = (false, height);
        }

        public override void OnLoseFocus() => OSKHelper.Instance.Finish(accept: false);

        public override void Shutdown() => RemoveAllMessages();

        public void RemoveMessage(MetaID? internalID)
        {
            displayedMessageIDs.Remove(internalID ?? MetaID.None);
            rowless.RemoveAll(line => line.InternalID == internalID);
            if (messagePanels.FindIndex(panel => panel.MetaID == internalID) is >= 0 and var index)
                RemovePanel(index);
        }

        /// <param name="messageTemplate">What the line begins with.</param>
        public void StartNewMessage(string messageTemplate)
        {
            if (OSKHelper.Instance.GetIsActive())
                return;

            if (Profile.GetProfile().ChatBanUntil is { } ban && ban.IsInTheFuture())
            {
                ShowBan(ban.AbsSpanFromServer());
                return;
            }

            ShowTyped(messageTemplate);
            TextFields.Edit(
                uiSystemTextMessage, messageTemplate, Tunables.ChatMaxMessageLength, ShowTyped, PostMessage,
                reject: KeepTyped, hide: KeepTyped);

            // A reply that is only begun does not take the place of what waits.
            void KeepTyped(string unsent) => Keep(unsent == messageTemplate ? draft : unsent);
        }

        /// <summary>Sends what the player has typed.</summary>
        protected abstract void AddMessage(string messageText);

        /// <summary>A line that the server has refused is in its field again.</summary>
        protected void KeepIfRefused(string messageText)
        {
            if (ServerDataManager.Instance.GetErrorType() == ServerErrorType.GracefulFail)
                Keep(messageText);
        }

        protected override void OnIslandsKnown() => messagePanels.ForEach(panel => panel.OnIslandsKnown());

        /// <summary>A line has got its row.</summary>
        protected virtual void OnMessageTaken(MetaChatMessage message)
        {
        }

        protected void RemoveAllMessages()
        {
            displayedMessageIDs.Clear();
            rowless.Clear();
            while (messagePanels.Count > 0)
                RemovePanel(messagePanels.Count - 1);
        }

        protected void RemoveMessages(IEnumerable<MetaChatMessage> messages)
        {
            foreach (var message in messages)
                RemoveMessage(message.InternalID);
        }

        protected void ModifyMessages(IEnumerable<MetaChatMessage> messages)
        {
            foreach (var message in messages)
            {
                if (rowless.FindIndex(line => line.InternalID == message.InternalID) is >= 0 and var index)
                    rowless[index] = message;
                else
                    messagePanels.Find(panel => panel.MetaID == message.InternalID)?.Modify(message);
            }
        }

        /// <summary>Gives a row to each line that the player may see and that has none yet.</summary>
        /// <returns>Whether there was such a line.</returns>
        protected bool AppendWithMessages(IEnumerable<MetaChatMessage> messages, int maxMessageCount)
        {
            var before = rowless.Count;
            rowless.AddRange(messages.Where(message => GetIsValidMessage(message)
                && (message.InternalID is not { Valid: true } id || displayedMessageIDs.Add(id))));
            if (rowless.Count == before)
                return false;

            arriving = messagePanels.Count > 0 && rowless.Count <= MostArrivals;
            if (ForceScrollToTopOnNewContent)
                (doScrollToTop, ForceScrollToTopOnNewContent) = (true, false);
            if (addingRows is not { Running: true })
                addingRows = MenuController.Instance.Run(AddRows(maxMessageCount));
            return true;
        }

        /// <summary>Puts the row below all that are not older.</summary>
        protected void AddPanel(PanelBase? panel)
        {
            if (panel == null)
                return;

            var index = messagePanels.FindIndex(other => other.PostTime < panel.PostTime);
            if (index < 0)
                index = messagePanels.Count;
            if (panel.InsertInto(UiStackPanel, index))
                messagePanels.Insert(index, panel);
        }

        /// <summary>The newest line pushes the others down, but not those that the player is reading.</summary>
        void BringInNewest()
        {
            UiScrollViewer.Root!.ForceUpdate();
            if (UiStackPanel.Children is not [var newest, var next, ..])
                return;

            var height = MathF.Abs(next.RenderOffset.Y - newest.RenderOffset.Y);
            if (IsReading)
            {
                UiScrollViewer.SetFocusPosition(UiScrollViewer.GetCurrentPosition() - new Vector3(0, height, 0));
                return;
            }

            Audio.Post("Hud/Chat_Message");
            height += UiScrollViewer.GetCurrentPosition().Y - UiScrollViewer.ScrollPosition.Y; // of the line before
            Tween.CancelAll(UiStackPanel.Host);
            Tween.Value(UiStackPanel.Host, height, 0, ArrivalSeconds, PushUp).Ease(Ease.OutCubic);
            PushUp(height);

            // On top of the position that the viewer sets in every step. An offset would have all lines measured anew.
            void PushUp(float by) =>
                UiScrollViewer.ScrollPosition = UiScrollViewer.GetCurrentPosition().XY - new Vector2(0, by);
        }

        static void ShowBan(TimeSpan remaining)
        {
            var key = remaining.TotalDays < Tunables.ChatLifetimeBanMinDays
                ? "CHAT_BanMessage_Prompt"
                : "CHAT_BanMessage_Prompt_Permanent";
            MenuMode_Helpers.ShowMessage(
                "CHAT_BanMessage_Title", TextManager.Msg(key, ("<REMAINING>", MenuMode_Helpers.FormatTime(remaining))),
                "CHAT_BanMessage_ButtonText", onButton: null, onClose: null);
        }

        /// <summary>A room full of them takes several steps.</summary>
        Steps AddRows(int maxMessageCount)
        {
            while (true)
            {
                yield return Packaged.Turn;
                if (rowless is not [var message, ..])
                    yield break;

                rowless.RemoveAt(0);
                if (messagePanels.Count > maxMessageCount)
                {
                    displayedMessageIDs.Remove(messagePanels[^1].MetaID);
                    RemovePanel(messagePanels.Count - 1);
                }

                AddPanel(message.MsgType == MetaChatType.AdminChat
                    ? SystemMessagePanel.Create(message)
                    : MessagePanelBase.Create(this, message));
                OnMessageTaken(message);
                if (arriving && UiStackPanel.Host.ActiveInHierarchy)
                    BringInNewest();
            }
        }

        void RemovePanel(int index)
        {
            messagePanels[index].CleanUp();
            messagePanels.RemoveAt(index);
        }

        /// <summary>The field shows it until the player goes on typing there.</summary>
        void Keep(string unsent)
        {
            draft = unsent.IsInvisible ? "" : unsent;
            ShowTyped(draft.Length > 0 ? draft : TextManager.Msg("CHAT_EnterTextPrompt"));
        }

        void ShowTyped(string text) => uiSystemTextMessage.Text = text;

        void PostMessage(string messageText)
        {
            if (!messageText.IsInvisible)
            {
                GameFlowController.ResetInactivityTimeOut();
                AddMessage(messageText);
            }

            Keep("");
        }
    }
}
