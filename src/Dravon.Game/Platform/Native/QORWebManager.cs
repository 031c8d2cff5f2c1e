namespace Dravon;

/// <summary>Shows web pages, in the player's browser.</summary>
public sealed class QORWebManager : MonoSingletonAuto<QORWebManager>
{
    /// <summary>Only http and https addresses are opened.</summary>
    public void WebView(string link)
    {
        if (!Window.OpenLink(link))
            Log.Warn($"The link {link} was not opened.");
    }
}
