namespace Dravon;

/// <summary>Opens the build menu, and wears a badge while anything can be added.</summary>
public sealed class UIBuildButton : MonoSingleton<UIBuildButton>
{
    readonly XUIButton button = new();

    NotificationIcon iconNotification = null!;

    protected override void OnCreated()
    {
        button.Bind(Host.Need<UIButton>("Button:Build"), _ => OnBuild(), XUIButton.StateType.AnimateImageBrightness);
        iconNotification = new NotificationIcon(Host.Need<UIGrid>("Grid:NotificationIcon"));
    }

    protected override void OnEnabled() => button.InstallEventHandlers();

    protected override void OnStep() => iconNotification.Update(UIBuildNotificationManager.Instance.HasNotification());

    protected override void OnDisabled() => button.RemoveEventHandlers();

    public UIButton? GetUIButton() => button.GetUIButton();

    static void OnBuild()
    {
        // A selected cell stays selected: the new building is put near it.
        if (UIGame.Instance.SelectedPier != null)
            UIGame.Instance.HideSelection();
        else
            UIContextPanel.Hide(showBottomStrip: true);
        UIBuildDialog.ShowNews();
    }
}
