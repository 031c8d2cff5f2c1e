namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>The chat of all captains. It is polled only while it shows.</summary>
    public sealed class PageGlobal(ChatWindow parentObject, SceneObject goParent) : PageChatBase(parentObject, goParent)
    {
        /// <summary>All lines are newer, and stand above the notice.</summary>
        static readonly DateTime ConductMessageTime = DateTime.UnixEpoch;

        /// <summary>Typed while the room was still sought.</summary>
        readonly Queue<string> earlyLines = [];

        bool doFullMessageFetch = true, includeMessageCache = true;

        /// <summary>The room has been asked for in this opening. Every boot forgets the room itself.</summary>
        bool roomIsSought;

        double lastFetchTime;
        int fetchInterval;

        static MetaID? Room => Profile.ChatRoomID is { Valid: true } room ? room : null;

        public override void Update()
        {
            base.Update();
            if (Room is not { } room)
            {
                FindRoom();
                return;
            }

            fetchInterval = Math.Max(fetchInterval, Tunables.ChatGlobalMessagesRefresh_IntervalMin);
            if (doFullMessageFetch || Clock.Real - lastFetchTime > fetchInterval)
                Fetch(room);
        }

        public override void CleanUp() => roomIsSought = false;

        public override void Shutdown()
        {
            base.Shutdown();
            doFullMessageFetch = includeMessageCache = true;
        }

        protected override void AddMessage(string messageText)
        {
            if (Room is { } room)
                Profile.RequestGlobalChatPutNew(room, [ChatKeys.Typed, messageText], error =>
                {
                    KeepIfRefused(messageText);
                    OnServerResponseRequestChatPut(error);
                });
            else
                earlyLines.Enqueue(messageText);
        }

        void FindRoom()
        {
            if (roomIsSought)
                return;

            roomIsSought = true;
            MenuMode_Helpers.AskServer(Profile.RequestFindChatRoom, SendEarlyLines);
        }

        void SendEarlyLines()
        {
            while (Room != null && earlyLines.TryDequeue(out var line))
                AddMessage(line);
        }

        void Fetch(MetaID room)
        {
            (var full, doFullMessageFetch, lastFetchTime) = (doFullMessageFetch, false, Clock.Real);
            Profile.RequestChatGetAll(room, Tunables.ChatGlobalMaxMessageCount, error =>
            {
                if (error)
                    HandleError();
                else
                    TakeMessages(full);
            });
        }

        void TakeMessages(bool full)
        {
            var pool = ChatGlobalMessagePool.Instance;
            pool.UpdateFromServer(includeMessageCache);
            if (doFullMessageFetch)
                return; // the front end has been left meanwhile: the pool keeps the lines for the next page

            includeMessageCache = false;
            if (full)
            {
                RemoveAllMessages();
                AddConductMessage();
            }

            UpdateFetchInterval(AppendWithMessages(pool.NewMessages, Tunables.ChatGlobalMaxMessageCount));
        }

        void AddConductMessage()
        {
            var body = ChatMessageTokeniser.ExpandColours(TextManager.Msg("GLOBALMESSAGE_FirstTime_Body"));
            AddPanel(new SystemMessagePanel(
                TextManager.Msg("GLOBALMESSAGE_FirstTime_Title"), body.Text, body.PanelColour, body.TextColour,
                ConductMessageTime));
        }

        void UpdateFetchInterval(bool messagesReceived) => fetchInterval = messagesReceived
            ? Tunables.ChatGlobalMessagesRefresh_IntervalMin
            : Math.Min(
                fetchInterval + Tunables.ChatGlobalMessagesRefresh_IntervalDelta,
                Tunables.ChatGlobalMessagesRefresh_IntervalMax);

        void OnServerResponseRequestChatPut(bool error)
        {
            if (error)
            {
                HandleError();
            }
            else if (Room is { } room && !doFullMessageFetch)
            {
                ForceScrollToTopOnNewContent = true;
                Fetch(room);
            }
        }

        void HandleError()
        {
            if (ServerDataManager.Instance.GetErrorType() == ServerErrorType.ChatRoomDeleted)
                HandleChatRoomDeleted();
            else
                PollSchedule.ReportError();
        }

        void HandleChatRoomDeleted()
        {
            // The search for a new room must be sent, and with the nonce that the failed command has not used up.
            ServerDataManager.Instance.ClearServerError();
            ServerDataManager.Instance.RollBackNonce();
            (Profile.ChatRoomID, roomIsSought, doFullMessageFetch) = (null, false, true);
            RemoveAllMessages();
        }
    }
}
