using FontSchemeType = Dravon.UITextBlock.FontSchemeType;

namespace Dravon;

/// <summary>One row of a leaderboard: its place, a name with a line below it, and the value it is ranked by.</summary>
/// <remarks>Filling a row sets all that it shows, so it can be filled again with anybody.</remarks>
public abstract class LeaderboardEntryItemBase
{
    public enum Content { None, Trophies, XP, PVPGold, PVPOil, PVPElixir, PVPAttack, PVPRevenge, Legend, EventPoints }

    /// <summary>The gap between the top of a board and the rows around the player.</summary>
    public const int SpacerAroundUs = 80;

    const int LastWithMedal = 3;

    static readonly Colour ColorBackgroundDefault = Colour.FromBytes(230, 223, 201);
    static readonly Colour ColorBackgroundOwn = Colour.FromBytes(38, 124, 173);
    static readonly Colour ColorBkgndHilightDefault = Colour.FromBytes(244, 244, 225);
    static readonly Colour ColorBkgndHilightOwn = Colour.FromBytes(38, 124, 173);
    static readonly Colour ColorDividerDefault = Colour.FromBytes(172, 167, 151);
    static readonly Colour ColorDividerOwn = Colour.FromBytes(69, 194, 226);
    static readonly Colour ColorTextDefault = Colour.FromBytes(30, 30, 30);
    static readonly Colour ColorTextOwn = Colour.White;

    UIElement uiPanel = null!, uiSkipped = null!, uiSectionAvatar = null!, uiSectionXP = null!, uiSectionCommodity = null!;
    UIBorder uiBorderBackgroundLeft = null!, uiBorderBackgroundMiddle = null!, uiBorderBackgroundRight = null!;
    UIBorder[] uiBorderDividers = [];
    UIImage uiImagePosition = null!, uiImageAvatar = null!, uiImageAvatarOverlay = null!, uiImageInfoIcon = null!;
    UIImage uiImageXPProgress = null!, uiImageCommodity = null!;
    UISystemText uiSystemTextName = null!, uiSystemTextInfo = null!;
    UITextBlock uiTextBlockPosition = null!, uiTextBlockXPLevel = null!, uiTextBlockXPProgress = null!;
    UITextBlock uiTextBlockCommodityCount = null!, uiTextBlockCommoditySubT = null!;
    Thickness panelMargin = null!;

    protected XUIButton ButtonPanel { get; } = new();

    protected XUIButton ButtonMenu { get; } = new();

    public static SceneObject? CreateGO() => MenuController.Instance.UiPrefabs?.PrefabLeaderboardEntryItem.Alive?.Copy();

    /// <summary>A new row in the list; null if the template is missing.</summary>
    public static TRow? CreateAndBind<TRow>(UIPanel list)
        where TRow : LeaderboardEntryItemBase, new()
    {
        if (CreateGO().Alive is not { } panel)
            return null;

        var row = new TRow();
        row.Bind(panel);
        list.AddChild(row.GetUIElement());
        return row;
    }

    public void Bind(SceneObject panel)
    {
        uiPanel = panel.Get<UIElement>()!;
        panelMargin = uiPanel.Margin;
        uiBorderBackgroundLeft = panel.Need<UIBorder>("Border: Background Left");
        uiBorderBackgroundMiddle = panel.Need<UIBorder>("Border: Background Middle");
        uiBorderBackgroundRight = panel.Need<UIBorder>("Border: Background Right");
        uiBorderDividers = Array.FindAll(panel.AllBelow<UIBorder>(), border => border.Host.Name == "Border:Divider");
        uiSkipped = panel.Need<UIElement>("TextBlock: Skipped");
        uiImagePosition = panel.Need<UIImage>("Image: Position");
        uiTextBlockPosition = panel.Need<UITextBlock>("TextBlock: Position");
        uiSectionAvatar = panel.Need<UIElement>("Grid: Avatar");
        uiImageAvatar = panel.Need<UIImage>("Image: Avatar");
        uiImageAvatarOverlay = panel.Need<UIImage>("Image: Avatar Overlay");
        uiSystemTextName = panel.Need<UISystemText>("SystemText: Name");
        uiImageInfoIcon = panel.Need<UIImage>("Image: Info Icon");
        uiSystemTextInfo = panel.Need<UISystemText>("SystemText: Info");
        uiSectionXP = panel.Need<UIElement>("Grid: XP");
        uiTextBlockXPLevel = uiSectionXP.Host.Need<UITextBlock>("TextBlock: XP Level");
        uiTextBlockXPProgress = uiSectionXP.Host.Need<UITextBlock>("TextBlock: XP Progress");
        uiImageXPProgress = uiSectionXP.Host.Need<UIImage>("Image: XP Progress");
        uiSectionCommodity = panel.Need<UIElement>("Grid: Commodity");
        uiImageCommodity = panel.Need<UIImage>("Image: Commodity");
        uiTextBlockCommodityCount = panel.Need<UITextBlock>("TextBlock: Commodity");
        uiTextBlockCommoditySubT = panel.Need<UITextBlock>("TextBlock: Commodity Subtitle");
        ButtonPanel.Bind(panel.Get<UIButton>(), OnClickPanel, XUIButton.StateType.AnimateSizeTween);
        ButtonMenu.Bind(panel.Need<UIButton>("Button: Menu"), OnClickMenu, XUIButton.StateType.AnimateImageBrightness);
    }

