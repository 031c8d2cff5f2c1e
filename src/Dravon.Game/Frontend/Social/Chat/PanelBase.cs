namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>One row of a chat. Its object comes from a pool, and may show whatever the last row left in it.</summary>
    public abstract class PanelBase(MetaID metaID, DateTime postTime)
    {
        /// <summary>A notice that is older has no real date.</summary>
        const int UndatedDays = 10_000;

        readonly ShownAge shownAge = new();

        public MetaID MetaID => metaID;

        /// <summary>By the server's clock.</summary>
        public DateTime PostTime => postTime;

        protected SceneObject GoPanel { get; private set; } = null!;

        protected UIBorder UiBorderBackground { get; private set; } = null!;

        protected UISystemText UiSystemTextName { get; private set; } = null!;

        protected UISystemText UiSystemTextMessage { get; private set; } = null!;

        protected UITextBlock UiTextBlockTime { get; private set; } = null!;

        protected abstract SceneObject? Template { get; }

        /// <returns>False if no object is to be had.</returns>
        public bool InsertInto(UIStackPanel uiParent, int insertIndex)
        {
            if (Template is not { } template || SceneManager.ObjectPools?.Instantiate(template).Alive is not { } row)
                return false;

            GoPanel = row;
            uiParent.InsertChild(insertIndex, row.Get<UIElement>());
            Bind();
            Populate();
            Update();
            return true;
        }

        public virtual void Update()
        {
            var age = ShownAge.Of(postTime);
            if (shownAge.Changes(age))
                UiTextBlockTime.Text = age.TotalDays > UndatedDays ? "" : MenuMode_Helpers.FormatTimeAgo(age);
        }

        /// <summary>The server has changed the row's line.</summary>
        public virtual void Modify(MetaChatMessage chatMessage)
        {
        }

        /// <summary>Takes the row out of its list and gives it back.</summary>
        public virtual void CleanUp()
        {
            if (GoPanel.Alive?.Get<UIElement>() is not { } row)
                return;

            row.Parent.Alive?.RemoveChild(row);
            if (SceneManager.ObjectPools?.Destroy(GoPanel) != true)
                EngineObject.Destroy(GoPanel); // its pool has been released
        }

        protected virtual void Bind()
        {
            UiBorderBackground = GoPanel.Need<UIBorder>("Border: Background");
            UiSystemTextName = GoPanel.Need<UISystemText>("SystemText: Name");
            UiSystemTextMessage = GoPanel.Need<UISystemText>("SystemText: Message");
            UiTextBlockTime = GoPanel.Need<UITextBlock>("TextBlock: Time");
        }

        protected abstract void Populate();
    }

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
            var body = ChatMessageTokeniser.ExpandTokens(TextManager.MsgOrText(message.TextOrEmpty(1)), 2, message.Strs);
            return new(title.Text, body.Text, title.PanelColour, title.TextColour, TimeOf(message), message.InternalID);
        }

        protected override void Populate()
        {
            var template = Template!;
            UiBorderBackground.VertexColour = colourPanel ?? template.Need<UIBorder>("Border: Background").VertexColour;
            Write(UiSystemTextName, titleText);
            Write(UiSystemTextMessage, messageText);

            void Write(UISystemText element, string text) => (element.Text, element.FontColour) =
                (text, colourText ?? template.Need<UISystemText>(element.Host.Name).FontColour);
        }
    }

    static DateTime TimeOf(MetaChatMessage message) => message.TimeStamp?.Time ?? DateTime.UnixEpoch;
}
