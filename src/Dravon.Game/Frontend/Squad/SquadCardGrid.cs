using SpecialType = Dravon.XUIGroupedCardList.UICardGroup.SpecialType;

namespace Dravon;

/// <summary>The player's members in the groups that the tunables name, each group in its own order.</summary>
/// <param name="preferenceKeyPrefix">With a group's name, the setting that remembers its order.</param>
public class SquadCardGrid(string preferenceKeyPrefix, int columns) : XUIGroupedCardList
{
    /// <summary>Where a member goes whose definition names no group.</summary>
    const string DefaultGroup = "Test";

    protected IEnumerable<CardGroup> Groups => CardGroups.Values.Cast<CardGroup>();

    public override void Bind(UIScrollViewer scrollViewer, UIStackPanel stackPanel)
    {
        base.Bind(scrollViewer, stackPanel);
        var tunables = MetaConstsManager.MetaConsts;
        foreach (var (index, name) in tunables.SquadGroupList.Index())
        {
            CardGroups[name] = new CardGroup(
                name, tunables.SquadGroupListSortFields.ElementAtOrDefault(index), preferenceKeyPrefix,
                scrollViewer, stackPanel, CardImageQueue, columns);
        }

        SetPostSortDelegate((criteria, miniCard) => miniCard.ShowForSortCriteria(criteria));
    }

    protected static Dictionary<string, List<SpecialType>> RemoveTileIn(IEnumerable<string> groups) =>
        groups.ToDictionary(group => group, _ => new List<SpecialType> { SpecialType.Remove });

    /// <returns>The groups in the order of their first members. Those of no listed group are left out.</returns>
    protected OrderedDictionary<string, List<MetaCard>> SortIntoGroups(IEnumerable<MetaCard> cards) => new(
        from card in cards
        let kind = CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(card.FID)?.Base
        where kind != null
        group card by kind.GroupName is { Length: > 0 } name ? name : DefaultGroup into members
        where CardGroups.ContainsKey(members.Key)
        select KeyValuePair.Create(members.Key, ((CardGroup)CardGroups[members.Key]).Sorted(members)));
}
