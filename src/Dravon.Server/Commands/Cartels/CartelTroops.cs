using static Dravon.Server.CartelMembership;

namespace Dravon.Server;

/// <summary>The invented members' side of the trade in troops.</summary>
static class CartelTroops
{
    static readonly string[] Pleas = [.. Enumerable.Range(1, 6).Select(number => $"CARTELMESSAGE_TroopPlea_{number}")];

    /// <summary>Beyond those that the limit calls for: a large troop can leave a bunk over.</summary>
    const int SpareDonors = 3;

    /// <summary>A member asks for troops. What others asked before the last has been given by now.</summary>
    public static void Plead(PlayerProfile profile, DateTime at)
    {
        var chat = CartelChat.Of(profile);
        var open = chat.Lines.FindAll(
            line => line.ProfileID != profile.PublicID && TroopRequestLine.Read(line)?.SlotsRemaining > 0);
        foreach (var line in open.Skip(1))
            TroopRequestLine.Fill(line, int.MaxValue);

        if (CartelLife.AnyShipmate(profile, at, captain => !open.Exists(line => line.ProfileID == captain.ID))
                is { } asker
            && profile.Data.Definitions.CardDefinition<BuildingCardDefinition>($"buildingHQ_{asker.Strength}")
                is { } headquarters)
        {
            var text = SmallTalk.InTurn(Pleas, chat.Pleas++, "pleas", profile);
            chat.AskForTroops(Author(profile, asker), at, text, headquarters.TroopSlots);
        }
    }

    /// <summary>Has the members answer the player's request one after the other.</summary>
    public static void Expect(PlayerProfile profile, MetaChatMessage request, int slots)
    {
        var ledger = profile.Ledger;
        (ledger.TroopRequest, ledger.Donors) = (request.InternalID, []);
        var donors = (slots / Math.Max(profile.Data.Tunables.DonateTroopLimit, 1)) + SpareDonors;
        var last = TimeSpan.FromMinutes(profile.Data.Rules.Cartels.LastDonorMinutes);
        for (var donor = 1; donor <= donors; donor++)
            ledger.Schedule(profile.Now + (last * donor / donors), CartelLedger.Errand.GiveTroops);
    }

    /// <summary>A member who has not given yet sends as many of one kind as the limit and the bunks allow.</summary>
    public static void Give(PlayerProfile profile, DateTime at)
    {
        var (ledger, troops) = (profile.Ledger, profile.Troops);
        if (CartelChat.Of(profile).Find(ledger.TroopRequest ?? MetaID.None) is not { } line
            || TroopRequestLine.Read(line) is not { } request
            || !profile.Context.GetHQTroopInfo(troops, out var used, out var limit)
            || CartelLife.AnyShipmate(profile, at, captain => !ledger.Donors.Contains(captain.ID)) is not { } donor)
            return;

        var room = Math.Min(request.SlotsRemaining, limit - used);
        var fitting = TroopsOf(donor, profile.Data)
            .Where(troop => troop.TroopSlots > 0 && troop.TroopSlots <= room).ToList();
        if (fitting.Count == 0)
            return;

        var kind = fitting[profile.NewChance().RandomInt(fitting.Count)];
        var count = Math.Min(room / kind.TroopSlots, profile.Data.Tunables.DonateTroopLimit);
        profile.House([.. troops.Each(), .. Enumerable.Repeat(kind.FriendlyID, count)]);
        TroopRequestLine.Fill(line, count * kind.TroopSlots);
        ledger.Donors.Add(donor.ID);
        Announce(profile, donor, at, CartelChat.Donated, $"{profile.Record.Name}", $"{kind.FriendlyID}:{count}");
    }

    /// <summary>A captain has trained one more kind with each level of their base, each to half that level.</summary>
    static IEnumerable<AttributeCardDefinition> TroopsOf(Captain captain, GameData data) =>
        data.Tunables.TroopDonateList.Take(captain.Strength)
            .Select(id => data.Definitions.Chain(data.Definitions.CardDefinition<AttributeCardDefinition>(id))
                .LastOrDefault(level => level.Level > 0 && level.Level <= (captain.Strength + 1) / 2))
            .OfType<AttributeCardDefinition>();
}
