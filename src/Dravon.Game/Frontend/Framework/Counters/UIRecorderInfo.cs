namespace Dravon;

/// <summary>The recorder's badge among the counters. With nothing that records, it stays hidden.</summary>
public sealed class UIRecorderInfo : Script
{
    readonly XUIButtonSet buttons = new();

    public static bool GetIsVisible() => false;

    protected override void OnCreated()
    {
        Get<UIElement>().Alive?.SetDrawn(GetIsVisible());
        buttons.Bind(Host, "Button: Start", _ => ModalRecorderDialog.InvokeAsync());
        buttons.Bind(Host, "Button: Stop", _ => ModalRecorderDialog.InvokeAsync(), XUIButton.StateType.AnimateSize);
    }

    protected override void OnEnabled() => buttons.InstallEventHandlers();

    protected override void OnDisabled() => buttons.RemoveEventHandlers();
}
