namespace Dravon;

/// <summary>
/// Tells the material of the border on its object how wide it is drawn, so that it can repeat its pattern.
/// </summary>
public sealed class UITitleBarTextureScaler : Script
{
    UIBorder? cachedBorder;
    float toldWidth = -1;

    protected override void OnStarted() => cachedBorder = Get<UIBorder>();

    protected override void OnLateStep()
    {
        if (cachedBorder == null || cachedBorder.RenderSize.Width == toldWidth)
            return;

        toldWidth = cachedBorder.RenderSize.Width;
        cachedBorder.SetMaterialValue("_PanelWidth", toldWidth);
    }
}
