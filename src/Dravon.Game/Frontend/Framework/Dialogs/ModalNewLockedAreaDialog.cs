/*
 * Fills the dialog with an icon and three texts, then opens it without the fader and lifts the
 * bottom strip above the fader. While it is up, the flare cameras are switched off; they stay
 * listed until OnShutDown switches them on again. Closing goes through DismissDialogI, which runs
 * the caller's onClose after the dialog has been told to hide.
 */
namespace Dravon;

/// <summary>Stands in for a screen that the player has not unlocked, and tells how to unlock it.</summary>
public sealed class ModalNewLockedAreaDialog : ModalDialogBase
{
    const string FlareCamera = "Camera: Flares Cards";

    /// <summary>
    /// Filled by InvokeDialog and emptied by OnShutDown, so shutdown enables only the cameras that
    /// were collected here.
    /// </summary>
    readonly List<Camera> disabledCameras = [];
    UIImage? uiImageIcon;
    UITextBlock? uiTextBlockArea;
    UITextBlock? uiTextBlockUnlock;
    UITextBlock? uiTextBlockInfo;
    Action? onClose;

    public static ModalNewLockedAreaDialog? FetchDialog() => Fetch<ModalNewLockedAreaDialog>("UIRoot:NewLockedArea");

    /// <summary>While it shows, this only changes what it says.</summary>
    public static void Show(string atlasIcon, string areaText, string unlockText, string infoText, Action? onClose) =>
        FetchDialog().Alive?.InvokeDialog(atlasIcon, areaText, unlockText, infoText, onClose);

    /// <summary>Closes it without telling the one who opened it.</summary>
    public static void ForceDismissDialog(bool updateBottomStrip)
    {
        var dialog = FetchDialog();
        // Cleared before the dismissal, because DismissDialogI invokes whatever this field still
        // holds.
        dialog.Alive?.onClose = null;
        dialog.Alive?.DismissDialogI(updateBottomStrip);
    }

    public static bool IsVisible() => SceneObject.First<ModalNewLockedAreaDialog>() != null;

    public void InvokeDialog(string atlasIcon, string areaText, string unlockText, string infoText, Action? onClose)
    {
        // A second call replaces the earlier callback, which then never runs.
        this.onClose = onClose;
        uiImageIcon.Alive?.AtlasSprite = atlasIcon;
        uiTextBlockArea.Alive?.Text = areaText;
        uiTextBlockUnlock.Alive?.Text = unlockText;
        uiTextBlockInfo.Alive?.Text = infoText;

        // The flares of the screen behind would shine through.
        disabledCameras.AddRange(Camera.All.Where(camera => camera.Host.Name == FlareCamera));
        disabledCameras.ForEach(camera => camera.Alive?.Enabled = false);

        ShowDialogWithoutFader(true);
        // Comes after showing, since the strip is placed by the root z-index of this dialog.
        ModalBottomStripDialog.PromoteToAboveFader(GetDialogRootZIndex());
    }

    public override void DismissDialogI() => DismissDialogI(updateBottomStrip: true);

    public void DismissDialogI(bool updateBottomStrip)
    {
        // Stands before the open check, so the strip is demoted even when the dialog is already
        // closed.
        if (updateBottomStrip)
            ModalBottomStripDialog.DemoteToBehindFader();

        // Keeps onClose from running again on a repeated dismissal.
        if (!IsOpen)
            return;

        ShowDialogWithoutFader(false);
        onClose?.Invoke();
    }

    protected override void BindElements()
    {
        uiImageIcon = Host.Need<UIImage>("Image: Icon");
        uiTextBlockArea = Host.Need<UITextBlock>("TextBlock: Area");
        uiTextBlockUnlock = Host.Need<UITextBlock>("TextBlock: Unlock");
        uiTextBlockInfo = Host.Need<UITextBlock>("TextBlock: Info");
    }

    protected override void OnShutDown()
    {
        // A camera may have gone with its screen in the meantime, hence the Alive check.
        disabledCameras.ForEach(camera => camera.Alive?.Enabled = true);
        disabledCameras.Clear();
    }
}
