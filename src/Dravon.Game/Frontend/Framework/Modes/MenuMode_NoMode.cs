namespace Dravon;

/// <summary>The state between two screens, and between the boot and the first.</summary>
public sealed class MenuMode_NoMode : MenuMode
{
    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        ModalTopStripDialog.ShowBackButton(null, 0, 0);
    }

    public override void End(MenuController menu, int nextMode)
    {
        base.End(menu, nextMode);
        ModalTopStripDialog.HideBackButton();
    }
}
