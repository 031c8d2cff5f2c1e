using static Dravon.Server.CartelLedger;

namespace Dravon.Server;

/// <summary>
/// The cartels and their members as they are now: the invented ones, with what the player has changed.
/// </summary>
public static class CartelDirectory
{
    /// <summary>The invented captains joined their cartels up to so many days before the player's first.</summary>
    const int OldestSeatDays = 300;

    extension(PlayerProfile profile)
    {
        /// <summary>The player's own; null for none.</summary>
        public MetaCartel? Cartel() => profile.FindCartel(profile.Record.CartelUID);

        /// <summary>Also one that its last member has left.</summary>
        public MetaCartel? FindCartel(MetaID? id)
        {
            if (profile.CharterOf(id) is not { } charter)
                return null;

            var captains = profile.CaptainsOf(id);
            var withPlayer = id == profile.Record.CartelUID;
            return new MetaCartel
            {
                InternalID = id,
                Name = new MetaUTF8String(charter.Name),
                Motto = new MetaUTF8String(charter.Motto),
                Icon = charter.Icon,
                Access = charter.Access,
                MinTrophies = charter.MinTrophies,
                MinLevel = profile.Data.Tunables.CartelMinHeroLevel,
                NumMembers = captains.Count + (withPlayer ? 1 : 0),
                Trophies = captains.Sum(captain => captain.Trophies)
                    + (withPlayer ? profile.Context.Commodity(Commodities.Trophy) : 0),
                HaloCartel = profile.Ledger.Champions.Contains(id!)
                    ? new ServerTime(Leaderboards.SeasonEnd(profile.Now))
                    : null,
            };
        }

        /// <summary>All that have members.</summary>
        public IEnumerable<MetaCartel> Cartels() => profile.World.Cartels.Select(cartel => cartel.ID)
            .Union(profile.Ledger.Charters.Keys.Select(id => new MetaID(id)))
            .Select(id => profile.FindCartel(id)!)
            .Where(cartel => cartel.NumMembers > 0);

        /// <summary>Those of the player's cartel, the player among them.</summary>
        public List<MetaCartelMember> CartelMembers() => profile.CartelMembers(profile.Record.CartelUID);

        public List<MetaCartelMember> CartelMembers(MetaID? id)
        {
            var members = profile.CaptainsOf(id).ConvertAll(captain => profile.AsMember(captain));
            if (id is { Valid: true } && id == profile.Record.CartelUID)
                members.Add(profile.AsMember());
            EventStandings.Fill(members, profile);
            return members;
        }

        /// <summary>The members of a cartel, but for the player.</summary>
        public List<Captain> CaptainsOf(MetaID? id)
        {
            if (id is not { Valid: true })
                return [];

            var (seats, world) = (profile.Ledger.Seats, profile.World);
            return
            [
                .. (world.FindCartel(id)?.Members ?? []).Where(captain => !seats.ContainsKey(captain.ID)),
                .. seats.Where(seat => seat.Value.CartelID == id)
                    .Select(seat => world.Find(seat.Key)).OfType<Captain>(),
            ];
        }

        public MetaCartelMember AsMember()
        {
            var (player, ledger) = (profile.Context, profile.Ledger);
            return new MetaCartelMember
            {
                InternalID = profile.PublicID,
                ProfileID = profile.PublicID,
                Name = profile.Record.Name ?? new MetaUTF8String(""),
                Rank = player.InCartel ? ledger.OwnRank : MetaCartelRank.Unknown,
                XP = profile.TotalXP,
                Trophies = player.Commodity(Commodities.Trophy),
                League = player.Commodity(MiscCards.League),
                VIPPoints = player.VIP(),
                VIPMember = player.VIP() > 0,
                TroopDonations = player.Commodity(Commodities.TroopDonations),
                RaidBossAttacks = player.Commodity(Commodities.BossAttacks),
                LastActive = new ServerTime(profile.Now),
                Joined = new ServerTime(ledger.OwnJoined),
            };
        }

        public MetaCartelMember AsMember(Captain captain)
        {
            var seat = profile.SeatOf(captain);
            var days = Math.Max((profile.Now - seat.Joined).TotalDays, 0);
            var zeal = captain.ChanceFor("zeal");
            return new MetaCartelMember
            {
                InternalID = captain.ID,
                ProfileID = captain.ID,
                Name = new MetaUTF8String(captain.Name),
                Rank = seat.Rank,
                XP = captain.XP,
                Trophies = captain.Trophies,
                League = captain.League,
                VIPPoints = captain.VIPPoints,
                VIPMember = captain.VIPPoints > 0,
                TroopDonations = (long)(days * zeal.RandomFloat(captain.Strength)),
                RaidBossAttacks = (long)(days * zeal.RandomFloat(0.4f)),
                LastActive = new ServerTime(profile.LastSeen(captain)),
                Joined = new ServerTime(seat.Joined),
            };
        }

        /// <summary>Who has just written to the cartel was there. To be promoted or demoted takes no presence.</summary>
        DateTime LastSeen(Captain captain)
        {
            var lastWords = CartelChat.Of(profile).Lines.Find(line => line.ProfileID == captain.ID
                && line.TextOrEmpty(0) is not (CartelChat.Promoted or CartelChat.Demoted))?.TimeStamp?.Time;
            var active = captain.LastActive(profile.Now);
            return lastWords > active ? lastWords.Value : active;
        }

        internal Charter? CharterOf(MetaID? id) => profile.Ledger.Charters.GetValueOrDefault($"{id}")
            ?? (profile.World.FindCartel(id) is { } cartel
                ? new Charter(cartel.Name, cartel.Motto, cartel.Icon, cartel.Access, cartel.MinTrophies)
                : null);

        internal Seat SeatOf(Captain captain) => profile.Ledger.Seats.GetValueOrDefault(captain.ID) ?? new Seat(
            captain.Cartel?.ID, captain.Rank,
            profile.World.Founded.AddDays(-captain.ChanceFor("seat").RandomFloat(OldestSeatDays)));
    }
}
