namespace Dravon.Cards;

/// <summary>What becomes of a squad member whom the player has already.</summary>
public static class DoubleRule
{
    /// <summary>A beginner's doubles are worth as much as those of this Town Hut.</summary>
    const int LeastLevel = 4;

    /// <summary>Of the kind that the member's own levels cost; more at each Town Hut.</summary>
    public static CommodityAmount Medals(SquadCardDefinition member, RuleContext player)
    {
        var medal = member.LevelUpCost is [var price, ..]
            ? price.Commodity
            : Pairs.Name(member.SellReward?.FirstOrDefault() ?? Commodities.Gold);
        var ofRarity = Pairs.Numbers(player.Tunables.DuplicateMedals).FirstOrDefault(entry => entry.Name == member.Rarity).Number;
        return new(medal, ofRarity * Math.Max(player.GetHQLevel(), LeastLevel));
    }
}
