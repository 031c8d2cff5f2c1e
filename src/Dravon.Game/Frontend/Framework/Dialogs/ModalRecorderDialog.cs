/*
 * Switches between a record page and a broadcast page by tabs and shows a microphone switch. The
 * chosen page and the switch are static, so they outlast a single dialog until the game loop
 * resets. InvokeDialog brings tabs and switch in line with them before showing. A tab click passes
 * through OnClickTab, which stores the page and draws only that one.
 */
namespace Dravon;

/// <summary>The pages for recording and broadcasting play. The game has no recorder behind them.</summary>
public sealed class ModalRecorderDialog : ModalDialogBase
{
    /// <summary>
    /// The values double as tab ids, and None has no tab.
    /// </summary>
    public enum Page { None, Record, Broadcast }

    static Page currentPage = Page.Record;
    static bool recordFromMic;

    readonly XUITabBar tabBar = new();
    /// <summary>
    /// A placeholder until BindElements puts the bound button here.
    /// </summary>
    XUIButton buttonToggleMic = new();
    UIElement? pageRecord, pageBroadcast;

    /// <summary>
    /// Restores the same values as the field initialisers, so both places must change together.
    /// </summary>
    static ModalRecorderDialog() => GameLoop.OnReset(() => (currentPage, recordFromMic) = (Page.Record, false));

    public static ModalRecorderDialog? FetchDialog() => Fetch<ModalRecorderDialog>("UIRoot:RecorderDialog");

    public static void InvokeAsync() =>
        InvokeWhenLoaded(ModalQuitDialog.SceneGroupID, FetchDialog, dialog => dialog.Alive?.InvokeDialog());

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <param name="error">Without one there is nothing to tell.</param>
    public static void ShowError(string msgKey, string? error)
    {
        // The error goes into a message box of its own, so this dialog need not be open.
        if (!string.IsNullOrEmpty(error))
            MenuMode_Helpers.ShowMessage(
                "RECORDERDIALOG_Title", TextManager.Msg(msgKey, ("<ERRORMSG>", error)), "RECORDERDIALOG_Error_Confirm",
                onButton: null, onClose: null);
    }

    /// <summary>Opens on the page that it was left on.</summary>
    public void InvokeDialog()
    {
        // Leaves a dialog that is already up as it is.
        if (IsUp)
            return;

        // Forced, because the remembered page may be the tab that is already selected.
        tabBar.SelectTab((int)currentPage, force: true);
        ShowMicrophone();
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        tabBar.AddTabButton(Host.Need<UIButton>("Button: Tab Record"), (int)Page.Record, XUITabBar.Position.LeftEdge);
        tabBar.AddTabButton(
            Host.Need<UIButton>("Button: Tab Broadcast"), (int)Page.Broadcast, XUITabBar.Position.Middle);
        tabBar.SetEventHandler(OnClickTab);

        pageRecord = Host.Need<UIGrid>("Grid: Record");
        buttonToggleMic = BindButton("Button: Toggle Mic", OnClickMicrophone);
        // Bound without a handler, so a click on these starts nothing. The search begins at the
        // page, as both pages have a "Button: Start".
        foreach (var idle in (string[])["Button: Start", "Button: Preview", "Button: Discard"])
            Buttons.Bind(pageRecord.Host, idle, onClick: null);

        pageBroadcast = Host.Need<UIGrid>("Grid: Broadcast");
        Buttons.Bind(pageBroadcast.Host, "Button: Start", onClick: null);
        // Both grids are hidden once here, and no other method of this class draws them again.
        Host.Need<UIGrid>("Grid: Not Available").SetDrawn(false);
        Host.Need<UIGrid>("Grid: Available").SetDrawn(false);
    }

    void OnClickTab(int tabID)
    {
        // Undoes the cast made when the tabs were added, so id 1 is Record again.
        currentPage = (Page)tabID;
        pageRecord.Alive?.SetDrawn(currentPage == Page.Record);
        pageBroadcast.Alive?.SetDrawn(currentPage == Page.Broadcast);
    }

    void OnClickMicrophone(UIControl control)
    {
        recordFromMic = !recordFromMic;
        ShowMicrophone();
    }

    void ShowMicrophone() => buttonToggleMic.ShowSwitch(recordFromMic);
}
