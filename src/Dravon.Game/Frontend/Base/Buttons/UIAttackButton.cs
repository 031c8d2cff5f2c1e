namespace Dravon;

/// <summary>Leads from home to the sea map, where raids begin.</summary>
public sealed class UIAttackButton : Script
{
    readonly XUIButton button = new();

    protected override void OnCreated() => button.Bind(
        Host.Need<UIButton>("Button:Attack"), _ => MenuController.TransitionToMode(MenuModes.Archipelago),
        XUIButton.StateType.AnimateImageBrightness);

    protected override void OnEnabled() => button.InstallEventHandlers();

    protected override void OnDisabled() => button.RemoveEventHandlers();
}
