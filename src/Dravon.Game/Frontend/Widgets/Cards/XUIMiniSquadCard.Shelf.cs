using FillDirectionType = Dravon.UIElement.FillDirectionType;

namespace Dravon;

// The shelf below the picture: a bar for level or health, a strip of text in its place, or news of a promotion.
public sealed partial class XUIMiniSquadCard
{
    public enum OverlayType { None, Red, Green, Black, Commodity, Empty }

    /// <summary>The arrow covers the bar's start, so an empty bar still shows this much.</summary>
    const float LeastFill = 0.15f;

    /// <summary>On a smaller tile the level stands alone, in letters that can be read.</summary>
    const float LeastWidthForLimit = 90, FontScaleAlone = 1.35f;

    const float OverlayTimerSlotDuration = 1;
    const float PromotionSweepSeconds = 1.5f;

    UIGrid? uiGridXP, uiGridOverlay;
    UIBorder? uiBorderOverlay;
    UIImage? uiImageXP, uiImageXPArrow;
    UITextBlock? uiTextBlockXP, uiTextBlockXPAlternate, uiTextBlockOverlay;
    OverlayType overlayUserType;
    string overlayUserText = "";
    bool overlayShowPromotion;

    /// <summary>Which of the two texts that take turns was drawn last; -1 for neither.</summary>
    int overlaySlot = -1;

    string xpOriginalBarImage = "SquadCard_BarBlue";
    float xpOriginalBarFillAmount;

    /// <summary>How full the bar of a level is drawn.</summary>
    public static float LevelFill(float amount, int limit)
    {
        var least = amount >= limit && limit > 0 ? 0 : LeastFill;
        return least + (1 - least) * Share(amount, limit);
    }

    public static string LevelText(int amount, int limit) =>
        $"{MenuMode_Helpers.FormatNumber(amount)}/{MenuMode_Helpers.FormatNumber(limit)}";

    public void ShowXP()
    {
        if (SquadDefinition is not { } step)
            return;

        var (level, limit) = (SquadCardDefinition.GetLevel(metaCard!), SquadCardDefinition.GetMaxLevel(step));
        ShowXP(level, limit, canPromote: level >= limit);
    }

    public void ShowXP(int amount, int limit, bool canPromote)
    {
        var isSmall = GetUIElement().Alive is { Width: < LeastWidthForLimit };
        ShowBar(
            canPromote ? "SquadCard_BarGreen" : "SquadCard_BarBlue", LevelFill(amount, limit),
            isSmall ? MenuMode_Helpers.FormatNumber(amount) : LevelText(amount, limit),
            canPromote ? "SquadCard_ArrowGreen" : amount < limit ? "SquadCard_Arrow" : null);
        if (isSmall)
            uiTextBlockXP.Alive?.FontScale = FontScaleAlone;
    }

    /// <summary>Health in place of the level, as in a raid.</summary>
    public void ShowHP(float amount, float limit)
    {
        var share = Share(amount, limit);
        var text = MenuMode_Helpers.FormatPercentage(MathF.Ceiling(share * 100));
        ShowBar("SquadCard_BarRed", LeastFill + (1 - LeastFill) * share, text, "SquadCard_Health");
    }

    public void HideXP() => Switch(uiGridXP, false);

    /// <summary>Covers the bar with a strip of text.</summary>
    public void ShowOverlay(OverlayType type, string? text = null)
    {
        (overlayUserType, overlayUserText, overlaySlot) = (type, type == OverlayType.None ? "" : text ?? "", -1);
        Update();
    }

    public void HideOverlay() => ShowOverlay(OverlayType.None);

    public void ShowCountOverlay(string count, bool onlySquadCards)
    {
        if (!onlySquadCards || SquadDefinition != null)
            ShowOverlay(OverlayType.Black, count);
    }

    public void ShowCountOverlay(int count, bool onlySquadCards) =>
        ShowCountOverlay($"x{MenuMode_Helpers.FormatNumber(count)}", onlySquadCards);

    /// <summary>Lets the shelf tell of a promotion that runs or could begin, from the next second on.</summary>
    public void ShowPromoteOverlay(bool show) => overlayShowPromotion = show;

