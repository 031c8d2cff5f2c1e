namespace Dravon;

/// <summary>Named queues of routines: those of one queue run one after the other, a step apart.</summary>
public sealed class UEWorkScheduler : Script
{
    readonly Dictionary<string, List<Steps>> queues = [];

    public void ScheduleWorkItem(string name, Steps routine)
    {
        if (queues.TryGetValue(name, out var queue))
        {
            queue.Add(routine);
        }
        else if (Host.ActiveInHierarchy)
        {
            queues[name] = [routine];
            Run(Process(name));
        }
    }

    Steps Process(string name)
    {
        var queue = queues[name];
        try
        {
            while (queue.Count > 0)
            {
                yield return Wait.Frame;
                yield return Run(queue.Pop(0)); // on its own, so that a failure leaves the queue going
            }
        }
        finally
        {
            queues.Remove(name);
        }
    }
}
