namespace Dravon;

/// <summary>Opens the club of the island's guests.</summary>
public sealed class UIVIPClubButton : MonoSingleton<UIVIPClubButton>
{
    readonly XUIButton button = new();

    protected override void OnCreated() => button.Bind(
        Host.Need<UIButton>("Button:VIPClub"), _ => MenuController.TransitionToMode(MenuModes.VIP),
        XUIButton.StateType.AnimateImageBrightness);

    protected override void OnEnabled()
    {
        button.InstallEventHandlers();
        button.EnableButton(MenuController.HasMode(MenuModes.VIP));
        button.SetVisibility(UIElement.VisibilityType.Visible);
    }

    protected override void OnDisabled() => button.RemoveEventHandlers();

    public UIButton? GetUIButton() => button.GetUIButton();
}
