namespace Dravon;

/// <summary>A counter at the top of the screen: a number, perhaps a bar, and a tooltip for a tap.</summary>
public abstract class UICounter : Script
{
    static readonly Vector2 PressedScale = new(0.9f);

    protected UIElement Element { get; private set; } = null!;

    protected UIImage? ImageFill { get; private set; }

    protected UITextBlock? TextBlockAmount { get; private set; }

    /// <summary>Null for a counter whose amount cannot be added to from here.</summary>
    protected XUIButton? ButtonAdd { get; private set; }

    protected static ProfileManager Profile => ProfileManager.Instance;

    protected override void OnCreated()
    {
        Element = Get<UIElement>()!;
        ImageFill = Host.Below<UIImage>("Image:Fill");
        TextBlockAmount = Host.Need<UITextBlock>("TextBlock:Amount");
        if (Host.Below<UIButton>("Button:Add").Alive is { } add)
        {
            ButtonAdd = new XUIButton();
            ButtonAdd.Bind(add, _ => OnAdd(), XUIButton.StateType.AnimateBorderColours);
            ButtonAdd.InstallEventHandlers();
        }

        if (Host.Below<UIButton>("Button:ToolTip").Alive is not { } buttonToolTip)
            return;

        buttonToolTip.OnClickEvent += _ => Element.Scale = PressedScale;
        buttonToolTip.OnLeaveEvent += _ => Element.Scale = Vector2.One;
        buttonToolTip.OnReleaseEvent += OnReleaseToolTip;
    }

    protected override void OnDestroyed() => ButtonAdd?.RemoveEventHandlers();

    protected abstract string ToolTip();

    protected virtual void OnAdd()
    {
    }

    void OnReleaseToolTip(UIControl button)
    {
        Element.Scale = Vector2.One;
        Audio.Post("Hud/Select");
        ModalToolTipDialog.ShowTip(button, ToolTip());
    }
}
