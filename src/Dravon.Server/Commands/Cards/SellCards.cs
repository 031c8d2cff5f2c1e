namespace Dravon.Server;

/// <summary>Opens chests, drops and barges: the player gets what is inside, and the card is gone.</summary>
sealed class SellCards : Command
{
    static readonly string[] Chests =
    [
        MiscCards.BargePrefix, MiscCards.PierChestPrefix, MiscCards.SeaChest, MiscCards.SeaCrate, MiscCards.BaseDrop,
    ];

    public static bool IsChest(MetaCard card) => Array.Exists(Chests, prefix => card.FID.HasPrefix(prefix));

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        reply.Resend(request.UIDs);
        foreach (var card in profile.Context.Cards(request.UIDs.Distinct()))
        {
            // A barge that has a level to go is still locked.
            if (!IsChest(card)
                || profile.Context.Definition<MiscCardDefinition>(card) is not { LevelUpID: null or "" } chest)
                continue;

            var source = card.FID == MiscCards.BaseDrop
                ? PlayerProfile.Source.ResourceBase
                : PlayerProfile.Source.Other;
            profile.Remove(card);
            reply.Reveal(profile, chest.SellReward ?? card.Rewards, source);
        }
    }
}
