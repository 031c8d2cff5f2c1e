namespace Dravon;

/// <summary>Where a platform that wakes the game for finished jobs would tell of them. A desktop never does.</summary>
public sealed class JobAlarmMonitor : MonoSingleton<JobAlarmMonitor>
{
    public Action<List<string>>? AlarmListeners { get; set; }

    public List<string> FiredJobAlarms { get; } = [];
}