    public UIElement GetUIElement() => uiPanel;

    public void SetSpaceAbove(int spacer) => uiPanel.Margin = panelMargin.WithMoreOnTop(spacer);

    /// <param name="skipped">Dots stand for the places between this row and the one above.</param>
    public void ShowSkipped(bool skipped) => uiSkipped.SetDrawn(skipped);

    protected virtual void OnClickPanel(UIControl control)
    {
    }

    protected virtual void OnClickMenu(UIControl control)
    {
    }

    protected void PopulateColours(bool own)
    {
        uiBorderBackgroundLeft.VertexColour = own ? ColorBackgroundOwn : ColorBackgroundDefault;
        uiBorderBackgroundRight.VertexColour = uiBorderBackgroundLeft.VertexColour;
        uiBorderBackgroundMiddle.VertexColour = own ? ColorBkgndHilightOwn : ColorBkgndHilightDefault;
        var ink = own ? ColorTextOwn : ColorTextDefault;
        foreach (var text in (ReadOnlySpan<UITextBlock>)[uiTextBlockPosition, uiTextBlockCommodityCount, uiTextBlockCommoditySubT])
            text.FontColour = ink;
        foreach (var text in (ReadOnlySpan<UISystemText>)[uiSystemTextName, uiSystemTextInfo])
        {
            text.FontColour = ink;
            text.FontScheme = own ? FontSchemeType.LightMono : FontSchemeType.DarkMono;
        }

        foreach (var divider in uiBorderDividers)
            divider.VertexColour = own ? ColorDividerOwn : ColorDividerDefault;
    }

    protected void PopulatePosition(int position)
    {
        var hasMedal = position <= LastWithMedal;
        uiImagePosition.SetDrawn(hasMedal);
        uiTextBlockPosition.Text = hasMedal ? "" : $"{position}.";
        if (hasMedal)
            uiImagePosition.AtlasSprite = $"Icon_Top_Player{position}";
    }

    /// <param name="avatar">The cartel icon before the name; null for none.</param>
    /// <param name="info">The line below the name; null for none.</param>
    /// <param name="infoIcon">The cartel icon before that line; null for none.</param>
    protected void PopulateNames(int? avatar, MetaUTF8String? name, string? info, int? infoIcon)
    {
        uiSectionAvatar.SetShown(avatar != null);
        uiImageAvatarOverlay.SetShown(false);
        ShowCartelIcon(uiImageAvatar, avatar);
        uiSystemTextName.Text = $"{name}";
        uiSystemTextInfo.SetShown(info != null);
        uiSystemTextInfo.Text = info ?? "";
        ShowCartelIcon(uiImageInfoIcon, infoIcon);
    }

    /// <summary>A captain's experience as their level, anything else as an amount.</summary>
    protected void PopulateContent(Content content, long value, string? subtitle)
    {
        if (content == Content.XP)
            PopulateLevel(value);
        else
            PopulateAmount(content, value, subtitle);
    }

    protected void PopulateAmount(Content content, long value, string? subtitle)
    {
        var sprite = SpriteOf(content);
        uiSectionXP.SetShown(false);
        uiSectionCommodity.SetShown(sprite != null);
        if (sprite == null)
            return;

        uiImageCommodity.AtlasSprite = sprite;
        uiTextBlockCommodityCount.Text = MenuMode_Helpers.FormatNumber(value);
        uiTextBlockCommoditySubT.Text = subtitle ?? "";
        uiTextBlockCommoditySubT.SetShown(!string.IsNullOrEmpty(subtitle));
    }

    void PopulateLevel(long xp)
    {
        uiSectionXP.SetShown(true);
        uiSectionCommodity.SetShown(false);
        MenuMode_Helpers.GetXPProgress(xp, out var level, out var progress, out var required, out var colour);
        uiImageXPProgress.VertexColour = colour;
        uiImageXPProgress.FillAmount = required == 0 ? 1 : (float)progress / required;
        uiTextBlockXPProgress.Text = MenuMode_Helpers.FormatXPProgress(progress, required);
        uiTextBlockXPLevel.Text = MenuMode_Helpers.FormatNumber(level);
    }

    static void ShowCartelIcon(UIImage image, int? icon)
    {
        image.SetShown(icon != null);
        if (icon is not { } index)
            return;

        image.Atlas = MenuController.Instance.UiAtlases?.AtlasCartelIcons;
        image.AtlasSprite = MenuMode_Helpers.GetCartelIconFromIndex(index);
    }

    static string? SpriteOf(Content content) => content switch
    {
        Content.Trophies => Commodities.Trophy,
        Content.XP => Commodities.XP,
        Content.PVPGold => Commodities.Gold,
        Content.PVPOil => Commodities.Oil,
        Content.PVPElixir => Commodities.Elixir,
        Content.PVPAttack => "Icon_PVP_ATK",
        Content.PVPRevenge => "Icon_PVP_RVG",
        Content.Legend => Leaderboards.LegendPoints,
        Content.EventPoints => "Event_Icons_Points",
        Content.None => null,
    };
}
