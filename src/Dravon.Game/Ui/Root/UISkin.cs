namespace Dravon;

/// <summary>A named set of pictures that stand in for the sprites of a root's borders and images.</summary>
public sealed class UISkin(string name = "")
{
    public sealed class UIStyle
    {
        /// <summary>That of the sprite it replaces.</summary>
        public string Name = "";

        public string TexturePath = "";

        /// <summary>The insets of a nine-slice, in pixels.</summary>
        public Thickness Border = new();

        public bool MirrorHorizontally;
        public bool MirrorVertically;

        public Texture? Texture { get; set; }
    }

    const string ServerContent = "Server/data";

    public string Name = name;
    public string Content = ServerContent;

    /// <summary>The skin that is asked for the styles which this one lacks.</summary>
    public string? DerivedFrom;

    public List<UIStyle> Styles = [];

    public static string GetContentRootPath(bool shortVersion) =>
        shortVersion ? ServerContent : UIUtility.AuthoringFolder(ServerContent);

    public static string GetLocalRootPath() => UIUtility.AuthoringFolder("Data/UI/Skins");

    public static string GetDeployRootPath() => UIUtility.AuthoringFolder("Server/code/Data/UI/Skins");

    public static string GetServerSkinPath() => "UI/Skins";

    public string ContentID(UIStyle style) => $"{Content}:{style.Name}";

    public UIStyle? GetStyle(string? styleName) => GetStyleRecursive(styleName, []);

    /// <param name="checkedSkins">Ends a chain of skins that leads back to itself.</param>
    public UIStyle? GetStyleRecursive(string? styleName, List<UISkin> checkedSkins)
    {
        if (checkedSkins.Contains(this))
            return null;

        var own = Styles.Find(style => style.Name == styleName);
        if (own != null || string.IsNullOrEmpty(DerivedFrom))
            return own;

        checkedSkins.Add(this);
        return UIManager.GetSkin(DerivedFrom)?.GetStyleRecursive(styleName, checkedSkins);
    }
}
