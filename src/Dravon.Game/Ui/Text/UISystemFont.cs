namespace Dravon;

/// <summary>A font in which whole texts are rendered at once. Sizes are SD pixels.</summary>
public sealed class UISystemFont
{
    /// <summary>Also the name of its file.</summary>
    public string Name = "";

    public string FamilyName = "";
    public int FontSize = 32;
    public bool FixedWidthDigits;
    public bool Bold;
    public bool Italic;
    public int OutlineSize;
    public int DropShadowSize;
    public string MaterialResource = "";

    [Runtime]
    public Material? FontMaterial { get; private set; }

    public void Init()
    {
        LoadResources();
        if (FontMaterial == null)
            FontMaterial = UIShaders.NewMaterial(UIShaders.Transparent);
    }

    public void LoadResources()
    {
        UIFont.RegisterOnce(Name, FamilyName);
        FontMaterial = UIFont.LoadResource<Material>(MaterialResource);
    }

    public void TextureRebuildCallback()
    {
        Init();
        EventManager.BroadcastEvent(UIFontManager.FontChanged, null, null);
    }
}
