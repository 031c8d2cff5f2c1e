/*
 * Shows a notice as a chat row: Create turns a server message into finished texts and colours, and
 * Populate writes them once PanelBase.InsertInto has bound the row.
 */
namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>A notice without an author.</summary>
    /// <param name="colourPanel">Null leaves it as the template has it; so does a null for the text.</param>
    public sealed class SystemMessagePanel(
        string titleText, string messageText, Colour? colourPanel, Colour? colourText, DateTime postTime,
        MetaID? metaID = null) : PanelBase(metaID ?? MetaID.None, postTime)
    {
        protected override SceneObject? Template => Templates.PrefabChatSystemMessageItem;

        public static SystemMessagePanel Create(MetaChatMessage message)
        {
            var title = ChatMessageTokeniser.ExpandColours(TextManager.MsgOrText(message.TextOrEmpty(0)));
            // Parameters start at string 2, after title and body.
            var body = ChatMessageTokeniser.ExpandTokens(
                TextManager.MsgOrText(message.TextOrEmpty(1)), 2, message.Strs);
            // Both colours come from the title's markup and apply to the whole row; of the body
            // only the text is used.
            return new(title.Text, body.Text, title.PanelColour, title.TextColour, TimeOf(message), message.InternalID);
        }

        protected override void Populate()
        {
            var template = Template!;
            // A pooled row may still have its last colours, so a missing colour is read from the
            // template instead of being skipped.
            UiBorderBackground.VertexColour = colourPanel ?? template.Need<UIBorder>("Border: Background").VertexColour;
            Write(UiSystemTextName, titleText);
            Write(UiSystemTextMessage, messageText);

            void Write(UISystemText element, string text) => (element.Text, element.FontColour) =
                (text, colourText ?? template.Need<UISystemText>(element.Host.Name).FontColour);
        }
    }
}
