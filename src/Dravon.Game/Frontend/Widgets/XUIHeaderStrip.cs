/*
 * Fills and colours the elements at the head of a screen. Bind comes first: it looks the elements
 * up and hides the optional details, and until then the setters of texts and images have nothing
 * to act on. To fade in new content, the owner calls AlphaOutDetails, fills the fields, calls
 * FadeInDetails and then Update in every step. The progress of the fade has no timer of its own;
 * it is the alpha in the font colour of the name.
 */
namespace Dravon;

/// <summary>The head of a screen about one thing: its icon, name, number, kind, prestige and a menu button.</summary>
public sealed class XUIHeaderStrip
{
    readonly XUIButton buttonMenu = new();
    UIElement? uiRoot;
    UIGrid? uiGridImage1, uiGridImage3;
    UIImage? uiImageImage1;
    UITextBlock? uiTextBlock3, uiTextBlockNumber, uiTextBlockName, uiTextBlockType;
    UISystemText? uiSystemTextName;
    /// <summary>
    /// Read at the moment of the click, so ShowMenu can exchange it without binding the button
    /// again.
    /// </summary>
    Action? onClickMenu;
    bool fadeInDetails;

    /// <summary>Leaves only the name and the prestige badge showing.</summary>
    public void Bind(UIElement header)
    {
        var host = (uiRoot = header).Host;
        uiGridImage1 = host.Need<UIGrid>("Grid: Image 1");
        uiImageImage1 = host.Need<UIImage>("Image: Image 1");
        uiGridImage3 = host.Below<UIGrid>("Grid: Image 3");
        // The badge is optional: its text is looked up only if its grid exists, and without it the
        // prestige methods change nothing.
        uiTextBlock3 = uiGridImage3 == null ? null : host.Need<UITextBlock>("TextBlock: Prestige");
        uiTextBlockNumber = host.Need<UITextBlock>("TextBlock: Number");
        uiSystemTextName = host.Need<UISystemText>("SystemText: Name");
        uiTextBlockName = host.Need<UITextBlock>("TextBlock: Name");
        uiTextBlockType = host.Need<UITextBlock>("TextBlock: Type");
        buttonMenu.Bind(
            host.Need<UIButton>("Button: Menu"), _ => onClickMenu?.Invoke(),
            XUIButton.StateType.AnimateImageBrightness);
        host.Below<UIElement>("Grid: XP").Alive?.SetShown(false);

        HideImage1();
        HideNumber();
        HideType();
        HideMenu();
    }

    public UIElement? GetUI() => uiRoot;

    public XUIButton GetMenuButton() => buttonMenu;

    public void ShowImage1(UIAtlas? atlas, string sprite)
    {
        uiImageImage1.Alive?.Atlas = atlas;
        uiImageImage1.Alive?.AtlasSprite = sprite;
        uiGridImage1.Alive?.SetShown(true);
    }

    public void HideImage1() => uiGridImage1.Alive?.SetShown(false);

    public void ShowNumber(string text) => Show(uiTextBlockNumber, text);

    public void HideNumber() => uiTextBlockNumber.Alive?.SetShown(false);

    public void ShowType(string text) => Show(uiTextBlockType, text);

    public void HideType() => uiTextBlockType.Alive?.SetShown(false);

    /// <param name="useSystemFont">For what a player wrote.</param>
    public void SetName(string name, bool useSystemFont)
    {
        // One of the two name elements shows at a time, and GetColourName relies on that to pick
        // the right one. The hidden one keeps its old text.
        uiSystemTextName.Alive?.SetShown(useSystemFont);
        uiTextBlockName.Alive?.SetShown(!useSystemFont);
        if (useSystemFont)
            uiSystemTextName.Alive?.Text = name;
        else
            uiTextBlockName.Alive?.Text = name;
    }

    public Colour GetColourName() => uiSystemTextName.Alive is { Visibility: UIElement.VisibilityType.Visible } written
        ? written.FontColour
        : uiTextBlockName.Alive?.FontColour ?? Colour.White;

    /// <summary>
    /// Colours both name elements, so that a later SetName may switch between them without a change
    /// of colour.
    /// </summary>
    public void SetColourName(Colour colour)
    {
        uiSystemTextName.Alive?.FontColour = colour;
        uiTextBlockName.Alive?.FontColour = colour;
    }

    public Colour GetColourType() => uiTextBlockType.Alive?.FontColour ?? Colour.White;

    public void SetColourType(Colour colour) => uiTextBlockType.Alive?.FontColour = colour;

    public Colour GetColourImage1() => uiImageImage1.Alive?.VertexColour ?? Colour.White;

    public void SetColourImage1(Colour colour) => uiImageImage1.Alive?.VertexColour = colour;

    /// <summary>A level below 1 has no badge.</summary>
    public void ShowPrestigeImage(int level)
    {
        uiGridImage3.Alive?.SetShown(level >= 1);
        uiTextBlock3.Alive?.Text = $"{level}";
    }

    public void HidePrestigeImage() => uiGridImage3.Alive?.SetShown(false);

    public void ShowMenu(Action? onClick)
    {
        // With null the button still appears, but a click on it does nothing.
        onClickMenu = onClick;
        buttonMenu.InstallEventHandlers();
        buttonMenu.SetVisibility(UIElement.VisibilityType.Visible);
    }

    public void HideMenu()
    {
        onClickMenu = null;
        buttonMenu.RemoveEventHandlers();
        buttonMenu.SetVisibility(UIElement.VisibilityType.Collapsed);
    }

    /// <summary>Hides icon, name and kind at once, to be filled anew and faded in.</summary>
    public void AlphaOutDetails() => SetDetailsAlpha(0);

    /// <summary>
    /// Without AlphaOutDetails before it there is nothing to see: a name that is already opaque
    /// ends the fade at the next update.
    /// </summary>
    public void FadeInDetails(bool state) => fadeInDetails = state;

    public void Update()
    {
        if (!fadeInDetails || uiTextBlockName == null)
            return;

        // The alpha is read from this text block even if the system font element is the one
        // showing, which works because SetDetailsAlpha writes both. With a duration of 0.4 and
        // steps of 0.1 seconds each step adds 0.25, so the fourth reaches 1 and ends the fade. A
        // name colour set midway with an alpha of 1 ends it early.
        var alpha = uiTextBlockName.FontColour.A
            + Clock.Delta / MetaConstsManager.MetaConsts.UiElementGenericFadeInDuration;
        // Once the sum is 1 or more the flag drops, and exactly 1 is written, so no alpha goes
        // beyond it.
        fadeInDetails = alpha < 1;
        SetDetailsAlpha(fadeInDetails ? alpha : 1);
    }

    static void Show(UITextBlock? block, string text)
    {
        block.Alive?.Text = text;
        block.Alive?.SetShown(true);
    }

    /// <summary>
    /// Replaces only the alpha, so a tint given to the icon, kind or name survives the fade.
    /// Number, badge and menu button are not part of it.
    /// </summary>
    void SetDetailsAlpha(float alpha)
    {
        SetColourImage1(GetColourImage1().WithAlpha(alpha));
        SetColourType(GetColourType().WithAlpha(alpha));
        uiSystemTextName.Alive?.FontColour = uiSystemTextName!.FontColour.WithAlpha(alpha);
        uiTextBlockName.Alive?.FontColour = uiTextBlockName!.FontColour.WithAlpha(alpha);
    }
}
