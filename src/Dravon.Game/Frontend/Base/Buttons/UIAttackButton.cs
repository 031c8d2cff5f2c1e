namespace Dravon;

/// <summary>Leads from home to the sea map, where raids begin.</summary>
public sealed class UIAttackButton : UIHomeButton
{
    protected override void OnCreated() => Button.Bind(
        Host.Need<UIButton>("Button:Attack"), _ => MenuMode_Archipelago.Open(new Destination.NextIsland()),
        XUIButton.StateType.AnimateImageBrightness);
}
