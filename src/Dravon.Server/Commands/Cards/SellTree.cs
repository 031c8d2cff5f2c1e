namespace Dravon.Server;

/// <summary>Takes back every rank of one skill chart and returns the points, for a fee.</summary>
sealed class SellTree : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Ints is not [> 0 and var tree])
        {
            reply.Fail();
            return;
        }

        var points = 0;
        foreach (var card in profile.Context.Cards(CardTypes.Attribute))
        {
            if (profile.Context.Definition<AttributeCardDefinition>(card) is not { } skill
                || skill.Tree != tree || skill.LevelZeroCard() is not { } first)
                continue;

            var bought = profile.Data.Definitions.Chain(first).TakeWhile(rank => rank != skill);
            points += CommodityLists.MergeCommoditiesMap(bought.SelectMany(rank => rank.LevelUpCost))
                .GetValueOrDefault(Commodities.Hero);
            card.FID = first.FriendlyID;
        }

        if (points == 0 || !profile.Pay(profile.Data.Tunables.SkillTreeReclaimCost.Take(1)))
        {
            reply.Refuse(points == 0 ? "no points to take back" : Refusals.CannotPay);
            return;
        }

        profile.Give(Commodities.Hero, points);
        SkillCharts.Renew(profile);
    }
}
