namespace Dravon;

/// <summary>The calendar's button at home. It comes with the first gift.</summary>
public sealed class UIDailyGiftButton : UIHomeButton
{
    NotificationIcon notifyIcon = null!;
    int shownDay;

    /// <summary>The calendar, and after it the bonus game if today's has not been played.</summary>
    public static void Present(Action? onComplete) => ModalDailyLoginDialog.InvokeAsync(() =>
    {
        if (MenuController.IsOnAScreen && DailyLoginManager.Instance.IsDue())
            ModalCashSwipeDialog.InvokeAsync(onComplete);
        else
            onComplete?.Invoke();
    });

    protected override void OnCreated()
    {
        Button.Bind(Host.Need<UIButton>("Button:Calendar"), _ => Present(null), XUIButton.StateType.AnimateSize);
        notifyIcon = new(Host.Need<UIGrid>("Grid:NotificationIcon"));
    }

    protected override void Check()
    {
        var (day, due) = (ModalDailyLoginDialog.GetNextDay(), ModalDailyLoginDialog.GetHasRewardToClaim());
        notifyIcon.Update(due || (day > 0 && DailyGiftRule.BonusGameDue(ProfileManager.Instance.Rules)));
        if ((due ? day + 1 : day) is var today && today == shownDay)
            return;

        shownDay = today;
        Button.GetUIButton()!.SetShown(today > 0);
        Button.SetText(MenuMode_Helpers.FormatNumber(today));
    }
}
