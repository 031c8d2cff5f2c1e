namespace Dravon;

/// <summary>The calendar of daily gifts.</summary>
public sealed partial class ModalDailyLoginDialog
{
    public static bool GetHasRewardToClaim() => false;

    public static void InvokeAsync(Action onComplete) => onComplete();
}
