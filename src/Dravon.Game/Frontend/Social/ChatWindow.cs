namespace Dravon;

/// <summary>The window of the left strip, with a tab for each kind of message.</summary>
public sealed partial class ChatWindow
{
    public enum ActiveTab { Inbox, Cartel, Global, News, Rewards, None }

    UIElement? uiRoot;
    ActiveTab tab;
    bool isActive;

    public void Bind(ModalLeftStripDialog owner, UIElement? root) => uiRoot = root;

    public bool GetIsActive() => isActive;

    public ActiveTab GetTab() => tab;

    public void SetDefaultTab(ActiveTab defaultTab) => tab = defaultTab;

    public UIButton? GetTabButton(ActiveTab ofTab) => uiRoot.Alive?.Host.Below<UIButton>($"Button: Tab {ofTab}");

    // Later: that of the first cartel in the list.
    public UIButton? GetFirstCartelButton() => null;

    public void Show() => isActive = true;

    public void Hide() => isActive = false;

    public void Shutdown() => Hide();

    public void Populate()
    {
        // Later: fills the active tab.
    }

    public void Update()
    {
        // Later: keeps the active tab up to date.
    }
}
