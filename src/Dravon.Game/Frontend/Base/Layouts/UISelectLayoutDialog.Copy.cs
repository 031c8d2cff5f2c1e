/*
 * Carries a copy from the choice of its source to the redrawn pictures. OpenCopySession stores the
 * source, which Select reads to switch the buttons; the next touched layout goes to
 * ConfirmCopyLayout, and a yes runs CopyLayout_Async, which leaves the requests to SendCopy.
 * Success or the cancel button ends the session, while a refused, declined or failed copy selects
 * the source again and leaves the session open.
 */
namespace Dravon;

// Copying one layout onto another: the choice of the target, the question, and the commands.
public sealed partial class UISelectLayoutDialog
{
    /// <summary>Null while no copy is under way.</summary>
    string? layoutCopySessionSourceID;

    static IslandCards Island => Editor.EditorIslandCards(refresh: true)!;

    /// <summary>
    /// Sends the items, then the routes, then the theme and weather with the layout's commit. A
    /// failure on the way ends it with del(true); otherwise CommitLayout passes its own result to
    /// del.
    /// </summary>
    static Steps SendCopy(string layoutFrom, string layoutTo, ServerResponseDel del)
    {
        var (from, to) = (IslandManager.LayoutIndexFromLayoutKey(layoutFrom), IslandManager.LayoutIndexFromLayoutKey(layoutTo));
        var sent = new ServerWait();
        Profile.RequestCopyLandNItems(from, to, sent.Done);
        yield return sent;

        // The first saved layout shares its routes with the live one, so they are counted from it.
        if (!sent.Failed && IslandManager.GetIslandPathCard(Island, showError: true)?.GetPierPaths() is { } paths)
        {
            // Copying layout 2 onto 3 thus copies routes 1 onto routes 2. Without a path card or
            // pier paths this step is skipped and the copy goes on.
            paths.GetLayout(to - 1)!.CopyFrom(paths.GetLayout(from - 1));
            // The wait is replaced, so that the check below also covers this second request.
            IslandManager.CommitPathsToProfile(Island, (sent = new ServerWait()).Done);
            yield return sent;
        }

        if (sent.Failed)
        {
            del(true);
            yield break;
        }

        IslandManager.Instance.CopyLayoutThemeAndWeather(Island, layoutFrom, layoutTo);
        IslandManager.Instance.CommitLayout(layoutTo, del);
    }

    void OpenCopySession(string key)
    {
        layoutCopySessionSourceID = key;
        Select(key);
    }

    void CloseCopySession()
    {
        // Read before it is cleared, and cleared before Select, which would otherwise still draw
        // the copy session.
        var source = layoutCopySessionSourceID ?? selectedKey;
        layoutCopySessionSourceID = null;
        Select(source);
    }

    void ConfirmCopyLayout(string from, string to)
    {
        Log.Info($"ConfirmCopyLayout : {from} {to}");
        // An invalid layout may be copied onto any but the active one, which must stay playable.
        if (to == Editor.ActiveGameLayout && !IslandManager.ProfileLayoutValid(from))
        {
            MenuMode_Helpers.ShowNotice(
                "LAYOUT_ReplaceActiveLayoutInvalid_Title", "LAYOUT_ReplaceActiveLayoutInvalid_Message",
                "LAYOUT_ReplaceActiveLayoutInvalid_Button", () => Select(from));
            return;
        }

        MenuMode_Helpers.AskToConfirm(
            "LAYOUT_ReplaceLayout_Title", "LAYOUT_ReplaceLayout_Message", "LAYOUT_ReplaceLayout_Button2",
            "LAYOUT_ReplaceLayout_Button", () => Run(CopyLayout_Async(from, to)), () => Select(from),
            grave: true);
    }

    Steps CopyLayout_Async(string layoutFrom, string layoutTo)
    {
        UIHelper.ShowServerWaitDialog();
        var copy = new ServerWait();
        Run(SendCopy(layoutFrom, layoutTo, copy.Done));
        yield return copy;

        if (copy.Failed)
        {
            ServerErrorHandler.ProcessServerError();
            Select(layoutFrom);
        }
        else
        {
            var screen = MenuController.Instance.RawLogicMode<MenuMode_LayoutEditor>()!;
            yield return screen.CloudWipeTransition(transitionIn: true);
            // The rebuilding happens between the two wipes, and before Reload, which loads the
            // pictures anew.
            yield return Wait.For(screen.BuildLayoutsAndImages(Editor.ActiveGameLayout));
            yield return screen.CloudWipeTransition(transitionIn: false);
            CloseCopySession();
            layouts.ForEach(layout => layout.Reload());
        }

        UIHelper.DismissServerWaitDialog();
    }
}
