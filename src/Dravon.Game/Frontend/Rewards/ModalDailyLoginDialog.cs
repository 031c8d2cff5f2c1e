namespace Dravon;

/// <summary>The calendar of daily gifts.</summary>
public sealed partial class ModalDailyLoginDialog
{
    // Later: whether today's gift still waits.
    public static bool GetHasRewardToClaim() => false;

    // Later: shows the calendar.
    public static void InvokeAsync(Action onComplete) => onComplete();
}
