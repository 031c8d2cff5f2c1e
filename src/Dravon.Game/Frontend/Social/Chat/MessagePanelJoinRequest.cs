/*
 * Shows a request to join the cartel with two buttons, which both lead to Answer.
 */
namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>Somebody asks to join the cartel.</summary>
    public sealed class MessagePanelJoinRequest(PageChatBase parentObject, MetaChatMessage message)
        : MessagePanelBase(parentObject, message)
    {
        protected override SceneObject? Template => Templates.PrefabChatJoinRequestItem;

        protected override void Bind()
        {
            base.Bind();
            BindButton(GoPanel, "Button: Accept", _ => Answer(accept: true));
            BindButton(GoPanel, "Button: Reject", _ => Answer(accept: false));
        }

        /// <summary>
        /// The choice goes to the server first. Only the second callback removes the row and asks
        /// the cartel manager for an update, so the request stays visible while the answer is under
        /// way.
        /// </summary>
        void Answer(bool accept) => CartelHelpers.Ask(
            done => Profile.RequestActionJoinCartelRequest(MetaID, accept, done),
            () =>
            {
                ParentObject.RemoveMessage(MetaID);
                ChatCartelManager.Instance.RequestUpdate();
            });
    }
}
