namespace Dravon;

/// <summary>What comes up by itself waits here until the player is free, and then comes one thing at a time.</summary>
/// <remarks>Features hand in what they want to show. Whether the moment is right is asked here alone.</remarks>
public static class Unasked
{
    static readonly Entry?[] Waiting = new Entry?[Enum.GetValues<Turn>().Length];

    static Turn? shown;

    /// <summary>
    /// Something has just been handed in. One reply can bring several, and the first to hand in need not be the first in turn.
    /// </summary>
    static bool mayBeFollowed;

    /// <summary>So long the player has been free while something waited.</summary>
    static float quietSeconds;

    static Unasked() => GameLoop.OnReset(Clear);

    /// <summary>Of several that wait, the first comes first.</summary>
    public enum Turn { Raids, LevelUp, Land, Account, Lesson, Reminder }

    /// <summary>The player has a screen before them, empty hands, and nothing to read.</summary>
    /// <remarks>
    /// Between two greetings, and before a reveal, no dialog is open, but the next would come up over what begins there.
    /// </remarks>
    static bool PlayerIsFree =>
        MenuController.IsFreeForInput && !MenuController.IsMenuModeTransitioningOut(MenuController.GetMode())
        && TransitionManager.ScreenIsClear
        && !MenuMode_MainMenu.IsGreeting && !ModalCardRewardDialog.IsExpected
        && !UIRoot.IsModalActive() && !ModalToolTipDialog.IsBeingRead && !TutorialDialog.IsActiveCheap()
        && !UIGame.IsPlacingBuilding && !UIBuildDialog.IsShowing()
        && !ModalLeftStripDialog.IsChatWindowActive() && TextEntry.Current == null
        && ServerDataManager.Instance.RequestsInQueue == 0
        && !GameFlowController.ForceRestart && !GameFlowController.NotifyRestart;

    /// <summary>What is handed in again takes the place of the first.</summary>
    /// <param name="show">Nothing else comes until it has ended. Null if there is nothing to show any more.</param>
    /// <param name="afterSeconds">So long the player must have been free.</param>
    public static void Show(Turn turn, Func<Steps?> show, float afterSeconds = 0)
    {
        mayBeFollowed |= Waiting[(int)turn] == null;
        Waiting[(int)turn] = new(show, afterSeconds);
    }

    /// <summary>For what is done at once.</summary>
    public static void Show(Turn turn, Action show, float afterSeconds = 0) => Show(
        turn,
        () =>
        {
            show();
            return null;
        },
        afterSeconds);

    public static void Withdraw(Turn turn) => Waiting[(int)turn] = null;

    public static bool IsShowing(Turn turn) => shown == turn;

    internal static void Clear()
    {
        Array.Clear(Waiting);
        (shown, quietSeconds, mayBeFollowed) = (null, 0, false);
    }

    internal static void Step()
    {
        var next = Array.FindIndex(Waiting, static entry => entry != null);
        if (shown != null || next < 0 || !PlayerIsFree)
        {
            quietSeconds = 0;
            return;
        }

        quietSeconds += Clock.Delta;
        if (mayBeFollowed)
        {
            mayBeFollowed = false;
            return;
        }

        while (next < Waiting.Length && (Waiting[next] == null || !FitsScreen((Turn)next)))
            next++;
        if (next == Waiting.Length || Waiting[next] is not { } entry || quietSeconds < entry.AfterSeconds)
            return;

        Waiting[next] = null;
        ModalToolTipDialog.DismissDialog();
        if (entry.Show() is { } steps)
            MenuController.Instance.Run(Play((Turn)next, steps));
    }

    /// <summary>At home all may come, and in the options what the captain's page tells of.</summary>
    static bool FitsScreen(Turn turn) => MenuController.GetMode() switch
    {
        MenuModes.MainMenu => true,
        MenuModes.Options => turn is Turn.LevelUp or Turn.Account,
        _ => false,
    };

    static Steps Play(Turn turn, Steps steps)
    {
        shown = turn;
        try
        {
            yield return Wait.For(steps);
        }
        finally
        {
            shown = null;
        }
    }

    sealed record Entry(Func<Steps?> Show, float AfterSeconds);
}
