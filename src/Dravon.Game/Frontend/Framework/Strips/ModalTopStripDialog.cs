namespace Dravon;

/// <summary>The strip above the screens, with the back button.</summary>
public sealed partial class ModalTopStripDialog : ModalDialogBase
{
    public static void OnBeginBootFlow()
    {
    }

    public static void ShowBackButton(Action<UIControl>? onClick, int backButtonOffsetX, int backButtonOffsetY)
    {
    }

    public static void HideBackButton()
    {
    }

    public static void HandleAndroidBackButton() => ModalQuitDialog.InvokeAsync();
}
