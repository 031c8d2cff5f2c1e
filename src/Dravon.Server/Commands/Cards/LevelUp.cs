namespace Dravon.Server;

/// <summary>
/// Takes a card to its next level, by the rules of its kind: on a timer for goods, or at once for gems.
/// </summary>
sealed class LevelUp : CardCommand
{
    /// <summary>Also serves promotions, which come under another name.</summary>
    public static string? Raise(MetaCard card, bool immediate, int levels, PlayerProfile profile)
    {
        if (card.LevelUpTime != null)
            return Refusals.Running;

        return profile.Data.Definitions.CardDefinition(card.FID) switch
        {
            null or { LevelUpID: null or "" } => Refusals.AtMaximum,
            BuildingCardDefinition { LevelUpID: PlacementCardDefinition.Cleared } decoration =>
                Clear(card, decoration, decoration.LevelUpTime, profile),
            PlacementCardDefinition obstacle => Clear(card, obstacle, obstacle.LevelUpTime, profile),
            BuildingCardDefinition building => Upgrade(card, building, immediate, profile),
            SquadCardDefinition member => Promote(card, member, immediate, profile),
            MiscCardDefinition barge when card.FID.HasPrefix(MiscCards.BargePrefix) =>
                Unlock(card, barge, immediate, profile),
            { LevelUpCost: [] } => Refusals.WrongCard,
            AttributeCardDefinition { Tree: 0 } research when !card.FID.HasPrefix(AttributeCardDefinition.Builders) =>
                Research(card, research, immediate, profile),
            AttributeCardDefinition or HeroCardDefinition or BarrackCardDefinition => Buy(card, levels, profile),
            _ => Refusals.WrongCard,
        };
    }

    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile) =>
        Raise(card, request.Ints is [not 0, ..], Math.Max(request.Ints.ElementAtOrDefault(1), 1), profile);

    static string? Upgrade(MetaCard card, BuildingCardDefinition building, bool immediate, PlayerProfile profile)
    {
        var player = profile.Context;

        // What is lacking may yet be paid in gems.
        var why = card.CanUpgrade(immediate, player);
        if (why is not (ResourceErrorType.None or ResourceErrorType.InsufficientFunds))
            return why.ToString();

        return Begin(
            card,
            card.GetUpgradeCost(immediate, player),
            immediate,
            building.GetBuffedLevelUpTime(player),
            profile);
    }

    static string? Clear(MetaCard card, CardDefinition definition, int seconds, PlayerProfile profile) =>
        profile.Context.BuildersAvailable() < 1
            ? Refusals.NoBuilder
            : Begin(card, definition.LevelUpCost, false, TimeSpan.FromSeconds(seconds), profile);

    static string? Research(MetaCard card, AttributeCardDefinition research, bool immediate, PlayerProfile profile)
    {
        var player = profile.Context;
        if (research.UnmetRequirement(player) != null)
            return Refusals.Locked;

        var first = research.LevelZeroCard()?.FriendlyID;
        var place = Array.Find(
            player.Cards(CardTypes.Building),
            building => building.ResearchList(player.Tunables).Contains(first));
        if (!immediate && place?.GetContentUnderResearch(out _, player) == true)
            return Refusals.AnotherRunning;

        var time = TimeSpan.FromSeconds(research.GetResearchTime(player));
        CommodityAmount[] cost = [research.GetResearchCost(player)!.Value];
        return Begin(
            card,
            immediate ? CommodityAmount.AtOnce(cost, time, player) : cost,
            immediate,
            time,
            profile);
    }

    static string? Promote(MetaCard card, SquadCardDefinition member, bool immediate, PlayerProfile profile)
    {
        var player = profile.Context;
        var time = member.GetBuffedLevelUpTime(player);
        if (member.GetMedalLevelUpCost(player) is not { } medals || member.Next is not { } next)
            return Refusals.WrongCard;
        if (!immediate && time > TimeSpan.Zero && player.GetUpgradeCard(CardTypes.Squad) != null)
            return Refusals.AnotherRunning;

        // Reckoned first, because the new bonus may make medals cheaper than the player has read.
        var cost = immediate ? member.GetImmediateLevelUpCost(player) : [medals];

        // Drawn now, because the client ends the timer without asking.
        if (member.IsLastStepBeforeTopRank && card.BuffCount < player.Tunables.MaxGeneralBuffs)
            card.Buffs = [.. card.Buffs ?? [], .. BuffSpin.Draw(next, except: -1, profile)];

        card.Value = 0;
        return Begin(card, cost, immediate, time, profile);
    }

    static string? Unlock(MetaCard card, MiscCardDefinition barge, bool immediate, PlayerProfile profile)
    {
        if (!immediate && profile.Cards.Any(other => other.LevelUpTime != null && other.FID.HasPrefix(MiscCards.BargePrefix)))
            return Refusals.AnotherRunning;

        var time = TimeSpan.FromSeconds(barge.LevelUpTime);
        return Begin(
            card,
            immediate ? CommodityAmount.AtOnce([], time, profile.Context) : [],
            immediate,
            time,
            profile);
    }

    /// <summary>
    /// Levels that take no time and cost what their definition says; their rewards come with the reply.
    /// </summary>
    static string? Buy(MetaCard card, int levels, PlayerProfile profile)
    {
        for (var level = 0; level < levels; level++)
        {
            if (profile.Data.Definitions.CardDefinition(card.FID) is not { LevelUpID.Length: > 0 } definition)
                return Refusals.AtMaximum;
            if (!profile.Pay(definition.LevelUpCost))
                return Refusals.CannotPay;

            card.FID = definition.LevelUpID;
            profile.Grant(definition.LevelUpReward);
        }

        SkillCharts.Renew(profile);
        return null;
    }

    static string? Begin(
        MetaCard card, IEnumerable<CommodityAmount> price, bool immediate, TimeSpan time, PlayerProfile profile)
    {
        if (!profile.Pay(price))
            return Refusals.CannotPay;

        profile.StartUpgrade(card, immediate ? TimeSpan.Zero : time);
        return null;
    }
}
