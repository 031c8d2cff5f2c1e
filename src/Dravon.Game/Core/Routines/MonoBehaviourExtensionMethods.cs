namespace Dravon;

/// <summary>Starts routines later, in turn, with an action at their end or with a time limit.</summary>
public static class MonoBehaviourExtensionMethods
{
    public static T DefaultComponent<T>(this Component component) where T : Component =>
        Helper.GetOrAddComponent<T>(component);

    public static void QueueWorkItem(this Component component, string queueName, Steps routine) =>
        component.DefaultComponent<UEWorkScheduler>().ScheduleWorkItem(queueName, routine);

    public static void QueueWorkItem(this Component component, Steps routine) =>
        component.QueueWorkItem("_default", routine);

    public static void ExecuteLater(this Script script, float delay, Action action) => script.CallLater(action, delay);

    /// <summary>One after the other. The one that is running goes on to its end if the script ends.</summary>
    public static Routine RunCoroutines(this Script script, params Steps[] routines) =>
        script.Run(InTurn(routines, null));

    public static Routine StartCoroutine(this Script script, Steps routine, Action? whenFinished) =>
        script.Run(InTurn([routine], whenFinished));

    /// <summary>The time is looked at between two waits only: a long wait is not cut short.</summary>
    public static Routine StartCoroutine(this Script script, Steps routine, float seconds, Action onTimeOut) =>
        script.Run(Limited(routine, seconds, onTimeOut));

    static Steps InTurn(Steps[] routines, Action? whenFinished)
    {
        foreach (var routine in routines)
            yield return VessaExtender.Instance.Run(routine);
        whenFinished?.Invoke();
    }

    static Steps Limited(Steps routine, float seconds, Action onTimeOut)
    {
        using var inner = routine;
        var start = Clock.Now;
        while (inner.MoveNext())
        {
            yield return inner.Current;
            if (Clock.Now - start > seconds)
            {
                onTimeOut();
                break;
            }
        }
    }
}
