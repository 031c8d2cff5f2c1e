namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>One row of a chat. Its object comes from a pool, with whatever the last row left in it.</summary>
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
            if (Template.Alive is not { } template
                || SceneManager.ObjectPools?.Instantiate(template).Alive is not { } row)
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

        /// <summary>The window has looked which islands the player sees.</summary>
        public virtual void OnIslandsKnown()
        {
        }

        /// <summary>Takes the row out of its list and gives it back.</summary>
        public virtual void CleanUp()
        {
            if (GoPanel.Alive?.Get<UIElement>().Alive is not { } row)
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
}
