namespace Dravon;

/// <summary>The elements of the overlay scene, which belong to no one screen.</summary>
public sealed class UIElementContainer(SceneObject? overlayScene, UIElement? overlays)
{
    public UIElement? UiElement_commonDialog { get; } =
        MenuController.FindUIElement(overlayScene, "UIRoot:GenericDialog");

    public UIElement? UiElement_waitDialog { get; } = MenuController.FindUIElement(overlayScene, "UIRoot:Wait");

    public UIElement? UiElement_topStrip { get; } = MenuController.FindUIElement(overlayScene, "UIRoot:TopStrip");

    public UIElement? UiElement_bottomStrip { get; } = MenuController.FindUIElement(overlayScene, "UIRoot:BottomStrip");

    public UIElement? UiElement_leftStrip { get; } = MenuController.FindUIElement(overlayScene, "UIRoot:LeftStrip");

    public UIElement? UiElement_tutorialDialog { get; } =
        MenuController.FindUIElement(overlayScene, "UIRoot:TutorialDialog");

    public UIElement? UiElement_toolTipDialog { get; } = MenuController.FindUIElement(overlayScene, "UIRoot:ToolTip");

    public UIElement? UiElement_playerStats { get; } = MenuController.FindUIElement(overlayScene, "UIRoot:PlayerStats");

    /// <summary>By slot: the light ones, then the dark ones.</summary>
    public List<FaderImage> UiElement_faderImages { get; } =
    [
        .. FindFaders(overlays, "Image:Fader_", isDark: false),
        .. FindFaders(overlays, "Image:DarkFader_", isDark: true),
    ];

    internal UIElement?[] All =>
    [
        UiElement_commonDialog, UiElement_waitDialog, UiElement_topStrip, UiElement_bottomStrip, UiElement_leftStrip,
        UiElement_tutorialDialog, UiElement_toolTipDialog, UiElement_playerStats,
        .. UiElement_faderImages.Select(image => image.UiBorder),
    ];

    static IEnumerable<FaderImage> FindFaders(UIElement? overlays, string prefix, bool isDark)
    {
        for (var n = 0; Helper.FindInChildren<UIBorder>(overlays, prefix + n) is var border && border != null; n++)
            yield return new(border, isDark, border.Host.GetOrAdd<UIFader>());
    }

    /// <summary>One sheet that can darken the screen behind a dialog.</summary>
    public sealed record FaderImage(UIBorder UiBorder, bool IsDark, UIFader Fader);
}
