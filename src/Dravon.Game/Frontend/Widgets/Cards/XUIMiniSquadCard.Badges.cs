using SortCriteria = Dravon.XUIGroupedCardList.UICardGroup.SortCriteria;

namespace Dravon;

// What lies over the picture: rank, element, prestige, the mark of a new card, and one figure.
public sealed partial class XUIMiniSquadCard
{
    UIGrid? uiGridRank, uiGridRankContent, uiGridPrestige, uiGridNew;
    UIImage? uiImageStar, uiImageRank, uiImageElement, uiImagePrestige, uiImageNew, uiImageStat;
    UITextBlock? uiTextBlockRank, uiTextBlockPrestige, uiTextBlockStat;

    /// <summary>Its figures count the seat's bonus.</summary>
    public bool InGoldenSeat { get; set; }

    /// <param name="forceVisible">Otherwise a badge that is hidden stays so.</param>
    public void ShowRank(bool forceVisible)
    {
        if (SquadDefinition is { } step && RankIsWanted(forceVisible))
            ShowIconRank(cardRank, SquadCardDefinition.GetMaxRank(step), metaCard!.BuffCount, cutOutImage: false);
    }

    /// <inheritdoc cref="ShowRank"/>
    public void ShowMaxRank(bool forceVisible)
    {
        if (SquadDefinition is not { } step || !RankIsWanted(forceVisible))
            return;

        var maxRank = SquadCardDefinition.GetMaxRank(step);
        ShowIconRank(maxRank, maxRank, starLevel: 0, cutOutImage: true);
    }

    /// <summary>The top rank is a star, with the number of stars earned since beside it.</summary>
    public void ShowIconRank(int rankLevel, int rankMaxLevel, int starLevel, bool cutOutImage)
    {
        var star = rankLevel == rankMaxLevel;
        var number = !star || starLevel >= 1;
        uiTextBlockRank.Alive?.Text = $"{(star ? starLevel : rankLevel)}";
        uiTextBlockRank.Alive?.SetDrawn(number);
        uiImageStar.Alive?.SetDrawn(star);
        uiGridRankContent.Alive?.SetStarColumns(star ? 1 : 0, number ? 1 : 0);
        uiImageRank.Alive?.AtlasSprite = cutOutImage ? "SquadCard_TabRankGreyDots" : "SquadCard_TabRankRed";
        uiGridRank.Alive?.SetDrawn(true);
    }

    public void HideIconRank() => uiGridRank.Alive?.SetDrawn(false);

    public void ShowPrestige(int level)
    {
        uiTextBlockPrestige.Alive?.Text = MenuMode_Helpers.FormatNumber(level);
        uiGridPrestige.Alive?.SetDrawn(true);
    }

    public void HidePrestige() => uiGridPrestige.Alive?.SetDrawn(false);

    public void ShowNew() => Switch(uiGridNew, true);

    public void HideNew() => Switch(uiGridNew, false);

    /// <param name="atlasSprite">Empty for no icon.</param>
    public void ShowStat(string atlasSprite, string text)
    {
        if (atlasSprite.Length > 0)
            uiImageStat.Alive?.AtlasSprite = atlasSprite;

        Switch(uiImageStat, atlasSprite.Length > 0);
        uiTextBlockStat.Alive?.Text = text;
        Switch(uiTextBlockStat, true);
    }

    public void HideStat()
    {
        Switch(uiImageStat, false);
        Switch(uiTextBlockStat, false);
    }

    public void ShowATK()
    {
        if (metaCard == null)
            return;

        MenuMode_Helpers.GetDamageSpriteAndColour(SquadCardDefinition.GetATKType(metaCard), out var sprite, out _);
        ShowStat(sprite, MenuMode_Helpers.FormatNumber(SquadCardDefinition.GetSeatedATK(metaCard, InGoldenSeat)));
    }

    public void ShowHP()
    {
        if (metaCard != null)
            ShowStat("Icon_HP", MenuMode_Helpers.FormatNumber(SquadCardDefinition.GetSeatedHP(metaCard, InGoldenSeat)));
    }

    public void ShowNumber()
    {
        if (SquadDefinition is { } step)
            ShowStat("", TextManager.Msg($"CNUMBER_{step.BaseID}"));
    }

    /// <summary>Shows the figure that a list is sorted by.</summary>
    public void ShowForSortCriteria(SortCriteria criteria)
    {
        uiImageElement.Alive?.SetDrawn(criteria != SortCriteria.ATK); // there it stands before the figure
        switch (criteria)
        {
            case SortCriteria.ATK:
                ShowATK();
                break;
            case SortCriteria.HP:
                ShowHP();
                break;
            case SortCriteria.ID:
                ShowNumber();
                break;
            case SortCriteria.Level or SortCriteria.Colour or SortCriteria.Rarity or SortCriteria.MaxLevel:
                HideStat();
                break;
            default:
                return;
        }

        ShowXP();
        if (criteria == SortCriteria.MaxLevel)
            ShowMaxRank(forceVisible: false);
        else
            ShowRank(forceVisible: false);
    }

    bool RankIsWanted(bool forced) => forced || uiGridRank.Alive?.Visibility == UIElement.VisibilityType.Visible;

    void BindBadges(SceneObject tile)
    {
        uiGridRank = tile.Below<UIGrid>("Grid: Rank");
        uiGridRankContent = tile.Below<UIGrid>("Grid: Rank Content");
        uiGridPrestige = tile.Below<UIGrid>("Grid: Prestige");
        uiGridNew = tile.Below<UIGrid>("Grid: New");
        uiImageStar = tile.Below<UIImage>("Image: Star");
        uiImageRank = tile.Below<UIImage>("Image: Rank");
        uiImageElement = tile.Below<UIImage>("Image: Element");
        uiImagePrestige = tile.Below<UIImage>("Image: Prestige");
        uiImageNew = tile.Below<UIImage>("Image: New");
        uiImageStat = tile.Below<UIImage>("Image: Stat Icon");
        uiTextBlockRank = tile.Below<UITextBlock>("TextBlock: Rank");
        uiTextBlockPrestige = tile.Below<UITextBlock>("TextBlock: Prestige");
        uiTextBlockStat = tile.Below<UITextBlock>("TextBlock: Stat Value");
    }
}
