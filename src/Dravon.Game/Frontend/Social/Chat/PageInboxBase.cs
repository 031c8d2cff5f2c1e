/*
 * Lists the letters of one inbox group and rebuilds the rows whenever the poller's UpdateCounter
 * has moved on. Populate only asks for a new check; Update notices its result, lets Rebuild
 * replace the rows, and then updates each one. Rows call back into RemoveMessage once their letter
 * has been dealt with.
 */
using static Dravon.Cards.MetaMessageType;
using InBoxGroup = Dravon.Cards.MetaMessage.InBoxGroup;

namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>
    /// Letters without a time stamp come last, because null sorts below every date.
    /// </summary>
    static IEnumerable<MetaMessage> NewestFirst(InBoxGroup group) =>
        Profile.GetMessages((int)group).OrderByDescending(message => message.TimeStamp?.Time);

    public sealed class PageInbox(ChatWindow parentObject, SceneObject goParent)
        : PageInboxBase(parentObject, goParent, InBoxGroup.Default);

    public sealed class PageRewards(ChatWindow parentObject, SceneObject goParent)
        : PageInboxBase(parentObject, goParent, InBoxGroup.Rewards);

    /// <summary>The letters of one group, the newest at the top. Each check of the poller renews it.</summary>
    public abstract partial class PageInboxBase(ChatWindow parentObject, SceneObject goParent, InBoxGroup group)
        : PageBase(parentObject, goParent)
    {
        readonly UITextBlock uiTextBlockEmpty = goParent.Need<UITextBlock>("TextBlock: Empty");
        readonly List<MessagePanelBase> messagePanels = [];
        int lastGoodUpdateCounter;

        static ChatInboxManager Poller => ChatInboxManager.Instance;

        InBoxGroup Group => group;

        public override void Populate()
        {
            // Taking the present count keeps Update from building rows out of the old check:
            // opened at 7, the page fills when the counter reads 8.
            lastGoodUpdateCounter = Poller.UpdateCounter;
            Poller.RequestUpdate();
        }

        public override void Update()
        {
            if (lastGoodUpdateCounter != Poller.UpdateCounter)
                Rebuild();

            foreach (var panel in messagePanels)
                panel.Update();
        }

        public override void CleanUp() => ClearMessages();

        void Rebuild()
        {
            lastGoodUpdateCounter = Poller.UpdateCounter;
            ClearMessages();
            // CreatePanel returns null for a kind it does not know, and OfType drops those, so
            // they do not count against the empty notice.
            messagePanels.AddRange(NewestFirst(group).Select(CreatePanel).OfType<MessagePanelBase>());
            uiTextBlockEmpty.SetShown(messagePanels.Count == 0);
            Poller.MarkAsSeen(group);
        }

        MessagePanelBase? CreatePanel(MetaMessage message) => message.MsgType switch
        {
            MsgTypeCartelInvite => new MessagePanelCartelInvite(this, message, "INBOX_CartelInvite"),
            MsgTypeCartelJoinAccept => new MessagePanelCartelJoinAccept(this, message),
            MsgTypeCartelJoinDeny => new MessagePanelCartelJoinDeny(this, message),
            MsgTypeNewCard => new MessagePanelNewCard(this, message),
            MsgTypeNewText => new MessagePanelNewText(this, message),
            _ => null,
        };

        /// <summary>
        /// Hides the empty notice too, so a page that is being closed or awaits its letters does
        /// not claim to be empty.
        /// </summary>
        void ClearMessages()
        {
            messagePanels.ForEach(panel => panel.CleanUp());
            messagePanels.Clear();
            uiTextBlockEmpty.SetShown(false);
            ScrollToTop();
        }

        void RemoveMessage(MetaID? internalID)
        {
            // The row may be gone already, since a rebuild can happen between a request and its
            // answer. After a rebuild the ID still finds the new row of the same letter.
            if (messagePanels.Find(panel => panel.Message.InternalID == internalID) is not { } gone)
                return;

            gone.CleanUp();
            messagePanels.Remove(gone);
            uiTextBlockEmpty.SetShown(messagePanels.Count == 0);
        }
    }
}
