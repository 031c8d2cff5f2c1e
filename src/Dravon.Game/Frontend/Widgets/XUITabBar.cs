/*
 * Keeps a list of buttons with IDs and remembers which one is active. AddTabButton wires each
 * button, EnableTabButtons then lays out those that are wanted, and a release on a button goes
 * through SelectTab, which highlights the tab and calls the single handler. The look of a tab
 * follows from activeTabID, except between a click event and the release or leave that follows it.
 */
namespace Dravon;

/// <summary>Makes tabs of a row of buttons, and tells its owner which one the player has chosen.</summary>
public sealed class XUITabBar
{
    public enum Position { LeftEdge, RightEdge, Middle }

    /// <summary>
    /// Stands for no active tab, so no real tab may have this ID.
    /// </summary>
    const int NoTab = -1;
    const int ActiveZIndex = 10;
    const int Overlap = 3;

    readonly List<TabButtonItem> tabButtons = [];
    int activeTabID = NoTab;
    Action<int>? onClickDelegate;

    public void SetEventHandler(Action<int>? handler) => onClickDelegate = handler;

    public void AddTabButton(UIButton button, int tabID, Position position)
    {
        var tab = new TabButtonItem(tabID, button);
        tab.UiBorderTabLeftFix.Alive?.SetDrawn(position == Position.LeftEdge);
        tab.UiBorderTabRightFix.Alive?.SetDrawn(position == Position.RightEdge);
        tabButtons.Add(tab);

        // Events are reset before the new ones are added, so earlier handlers on this button do
        // not run beside them.
        button.UserData = tabID;
        button.ResetAllEvents();
        // The click event changes only the look. The choice is made on release, and leaving the
        // button restores the look that fits the tab active at that moment.
        button.OnClickEvent += _ => tab.Draw(active: true);
        button.OnLeaveEvent += _ => tab.Draw(tabID == activeTabID);
        button.OnReleaseEvent += _ =>
        {
            Audio.Post("Hud/Select");
            SelectTab(tabID);
        };
    }

    /// <summary>Shows only these tabs, in this order, and lets them share the grid in which they stand.</summary>
    public void EnableTabButtons(params ReadOnlySpan<int> tabIDs)
    {
        foreach (var tab in tabButtons)
        {
            // The place in the argument list decides both whether the tab shows and its column. A
            // tab that is not listed gets -1, which is raised to 0 for the column.
            var (button, index) = (tab.UiButton, tabIDs.IndexOf(tab.TabID));
            button.Host.Active = index >= 0;
            button.Column = Math.Max(index, 0);
            // Neighbours overlap, but the outer ends of the row do not. For three tabs the first
            // two margins are (0, -3), (-3, -3) and (-3, 0).
            button.Margin = new(index == 0 ? 0 : -Overlap, index == tabIDs.Length - 1 ? 0 : -Overlap, 0, 0);
        }

        // The grid is found through the first tab, so all tabs must stand in the same one. It gets
        // one equal column per listed ID, matching the indices given above.
        if (tabButtons is [var first, ..]
            && UIUtility.FindParentElement(first.UiButton.Transform.Parent!.Host) is UIGrid row)
            row.SetStarColumns([.. Enumerable.Repeat(1f, tabIDs.Length)]);
    }

    /// <summary>As if the player had tapped it.</summary>
    /// <param name="force">Tells the handler even of the tab that is active already.</param>
    public void SelectTab(int tabID, bool force = false)
    {
        if (tabID == activeTabID && !force)
            return;

        // The new tab is active before the handler runs, so a handler that selects the same tab
        // again returns early instead of looping. When forced on the active tab, this call does
        // nothing and only the handler runs.
        HighlightTab(tabID);
        onClickDelegate?.Invoke(tabID);
    }

    /// <summary>Makes it the active one without telling the handler.</summary>
    public void HighlightTab(int tabID)
    {
        if (tabID == activeTabID)
            return;

        // An unknown ID is stored as well: every tab is then drawn inactive, and nothing pops up.
        activeTabID = tabID;
        foreach (var tab in tabButtons)
            tab.Draw(tab.TabID == tabID);
        Find(tabID)?.UiTextBlock.Alive?.PopUp(from: 0.8f);
    }

    public UIButton? GetTabButtonUI(int tabID) => Find(tabID)?.UiButton;

    public UIElement.VisibilityType GetTabButtonVisibility(int tabID) =>
        GetTabButtonUI(tabID).Alive?.Visibility ?? UIElement.VisibilityType.Hidden;

    /// <summary>If it is the active tab, none is active afterwards.</summary>
    public void SetTabButtonVisibility(int tabID, UIElement.VisibilityType visibility)
    {
        GetTabButtonUI(tabID).Alive?.Visibility = visibility;
        // Happens for any visibility, also when the tab is being shown. Selecting the tab
        // afterwards counts as a change and reaches the handler; the tab is not redrawn here.
        if (tabID == activeTabID)
            activeTabID = NoTab;
    }

    public void SetTabButtonName(int tabID, string text) => Find(tabID)?.UiTextBlock.Alive?.Text = text;

    public void ShowTabButtonNotification(int tabID, bool pending) => Find(tabID)?.NotifyIcon.Update(pending);

    /// <summary>
    /// The first match wins. An unknown ID gives null, which callers pass over, so they do nothing
    /// for it.
    /// </summary>
    TabButtonItem? Find(int tabID)
    {
        foreach (var tab in tabButtons)
        {
            if (tab.TabID == tabID)
                return tab;
        }

        return null;
    }

    /// <summary>
    /// One button with the parts found below it. The borders and the text may be missing, and are
    /// then skipped when drawing.
    /// </summary>
    sealed class TabButtonItem(int tabID, UIButton button)
    {
        public readonly UIBorder? UiBorderTabLeftFix = button.Host.Below<UIBorder>("Border:tab:LeftFix");
        public readonly UIBorder? UiBorderTabRightFix = button.Host.Below<UIBorder>("Border:tab:RightFix");
        public readonly UITextBlock? UiTextBlock = button.Host.Below<UITextBlock>("TextBlock");

        public readonly NotificationIcon NotifyIcon =
            new(button.Host.Below<UIElement>("UI BottomStrip Notification Icon"));

        readonly UIBorder? uiBorderTab = button.Host.Below<UIBorder>("Border:tab");

        public int TabID => tabID;

        public UIButton UiButton { get; } = button;

        public void Draw(bool active)
        {
            // Lifts the active tab above the neighbours that overlap it.
            UiButton.ZIndex = active ? ActiveZIndex : 0;
            foreach (var border in (ReadOnlySpan<UIBorder?>)[uiBorderTab, UiBorderTabLeftFix, UiBorderTabRightFix])
                border.Alive?.AtlasSprite = active ? "Panel_Tab" : "Panel_TabGrey";
        }
    }
}