    public void Update()
    {
        var left = overlayShowPromotion && metaCard != null ? metaCard.TimeTillUpgrade() : TimeSpan.Zero;
        var upgrading = left > TimeSpan.Zero;
        var slot = (int)(Clock.Now % (2 * OverlayTimerSlotDuration) / OverlayTimerSlotDuration);
        if (slot != overlaySlot)
        {
            overlaySlot = slot;
            DrawOverlay(PromotionText(left, slot));
        }

        if (uiImageXP == null)
            return;

        var sweep = (float)(Clock.Now % (2 * PromotionSweepSeconds)) / PromotionSweepSeconds;
        var emptying = upgrading && sweep >= 1;
        uiImageXP.FillType = emptying ? FillDirectionType.RightToLeft : FillDirectionType.LeftToRight;
        uiImageXP.FillAmount = !upgrading ? xpOriginalBarFillAmount : emptying ? 2 - sweep : sweep;
        uiImageXP.AtlasSprite = upgrading ? "SquadCard_BarYellow" : xpOriginalBarImage;
    }

    static float Share(float amount, float limit) => limit == 0 ? 0 : Maths.Clamp01(amount / limit);

    static Colour ColourOf(OverlayType type) => type switch
    {
        OverlayType.Red => Colour.FromBytes(248, 56, 69),
        OverlayType.Green => Colour.FromBytes(116, 220, 0),
        OverlayType.Commodity => ColourCardBkgndCommodity,
        OverlayType.Empty => Colour.FromBytes(31, 59, 82),
        OverlayType.None or OverlayType.Black => Colour.Black,
    };

    string? PromotionText(TimeSpan left, int slot)
    {
        if (left > TimeSpan.Zero)
        {
            return slot == 1
                ? TextManager.Msg("MINISQUADCARD_Overlay_Promoting")
                : MenuMode_Helpers.FormatTimeShort(left);
        }

        return slot == 1 && CheckPromotionPossibility() ? TextManager.Msg("MINISQUADCARD_Overlay_CanPromote") : null;
    }

    /// <summary>Asked anew each time, because medals come and boats grow while the card is on the screen.</summary>
    bool CheckPromotionPossibility() =>
        overlayShowPromotion && metaCard != null && SquadCardDefinition.GetOpenPromotion(metaCard) != null;

    void DrawOverlay(string? promotion)
    {
        var strip = promotion == null && overlayUserText.Length > 0;
        Switch(uiGridOverlay, strip);
        uiGridXP.Alive?.SetDrawn(!strip);
        uiTextBlockXP.Alive?.SetDrawn(promotion == null);
        uiTextBlockXPAlternate.Alive?.SetDrawn(promotion != null);
        if (promotion != null)
        {
            uiTextBlockXPAlternate.Alive?.Text = promotion;
            return;
        }

        var colour = showAsGreyedOut ? GetAsGrey(ColourOf(overlayUserType)) : ColourOf(overlayUserType);
        uiBorderOverlay.Alive?.Colour = colour.WithAlpha(uiBorderOverlay!.Colour.A);
        uiTextBlockOverlay.Alive?.Text = overlayUserText;
    }

    void ShowBar(string sprite, float fill, string text, string? sign)
    {
        (xpOriginalBarImage, xpOriginalBarFillAmount) = (sprite, fill);
        uiImageXP.Alive?.AtlasSprite = sprite;
        uiImageXP.Alive?.FillAmount = fill;
        uiTextBlockXP.Alive?.Text = text;
        uiTextBlockXP.Alive?.SetDrawn(true);
        uiTextBlockXPAlternate.Alive?.SetDrawn(false);
        if (sign != null)
            uiImageXPArrow.Alive?.AtlasSprite = sign;

        Switch(uiImageXPArrow, sign != null);
        Switch(uiGridXP, true);
    }

    void BindShelf(SceneObject tile)
    {
        uiGridXP = tile.Below<UIGrid>("Grid: XP");
        uiGridOverlay = tile.Below<UIGrid>("Grid: Overlay");
        uiBorderOverlay = tile.Below<UIBorder>("Border: Overlay");
        uiImageXP = tile.Below<UIImage>("Image: XP");
        uiImageXPArrow = tile.Below<UIImage>("Image: XP Arrow");
        uiTextBlockXP = tile.Below<UITextBlock>("TextBlock: XP");
        uiTextBlockXPAlternate = tile.Below<UITextBlock>("TextBlock: XP Alternate");
        uiTextBlockOverlay = tile.Below<UITextBlock>("TextBlock: Overlay");
    }
}
