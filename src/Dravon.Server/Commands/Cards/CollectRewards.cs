namespace Dravon.Server;

/// <summary>Hands over what finished level-ups have left on their cards.</summary>
sealed class CollectRewards : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        // A client that believes a card holds rewards asks until it is told otherwise.
        reply.Resend(request.UIDs);
        foreach (var card in profile.Context.Cards(request.UIDs))
        {
            if (card.Rewards is not { } rewards || SellCards.IsChest(card))
                continue;

            card.Rewards = null;
            profile.Grant(rewards.Select(profile.WithExperienceBoost));
        }
    }
}
