namespace Dravon;

public static partial class ChatHelpers
{
    /// <summary>What one tab of the window shows: a list of rows.</summary>
    public abstract class PageBase(ChatWindow parentObject, SceneObject goParent)
    {
        bool inInitialisation, initialised;

        public ChatWindow ParentObject => parentObject;

        public UIStackPanel UiStackPanel { get; } = goParent.Need<UIStackPanel>("StackPanel: Messages");

        /// <summary>The list's own: a page may hold other viewers.</summary>
        protected UIScrollViewer UiScrollViewer => (UIScrollViewer)UiStackPanel.Parent!;

        public void SetActive(bool active) => goParent.Active = active;

        /// <summary>The window begins to slide in with this tab. What the page has kept shows already.</summary>
        public virtual void Open() => SetActive(true);

        /// <summary>At every opening of the window, whichever tab it shows.</summary>
        public abstract void Populate();

        /// <summary>In every step while this is the page that shows.</summary>
        public abstract void Update();

        public virtual void OnLoseFocus()
        {
        }

        /// <summary>The window closes.</summary>
        public virtual void CleanUp() => inInitialisation = initialised = false;

        /// <summary>The front end is left.</summary>
        public virtual void Shutdown()
        {
        }

        protected void ScrollToTop()
        {
            UiScrollViewer.ScrollPosition = Vector2.Zero;
            UiScrollViewer.SetFocusPosition(Vector3.Zero);
        }

        /// <summary>Has the window look for the player's islands, once in each opening.</summary>
        /// <returns>Whether it has.</returns>
        protected bool IslandsAreKnown()
        {
            if (!initialised && !inInitialisation)
            {
                inInitialisation = true;
                parentObject.CacheVisibleIslandIndicies(() =>
                {
                    (initialised, inInitialisation) = (inInitialisation, false);
                    if (initialised)
                        OnIslandsKnown();
                });
            }

            return initialised;
        }

        /// <summary>Rows that the page has kept may speak of an island that was uncovered since.</summary>
        protected virtual void OnIslandsKnown()
        {
        }
    }
}
