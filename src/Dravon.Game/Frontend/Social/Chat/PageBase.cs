namespace Dravon;

public static partial class ChatHelpers
{
    static UIPrefabContainer Templates => MenuController.Instance.UiPrefabs!;

    static XUIButton BindButton(
        SceneObject parent, string name, Action<UIControl> onClick,
        XUIButton.StateType look = XUIButton.StateType.AnimateBorderColours)
    {
        var button = new XUIButton(parent.Need<UIButton>(name), onClick, look);
        button.InstallEventHandlers();
        return button;
    }

    /// <summary>What one tab of the window shows: a list of rows.</summary>
    public abstract class PageBase(ChatWindow parentObject, SceneObject goParent)
    {
        bool inInitialisation, initialised;

        public ChatWindow ParentObject => parentObject;

        public UIStackPanel UiStackPanel { get; } = goParent.Need<UIStackPanel>("StackPanel: Messages");

        /// <summary>The list's own: a page may hold other viewers.</summary>
        protected UIScrollViewer UiScrollViewer => field ??= UiStackPanel.Transform.Parent!.Host.Get<UIScrollViewer>()!;

        public void SetActive(bool active) => goParent.Active = active;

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
                parentObject.CacheVisibleIslandIndicies(() => (initialised, inInitialisation) = (inInitialisation, false));
            }

            return initialised;
        }
    }

    /// <summary>Tells when a text that says how long ago something was needs to be made anew.</summary>
    sealed class ShownAge
    {
        long shown = -1;

        public static TimeSpan Of(DateTime moment) =>
            TimeSpan.FromTicks(Math.Max((Profile.GetServerTime() - moment).Ticks, 0));

        public bool Changes(TimeSpan age)
        {
            var seconds = (long)age.TotalSeconds;
            var now = seconds < TimeSpan.SecondsPerMinute ? seconds : seconds - seconds % TimeSpan.SecondsPerMinute;
            (var before, shown) = (shown, now);
            return now != before;
        }
    }
}
