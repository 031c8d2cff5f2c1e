namespace Dravon;

public sealed partial class IslandManager
{
    /// <summary>
    /// Brings the saved layout in use up to the live one; the first time, all three are made from it.
    /// </summary>
    public void ValidateLayouts(string activeLayout, ServerResponseDel del) =>
        Run(ValidateLayouts_Async(activeLayout, del));

    /// <summary>Sends the chosen themes and weathers, and which layout the game uses.</summary>
    public void FlushLayoutRequests(IslandCards islandCards, ServerResponseDel del) =>
        Run(FlushIslandData_Async(islandCards, del));

    /// <summary>After a saved layout has changed: the live base follows the active one, and the choices are sent.</summary>
    /// <remarks>
    /// The server must never name a layout as active that the live base has not taken: the editor's next opening
    /// would copy the live base over it.
    /// </remarks>
    public void CommitLayout(string changedLayout, ServerResponseDel del) => Run(CommitLayout_Async(changedLayout, del));

    public void ClearPendingLayoutRequests() => (layoutThemes, layoutWeathers) = (null, null);

    static Steps ValidateLayouts_Async(string activeLayout, ServerResponseDel del)
    {
        // Only the entry of the live layout is empty.
        var exist = ProfileIslandCard?.Collection?.Count(string.IsNullOrEmpty) == 1;
        foreach (var key in exist ? [activeLayout] : LayoutKeys)
        {
            var copy = new ServerWait();
            ProfileManager.Instance.RequestCopyLandNItems(0, LayoutIndexFromLayoutKey(key), copy.Done);
            yield return copy;

            if (copy.Failed)
            {
                del(true);
                yield break;
            }
        }

        del(false);
    }

    Steps CommitLayout_Async(string changedLayout, ServerResponseDel del)
    {
        var editor = MapEditorManager.Instance;
        var active = editor.ActiveGameLayout;
        if (active == changedLayout || active != ProfileLayoutKey())
        {
            var copy = new ServerWait();
            ProfileManager.Instance.RequestCopyLandNItems(LayoutIndexFromLayoutKey(active), 0, copy.Done);
            yield return copy;

            if (copy.Failed || copy.Refused)
            {
                editor.SetGameLayout(ProfileLayoutKey());
                del(true);
                yield break;
            }
        }

        FlushLayoutRequests(editor.EditorIslandCards(refresh: true)!, del);
    }

    Steps FlushIslandData_Async(IslandCards islandCards, ServerResponseDel del)
    {
        string[] keys = [DefaultLayoutKey, .. LayoutKeys];
        var sent = new ServerWait();
        ProfileManager.Instance.RequestSetIslandData(
            LayoutIndexFromLayoutKey(MapEditorManager.Instance.ActiveGameLayout),
            Array.ConvertAll(keys, key => LayoutTheme(islandCards, key)),
            Array.ConvertAll(keys, key => LayoutWeather(islandCards, key)),
            sent.Done);
        yield return sent;

        ClearPendingLayoutRequests();
        del(sent.Failed);
    }
}
