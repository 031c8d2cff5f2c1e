using static Dravon.Cards.MetaMessageType;
using static Dravon.Server.CartelLedger;
using static Dravon.Server.CartelMembership;

namespace Dravon.Server;

/// <summary>What invented captains do in and around the player's cartel as time passes.</summary>
static class CartelLife
{
    const int MostOpenRequests = 3, MostWhileAway = 3;

    /// <summary>A newcomer is one of so many who are nearest to the player in trophies.</summary>
    const int NearestChoices = 20;

    public static void CatchUp(PlayerProfile profile, DateTime since)
    {
        var (ledger, rules) = (profile.Ledger, profile.Data.Rules.Cartels);
        if (!ledger.Scouted && ObjectionToAnyCartel(profile) == null)
        {
            ledger.Scouted = true;
            ledger.Schedule(profile.Now.AddMinutes(rules.ScoutMinutes), Errand.InvitePlayer);
        }

        var due = ledger.Agenda.Where(appointment => appointment.At <= profile.Now).OrderBy(next => next.At).ToList();
        ledger.Agenda.RemoveAll(appointment => appointment.At <= profile.Now);
        due.ForEach(appointment => Keep(appointment, profile));
        if (profile.Cartel() == null)
            return;

        since = since < ledger.OwnJoined ? ledger.OwnJoined : since;
        var few = profile.Data.Population.FewestMembers;
        foreach (var at in Every(TimeSpan.FromMinutes(rules.FirstApplicantMinutes), "founding", few))
        {
            if (profile.Cartel()!.NumMembers < few)
                Apply(profile, at);
        }

        foreach (var at in Every(TimeSpan.FromDays(rules.ApplicantDays), "applicant", MostWhileAway))
            Apply(profile, at);
        foreach (var at in Every(TimeSpan.FromDays(rules.LeaverDays), "leaver", MostWhileAway))
            LetOneLeave(profile, at);
        foreach (var at in Every(TimeSpan.FromHours(rules.PleaHours), "plea", most: 2))
            CartelTroops.Plead(profile, at);

        PromotePlayer(profile);
        CartelBoss.Wound(profile, since);

        IEnumerable<DateTime> Every(TimeSpan period, string topic, int most) =>
            Occasions(profile, topic, period, since, most);
    }

    /// <summary>So that a new member does not have to wait hours for a sign of life.</summary>
    public static void Welcome(PlayerProfile profile, bool alone)
    {
        if (alone)
        {
            profile.Ledger.Schedule(Soon(profile), Errand.Apply);
            return;
        }

        CartelTroops.Plead(profile, profile.Now.AddMinutes(-1));
        CartelBoss.Wound(profile, since: DateTime.MinValue);
    }

    /// <summary>When a captain answers what the player asks now.</summary>
    public static DateTime Soon(PlayerProfile profile) =>
        profile.Now.AddMinutes(profile.NewChance().RandomFloat(1, profile.Data.Rules.Cartels.MostAnswerMinutes));

    /// <summary>
    /// The moments of something that happens once in every period; after a long absence, the last ones.
    /// </summary>
    public static IEnumerable<DateTime> Occasions(
        PlayerProfile profile, string topic, TimeSpan period, DateTime since, int most)
    {
        var last = profile.Now.Ticks / period.Ticks;
        for (var turn = Math.Max(since.Ticks / period.Ticks, last - most); turn <= last; turn++)
        {
            var at = new DateTime(turn * period.Ticks, DateTimeKind.Utc)
                + (period * profile.World.ChanceFor(topic, turn).RandomFloat());
            if (since < at && at <= profile.Now)
                yield return at;
        }
    }

    /// <summary>Any captain who was in the player's cartel by then.</summary>
    public static Captain? AnyShipmate(PlayerProfile profile, DateTime at, Predicate<Captain>? suits = null) =>
        AnyOf(
            profile.CaptainsOf(profile.Record.CartelUID)
                .FindAll(captain => profile.SeatOf(captain).Joined <= at && suits?.Invoke(captain) != false),
            profile);

    static T? AnyOf<T>(List<T> choices, PlayerProfile profile) =>
        choices.ElementAtOrDefault(profile.NewChance().RandomInt(choices.Count));

    static void Keep(Appointment appointment, PlayerProfile profile)
    {
        var (at, subject) = (appointment.At, appointment.Subject);
        Action keep = appointment.Errand switch
        {
            Errand.InvitePlayer => () => InvitePlayer(profile, at),
            Errand.AnswerPlayer => () => AnswerPlayer(profile, subject, at),
            Errand.AnswerInvitation => () => AnswerInvitation(profile, subject, at),
            Errand.Apply => () => Apply(profile, at),
            Errand.GiveTroops => () => CartelTroops.Give(profile, at),
            Errand.HelpWithBoss => () => CartelBoss.Help(profile, at),
        };
        keep();
    }

