namespace Dravon;

/// <summary>One group of members in a list, in an order that is remembered from visit to visit.</summary>
public class CardGroup : XUIGroupedCardList.UICardGroup
{
    const int RanksPerPrestige = 6, LevelsPerRank = 1000;

    readonly string preferenceKey;

    /// <param name="sortFields">The orders on offer, as in "L|A|H".</param>
    public CardGroup(
        string groupName, string? sortFields, string preferenceKeyPrefix, UIScrollViewer scrollViewer,
        UIStackPanel parent, XUIGroupedCardList.GridImageQueue imageQueue, int columns)
        : base(TextManager.Msg($"SQUAD_ItemGroupName_{groupName}"), scrollViewer, parent, imageQueue, columns)
    {
        preferenceKey = preferenceKeyPrefix + groupName;
        SortCriteria[] offered = ExtractSortCriteria(sortFields) is [_, ..] named ? [.. named] : [SortCriteria.Level];
        SetAvailableSortCriteria(offered);
        _ = Enum.TryParse<SortCriteria>(PlayerPrefsHelper.ReadString(preferenceKey, ""), out var stored);
        ActiveSortCriteria = stored != SortCriteria.None && Enum.IsDefined(stored) ? stored : offered[0];
        ShowActiveSortCriteria();
    }

    /// <summary>Whether attack and health count with the player's boosts.</summary>
    public bool SortBoosted { get; set; } = true;

    /// <summary>Hears the order that the player has chosen with the sort button.</summary>
    public Action<SortCriteria>? OnSortChosen { get; set; }

    public List<MetaCard> Sorted(IEnumerable<MetaCard> cards)
    {
        var values = cards.ToDictionary(card => card.IID, GetSortValues);
        return [.. cards.Order(Comparer<MetaCard>.Create((x, y) => SortCards(x, y, values)))];
    }

    protected override Dictionary<MetaID, float[]> GetSortValues(List<CardItem> items) =>
        items.ToDictionary(item => item.Card.IID, item => GetSortValues(item.Card));

    protected override void OnClickSort(UIControl control)
    {
        base.OnClickSort(control);
        PlayerPrefsHelper.WriteString(preferenceKey, $"{ActiveSortCriteria}");
        OnSortChosen?.Invoke(ActiveSortCriteria);
    }

    float GetSortValue(SortCriteria criterion, MetaCard card, SquadCardDefinition step) => criterion switch
    {
        SortCriteria.ATK => SortBoosted ? SquadCardDefinition.GetBoostedATK(card) : SquadCardDefinition.GetATK(card),
        SortCriteria.HP => SortBoosted ? SquadCardDefinition.GetBoostedHP(card) : SquadCardDefinition.GetHP(card),
        SortCriteria.Colour => SquadCardDefinition.GetATKType(card) switch
        {
            DamageElement.RED => 4,
            DamageElement.GREEN => 3,
            DamageElement.BLUE => 2,
            DamageElement.YELLOW => 1,
            _ => 0,
        },
        SortCriteria.ID => -ExtractMajorIndexFromBaseFID(step.Base?.FriendlyID, 0),
        SortCriteria.MaxLevel => SquadCardDefinition.GetMaxRank(step),
        SortCriteria.Rarity => (int)CardDefinitionManager.Instance.GetRarity(card.FID, CardRarity.Common),
        SortCriteria.Level or SortCriteria.None =>
            (step.Rank + card.BuffCount + RanksPerPrestige * card.PrestigeLevel) * LevelsPerRank
            + step.Level + card.Value + card.ValueStore,
    };

    float[] GetSortValues(MetaCard card)
    {
        SortCriteria[] order = ActiveSortCriteria switch
        {
            SortCriteria.Colour => [SortCriteria.Colour, SortCriteria.Level, SortCriteria.ATK, SortCriteria.ID],
            SortCriteria.ID => [SortCriteria.ID, SortCriteria.Level, SortCriteria.Colour],
            SortCriteria.ATK or SortCriteria.HP or SortCriteria.Rarity =>
                [ActiveSortCriteria, SortCriteria.Level, SortCriteria.Colour, SortCriteria.ID],
            SortCriteria.MaxLevel or SortCriteria.Level or SortCriteria.None =>
                [ActiveSortCriteria, SortCriteria.ATK, SortCriteria.Colour, SortCriteria.ID],
        };
        var step = CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(card.FID)!;
        return Array.ConvertAll(order, criterion => (SortAscending ? 1 : -1) * GetSortValue(criterion, card, step));
    }
}
