namespace Dravon.Server;

/// <summary>What the invented captains say to each other, by the keys of texts. They never answer the player.</summary>
/// <remarks>
/// A room's talk is made up when it is read, for the time since it was last read. It draws on no chance but the
/// world's, so reading a chat changes nothing else that happens to the player.
/// </remarks>
static class SmallTalk
{
    const int Regulars = 16;
    const float FewestReplySeconds = 12, MostReplySeconds = 40, GreetingSeconds = 4;

    public static void InHarbour(PlayerProfile profile) =>
        CatchUp(GlobalChat.Of(profile), profile, "Global", profile.Data.Rules.HarbourTalk, () => RegularsOf(profile));

    public static void InCartel(PlayerProfile profile)
    {
        var chat = CartelChat.Of(profile);
        if (chat.CartelID.Length == 0)
            return;

        var pace = profile.Data.Rules.CartelTalk;
        if (chat.NextTalk == null)
        {
            var at = profile.Ledger.OwnJoined.AddSeconds(GreetingSeconds);
            if (at > profile.Now)
                return;

            var chance = profile.World.ChanceFor("greeting", chat.LastLine);
            var greetings = profile.Data.Chatter.Topics("Greeting");
            var hosts = Shipmates().FindAll(captain => profile.SeatOf(captain).Joined <= at);
            if (AnyOf(hosts, profile, at, chance) is { } host && profile.Ledger.OwnRank != MetaCartelRank.Leader)
                chat.Say(host, at, greetings[chance.RandomInt(greetings.Length)], profile.Record.Name?.Text ?? "");
            chat.NextTalk = at.AddMinutes(pace.FewestMinutes);
        }

        CatchUp(chat, profile, "Cartel", pace, Shipmates);

        List<Captain> Shipmates() => profile.CaptainsOf(profile.Record.CartelUID);
    }

    /// <summary>
    /// In each round every line comes once, in an order of its own. The halves take turns, so that no line ends one round
    /// and begins the next.
    /// </summary>
    public static string InTurn(string[] lines, int before, string deck, PlayerProfile profile)
    {
        var (round, place) = Math.DivRem(before, lines.Length);
        var order = profile.World.ChanceFor(deck, round);
        var halves = lines.Chunk((lines.Length + 1) / 2);
        return halves.SelectMany(half => half.OrderBy(_ => order.RandomFloat())).ElementAt(place);
    }

    static void CatchUp(
        ChatRoom room, PlayerProfile profile, string deck, ServerRules.Talk pace, Func<List<Captain>> findSpeakers)
    {
        // After a long silence only its last stretch is filled in; a clock set back must not bring a silence.
        var earliest = profile.Now.AddMinutes(-pace.LinesAtOnce * (pace.FewestMinutes + pace.MostMinutes) / 2);
        var latest = profile.Now.AddMinutes(pace.MostMinutes);
        var at = room.NextTalk is not { } next || next < earliest ? earliest : next > latest ? latest : next;
        if (at <= profile.Now)
        {
            var topics = profile.Data.Chatter.Topics(deck);
            var speakers = findSpeakers();
            while (at <= profile.Now)
                at = Speak(room, profile, NextTopic, speakers, pace, at);

            string NextTopic() => InTurn(topics, room.TopicsRaised++, deck, profile);
        }

        room.NextTalk = at;
    }

    /// <returns>When the next line is due.</returns>
    static DateTime Speak(
        ChatRoom room, PlayerProfile profile, Func<string> nextTopic, List<Captain> speakers, ServerRules.Talk pace,
        DateTime at)
    {
        var chance = profile.World.ChanceFor("talk", at.Ticks);
        var owed = room.OwedReply;
        room.OwedReply = null;
        if (AnyOf(speakers.FindAll(IsThere), profile, at, chance) is { } author)
        {
            var key = owed ?? nextTopic();
            room.Say(author, at, key);
            (room.LastTalker, room.OwedReply) = (author.ID, profile.Data.Chatter.ReplyTo(key));
        }

        return room.OwedReply != null
            ? at.AddSeconds(chance.RandomFloat(FewestReplySeconds, MostReplySeconds))
            : at.AddMinutes(chance.RandomFloat(pace.FewestMinutes, pace.MostMinutes));

        bool IsThere(Captain captain) => captain.ID != room.LastTalker
            && (room is not CartelChat || profile.SeatOf(captain).Joined <= at);
    }

    static ChatAuthor? AnyOf(List<Captain> captains, PlayerProfile profile, DateTime at, Rand.RandClass chance)
    {
        var bans = profile.State<Bans>().Until;
        var free = captains.FindAll(captain => bans.GetValueOrDefault($"{captain.ID}") <= at);
        return free.Count == 0 ? null : CartelMembership.Author(profile, free[chance.RandomInt(free.Count)]);
    }

    /// <summary>Those who hang about today: few enough to be known again, and one of them a guest of honour.</summary>
    static List<Captain> RegularsOf(PlayerProfile profile)
    {
        var chance = profile.World.ChanceFor("regulars", profile.Now.Date.Ticks);
        List<Captain> crowd = [.. profile.World.Captains.OrderBy(_ => chance.RandomFloat())];
        return [.. crowd.Where(IsGuest).Take(1), .. crowd.Where(captain => !IsGuest(captain)).Take(Regulars - 1)];

        static bool IsGuest(Captain captain) => captain.VIPPoints >= ChatAuthor.GoldenRowPoints;
    }

    /// <summary>The captains whom the staff have told to be quiet.</summary>
    public sealed class Bans
    {
        public Dictionary<string, DateTime> Until = [];
    }
}