    static void InvitePlayer(PlayerProfile profile, DateTime at)
    {
        var trophies = profile.Context.Commodity(Commodities.Trophy);
        var cartel = profile.Cartels()
            .Where(cartel => cartel.Access == MetaCartel.Accessibility.InviteOnly && HasRoom(profile, cartel))
            .MinBy(cartel => Math.Abs((cartel.Trophies / cartel.NumMembers) - trophies));
        Write(MsgTypeCartelInvite, cartel, profile, at);
    }

    /// <summary>Asking again on the same day gets the same answer.</summary>
    static void AnswerPlayer(PlayerProfile profile, MetaID? cartelID, DateTime at)
    {
        if (profile.Record.ReqCartelMsg == cartelID)
            profile.Record.ReqCartelMsg = null;

        var cartel = profile.FindCartel(cartelID);
        var welcome = HasRoom(profile, cartel)
            && profile.World.ChanceFor($"answer:{cartelID}", at.Date.Ticks).RandomInt(100)
                < profile.Data.Rules.Cartels.AcceptPercent;
        Write(welcome ? MsgTypeCartelJoinAccept : MsgTypeCartelJoinDeny, cartel, profile, at);
    }

    static void Write(MetaMessageType type, MetaCartel? cartel, PlayerProfile profile, DateTime at)
    {
        if (cartel != null
            && profile.CaptainsOf(cartel.InternalID).MinBy(captain => profile.SeatOf(captain).Rank) is { } sender)
            Inbox.Of(profile).Post(Inbox.Letter.FromCartel(type, cartel, sender.ID), profile, at);
    }

    /// <summary>A captain's mind is made up for the day: asking again does not change it. Leaders never come.</summary>
    static void AnswerInvitation(PlayerProfile profile, MetaID? captainID, DateTime at)
    {
        if (profile.World.Find(captainID) is not { } captain || IsShipmate(profile, captain)
            || !HasRoom(profile, profile.Cartel()))
            return;

        var rules = profile.Data.Rules.Cartels;
        var percent = profile.SeatOf(captain) switch
        {
            { CartelID: null } => 100,
            { Rank: MetaCartelRank.Leader } => 0,
            _ => rules.DefectPercent,
        };
        if (captain.ChanceFor("invitation", at.Date.Ticks).RandomInt(100) < percent)
            Admit(profile, captain, at);
    }

    /// <summary>A captain without a cartel walks in, or knocks where the player is one who opens.</summary>
    static void Apply(PlayerProfile profile, DateTime at)
    {
        var (cartel, chat) = (profile.Cartel(), CartelChat.Of(profile));
        var waiting = chat.Lines.Where(line => line.MsgType == MetaChatType.CartelJoinRequest)
            .Select(line => line.ProfileID).ToList();
        if (cartel == null || !HasRoom(profile, cartel) || waiting.Count >= MostOpenRequests)
            return;

        // Those who have left or were thrown out do not come back by themselves.
        var trophies = profile.Context.Commodity(Commodities.Trophy);
        var seats = profile.Ledger.Seats;
        var nearest = profile.World.Captains
            .Where(captain => captain.Cartel == null && captain.Trophies >= cartel.MinTrophies
                && captain.Level >= cartel.MinLevel && !seats.ContainsKey(captain.ID) && !waiting.Contains(captain.ID))
            .OrderBy(captain => Math.Abs(captain.Trophies - trophies))
            .Take(NearestChoices);
        if (AnyOf([.. nearest], profile) is not { } applicant)
            return;

        if (cartel.Access == MetaCartel.Accessibility.InviteOnly && PlayerAnswersRequests(profile))
            chat.AskToJoin(Author(profile, applicant), at);
        else
            Admit(profile, applicant, at);
    }

    /// <summary>Who takes part in the cartel's event stays until it is over, because the points would go too.</summary>
    static void LetOneLeave(PlayerProfile profile, DateTime at)
    {
        var contest = EventStandings.Begun(profile, at)?.Event;
        if (profile.Cartel()!.NumMembers > profile.Data.Population.FewestMembers
            && AnyShipmate(profile, at, MayLeave) is { } leaver)
            Dismiss(profile, leaver, at, ChatKeys.Left);

        bool MayLeave(Captain captain) => profile.SeatOf(captain).Rank == MetaCartelRank.Member
            && !(contest?.GetIsCartelEvent() == true && contest.Admits(profile.AsMember(captain)));
    }

    static void PromotePlayer(PlayerProfile profile)
    {
        var ledger = profile.Ledger;
        var at = ledger.OwnJoined.AddDays(profile.Data.Rules.Cartels.ElderAfterDays);
        if (ledger.OwnRank != MetaCartelRank.Member || at > profile.Now
            || AnyShipmate(profile, profile.Now, captain => profile.SeatOf(captain).Rank == MetaCartelRank.Leader)
                is not { } leader)
            return;

        ledger.OwnRank = MetaCartelRank.Elder;
        CartelChat.Of(profile).Say(ChatAuthor.Of(profile), at, CartelChat.Promoted, leader.Name);
    }
}
