namespace Dravon;

/// <summary>When a poller next asks: soon after it found something, ever more seldom while it does not.</summary>
/// <remarks>It goes by a clock that nobody can set back.</remarks>
public sealed class PollSchedule
{
    double timeNextCheck = double.NegativeInfinity;

    /// <summary>A poll never competes with the player's own commands, a restart or an error's dialog.</summary>
    public static bool ServerIsFree =>
        MenuController.IsOnAScreen
        && !(ServerDataManager.ValidInstance && ServerDataManager.Instance.RequestsInQueue > 0)
        && !GameFlowController.ForceRestart && !GameFlowController.PendingRestart && !ServerErrorHandler.DialogOpen;

    /// <summary>In seconds.</summary>
    public int SpanNextCheck { get; private set; }

    public bool IsDue => Clock.Real > timeNextCheck;

    /// <summary>It ends with the front end, but is none of the routines for which the menus count as busy.</summary>
    public static void Start(Steps check) => MenuController.Instance.Run(check);

    /// <summary>A restart drops the command without an answer: that ends the wait, as if all had gone well.</summary>
    public static Steps WaitRequest(ServerWait answer)
    {
        while (answer.Holds && !GameFlowController.ForceRestart)
            yield return null;
    }

    /// <summary>A poll that a restart has cut off is nothing to tell the player of.</summary>
    public static void ReportError()
    {
        if (!GameFlowController.ForceRestart && !ServerErrorHandler.DialogOpen)
            ServerErrorHandler.ProcessServerError();
    }

    public void UpdateCheckSpan(int min, int max, int delta, bool hasNewContent)
    {
        SpanNextCheck = hasNewContent ? min : Math.Max(Math.Min(SpanNextCheck + delta, max), min);
        timeNextCheck = Clock.Real + SpanNextCheck;
    }
}
