namespace Dravon;

/// <summary>Leads from home to the sea map, where raids begin.</summary>
public sealed class UIAttackButton : UIHomeButton
{
    protected override void OnCreated() => Button.Bind(
        Host.Need<UIButton>("Button:Attack"), _ => MenuController.TransitionToMode(MenuModes.Archipelago),
        XUIButton.StateType.AnimateImageBrightness);
}
