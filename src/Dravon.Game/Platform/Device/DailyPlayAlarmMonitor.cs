namespace Dravon;

/// <summary>Where a platform that reminds the player to play would tell of it. A desktop never does.</summary>
public sealed class DailyPlayAlarmMonitor : MonoSingleton<DailyPlayAlarmMonitor>
{
    public Action? AlarmListeners { get; set; }
}
