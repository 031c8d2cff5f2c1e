namespace Dravon;

/// <summary>The templates, atlases and materials that the screens share.</summary>
public sealed class MenuControllerAssets : MonoSingleton<MenuControllerAssets>
{
    public UIPrefabContainer UiPrefabs = new();
    public UIAtlases UiAtlases = new();
    public UIFontContainer UiFonts = new();
    public UIMaterialContainer UiMaterials = new();
}
