namespace Dravon.Server;

/// <summary>Gives troops to a member's request. Only those for which it still has room are paid and rewarded.</summary>
sealed class CartelDonateTroops : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var chat = CartelChat.Of(profile);
        var line = chat.Find(request.UIDs.FirstOrDefault(MetaID.None));
        var troops = request.Strs.Select(id => Trained(id, profile)).OfType<AttributeCardDefinition>().ToList();
        if (!profile.Context.InCartel || troops.Count < request.Strs.Length || line?.ProfileID == profile.PublicID)
        {
            reply.Refuse(CartelMembership.NotPermitted);
            return;
        }

        if (line == null || TroopRequestLine.Read(line) is not { SlotsRemaining: var room })
            return;

        var card = profile.Card(MiscCards.TroopDonations);
        var tally = (card.Collection ?? []).Zip(card.CollectedRanks ?? [])
            .Where(entry => chat.Find(entry.First) != null).ToDictionary();
        var before = tally.GetValueOrDefault(line.InternalID!);
        List<AttributeCardDefinition> given = [];
        foreach (var troop in troops)
        {
            if (before + given.Count < profile.Data.Tunables.DonateTroopLimit && troop.TroopSlots <= room)
            {
                given.Add(troop);
                room -= troop.TroopSlots;
            }
        }

        if (!profile.Pay(given.SelectMany(troop => troop.GetTroopDonateCosts(profile.Context).Take(1))))
        {
            reply.Refuse(Refusals.CannotPay);
            return;
        }

        TroopRequestLine.Fill(line, given.Sum(troop => troop.TroopSlots));
        tally[line.InternalID!] = before + given.Count;
        (card.Collection, card.CollectedRanks) = ([.. tally.Keys], [.. tally.Values]);
        profile.Give(Commodities.TroopDonations, given.Count);
        foreach (var (commodity, amount) in given.SelectMany(troop => troop.GetDonationReward(profile.Data.Tunables)))
            profile.Give(commodity, amount);
    }

    /// <returns>Null unless it is a troop that can be given, at a level to which the player has trained it.</returns>
    static AttributeCardDefinition? Trained(string friendlyID, PlayerProfile profile)
    {
        // Research may have ended since the player saw the price, so an earlier level will do.
        var (player, kind) = (profile.Context, FriendlyIDs.Base(friendlyID));
        var owned = player.Definition<AttributeCardDefinition>(AttributeCardDefinition.GetCard(kind, player));
        return player.Definitions.CardDefinition<AttributeCardDefinition>(friendlyID) is { Level: > 0 } troop
            && troop.Level <= owned?.Level
            && profile.Data.Tunables.TroopDonateList.Any(id => FriendlyIDs.Base(id) == kind)
                ? troop
                : null;
    }
}
