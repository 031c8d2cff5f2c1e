namespace Dravon.Server;

/// <summary>Seats squad members in a barrack, or names the one whom a blocker bars.</summary>
sealed class AssignIIDs : CardCommand
{
    const int Seats = BarrackCardDefinition.CardsPerBank * BarrackCardDefinition.BanksPerBarrack;

    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        var named = request.UIDs[1..];
        switch (profile.Data.Definitions.CardDefinition(card.FID))
        {
            case BarrackCardDefinition:
                // The boot sends this too, perhaps with cards that are gone: whoever is no member leaves the seat
                // empty.
                MetaID[] seats = [.. named.Take(Seats).Select(id => Member(id) != null ? id : new MetaID(""))];
                if (seats.Chunk(BarrackCardDefinition.CardsPerBank).Any(SeatsOneTwice))
                    return Refusals.WrongCard;

                card.AssignedIIDs = seats;
                return null;

            case BuildingCardDefinition { BaseID: BuildingCardDefinition.Blocker } blocker:
                if (named.Length > 1 || !Array.TrueForAll(named, id => CanBar(blocker, Member(id))))
                    return Refusals.WrongCard;

                card.AssignedIIDs = named;
                return null;

            default:
                return Refusals.WrongCard;
        }

        SquadCardDefinition? Member(MetaID id) => profile.Context.Definition<SquadCardDefinition>(profile.Find(id));
    }

    static bool SeatsOneTwice(MetaID[] bank) =>
        bank.Where((id, seat) => id.Valid && Array.IndexOf(bank, id) < seat).Any();

    static bool CanBar(BuildingCardDefinition blocker, SquadCardDefinition? member) =>
        member != null && blocker.GetBlockerRarities().Contains((CardRarity)member.RarityInt);
}
