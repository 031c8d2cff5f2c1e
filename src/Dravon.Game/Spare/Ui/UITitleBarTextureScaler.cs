namespace Dravon;

/// <summary>
/// Tells the material of the border on its object how many reference units wide it is, for its pattern.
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
        cachedBorder.SetMaterialValue("_PanelWidth", toldWidth / UIManager.DefinitionScalar);
    }
}
