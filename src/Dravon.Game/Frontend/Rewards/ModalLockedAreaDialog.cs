namespace Dravon;

/// <summary>Tells from which level the cartels or another boat are open.</summary>
public sealed class ModalLockedAreaDialog : ModalTimelineDialog
{
    public static ModalLockedAreaDialog? FetchDialog() => Fetch<ModalLockedAreaDialog>("UIRoot:Locked_Area");

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <summary>The texts are in the player's language already.</summary>
    /// <param name="type">"Clan" or "Backpack" for its picture.</param>
    public static void InvokeAsync(string banner, string description, string levelInfo, int levelNumber, string type) =>
        InvokeWhenLoaded("Dialogs", FetchDialog, dialog =>
            dialog.Alive?.InvokeDialog(banner, description, levelInfo, levelNumber, type));

    public void InvokeDialog(string banner, string description, string levelInfo, int levelNumber, string type)
    {
        if (IsOpen)
            return;

        Host.Need<UIGrid>("Backpack").SetDrawn(type == "Backpack");
        Host.Need<UIGrid>("Clan").SetDrawn(type == "Clan");
        Host.Need<UITextBlock>("Text:Banner").Text = banner;
        Host.Need<UITextBlock>("Text:Description").Text = description;
        Host.Need<UITextBlock>("Text:LevelInfo").Text = levelInfo;
        Host.Need<UITextBlock>("TextBlock:LevelNumber").Text = MenuMode_Helpers.FormatNumber(levelNumber);
        PlayIn(applyContentFade: false);
    }

    public override void DismissDialogI() => ShowDialog(false, applyContentFade: false);
}
