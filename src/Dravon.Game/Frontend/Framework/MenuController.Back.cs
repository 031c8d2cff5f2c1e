namespace Dravon;

// The way back: the screens that the player came through, and who wants the back key.
public sealed partial class MenuController
{
    /// <summary>A dialog that has not closed after so many steps ignores the back key.</summary>
    const int MostStepsToDismiss = 2 * Clock.Rate;

    public delegate void BackButtonDelegate();

    /// <summary>The last entry is the screen that shows. The main menu is never among them.</summary>
    readonly List<MenuModeData> modeStack = [];
    readonly List<BackButtonStackEntry> backButtonDelegateStack = [];

    static List<MenuModeData> History => Live.Alive?.modeStack ?? [];

    public static void TransitionToMode(MenuModes mode, MetaID? userMetaID = null, int userInt1 = 0, int userInt2 = 0)
    {
        if (!LeadsTo(mode) || !IsChangeAllowed(mode))
            return;

        if (mode == MenuModes.MainMenu)
            ResetModeStack();
        else
            History.Add(new(mode, userMetaID, userInt1, userInt2));

        SetMode(mode);
    }

    public static void TransitionToPreviousMode()
    {
        var stack = History;
        if (stack is not [.., var previous, _])
        {
            TransitionToMode(MenuModes.MainMenu);
            return;
        }

        if (!IsChangeAllowed(previous.Mode))
            return;

        // Cut back to its first visit, so that a round through the same screens is not walked again.
        var first = stack.FindIndex(entry => entry.Mode == previous.Mode && entry.UserMetaID == previous.UserMetaID);
        stack.RemoveRange(first, stack.Count - first);

        if (previous is { Mode: MenuModes.IslandInspector, UserMetaID: { Valid: true } player })
            MenuMode_IslandInspector.ShowIslandForPlayer(player, previous.UserInt1, previous.UserInt2);
        else if (previous is { Mode: MenuModes.CartelView, UserMetaID: { } cartel })
            MenuMode_CartelView.ShowWithCartel(cartel);
        else
            TransitionToMode(previous.Mode, previous.UserMetaID);
    }

    public static void ResetModeStack() => History.Clear();

    public static MenuModes GetPreviousMode() => History is [.., var previous, _] ? previous.Mode : MenuModes.MainMenu;

    /// <summary>The screen that shows counts too.</summary>
    public static bool GetHasPreviousMode(MenuModes mode) => History.Exists(entry => entry.Mode == mode);

    public static void DuplicateCurrentMode()
    {
        if (History is [.., var top])
            History.Add(new(top.Mode, top.UserMetaID));
    }

    /// <summary>Removes the top entry.</summary>
    public static void RemovePreviousMode()
    {
        if (History.Count > 0)
            History.RemoveAt(History.Count - 1);
    }

    /// <summary>The newest entry gets the back key, and must remove itself.</summary>
    public void PushBackButtonDelegate(BackButtonDelegate del, bool isDialog = false) =>
        backButtonDelegateStack.Add(new(del, isDialog, null));

    public void PushBackButtonDelegate(BackButtonDelegate del, ModalDialogBase dialogBase) =>
        backButtonDelegateStack.Add(new(del, IsDialog: true, dialogBase));

    /// <summary>Removes the newest entry that calls the same method on the same object.</summary>
    public void PopBackButtonDelegate(BackButtonDelegate del)
    {
        var index = backButtonDelegateStack.FindLastIndex(entry => entry.Del == del);
        if (index >= 0)
            backButtonDelegateStack.RemoveAt(index);
    }

    /// <summary>Closes the dialogs over the screen one by one, as the back key would.</summary>
    public void RevertToModeViaBackButton(int framesBetweenDismiss, Action? onComplete = null) =>
        StartCoroutine(Revert([.. backButtonDelegateStack], Math.Max(1, framesBetweenDismiss), onComplete));

    static Steps Revert(BackButtonStackEntry[] entries, int frameDelay, Action? onComplete)
    {
        for (var i = entries.Length - 1; i >= 0 && entries[i].IsDialog; i--)
        {
            var dialog = entries[i].DialogBase;
            if (dialog == null)
            {
                entries[i].Del();
                yield return Core.WaitForEndOfFrames(frameDelay);
                continue;
            }

            var dismissed = !dialog.IsOpen;
            if (!dismissed)
                dialog.DoAndroidBackButton(() => dismissed = true);

            for (var step = 0; !dismissed && step < MostStepsToDismiss; step++)
                yield return Wait.Frame;
        }

        onComplete?.Invoke();
    }

    void HandleBackButton()
    {
        if (backButtonDelegateStack is [.., var top])
            top.Del();
        else
            ModalTopStripDialog.HandleAndroidBackButton();
    }

    sealed record BackButtonStackEntry(BackButtonDelegate Del, bool IsDialog, ModalDialogBase? DialogBase);
}
