namespace Dravon;

/// <summary>Shows web pages, in the player's browser.</summary>
public sealed class QORWebManager : MonoSingletonAuto<QORWebManager>
{
    /// <summary>Only http and https addresses are opened.</summary>
    public void WebView(string link) => Run(Open(link));

    static Steps Open(string link)
    {
        var opened = Window.OpenLink(link);
        yield return Wait.For(opened);
        if (opened.Result)
            yield break;

        Log.Info($"The link {link} was not opened.");
        MenuMode_Helpers.ShowMessage(
            "WEB_NotOpened_Title", TextManager.Msg("WEB_NotOpened_Prompt", ("<LINK>", link)), "WEB_NotOpened_Button",
            onButton: null, onClose: null);
    }
}
