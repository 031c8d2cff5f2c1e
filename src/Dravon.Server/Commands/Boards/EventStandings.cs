namespace Dravon.Server;

/// <summary>How everybody stands in a timed event that has begun.</summary>
/// <remarks>What a captain does follows from the event's date and from the time, so none of it is stored.</remarks>
sealed class EventStandings(TimedEvent info, PlayerProfile profile)
{
    /// <summary>The level of a quest that the best captain ends at, and how it falls with the trophies.</summary>
    const float TopLevel = 21, LevelByTrophies = 0.45f;

    /// <summary>The quests of a cartel's event are measured for so many members.</summary>
    const int UsualMembers = 18;

    const int KillsPerLevel = 60;

    public TimedEvent Event => info;

    /// <returns>Null unless an event was running or showing its results at that moment.</returns>
    public static EventStandings? Begun(PlayerProfile profile, DateTime moment) =>
        profile.Data.Events.ShownAt(moment) is { } shown && shown.StartDate.Time <= profile.Now
            ? new(shown, profile)
            : null;

    /// <summary>Writes into a cartel's members what they have done for its event. Late comers have done nothing.</summary>
    public static void Fill(IEnumerable<MetaCartelMember> members, PlayerProfile profile)
    {
        if (Begun(profile, profile.Now) is { } standings && standings.Event.GetIsCartelEvent())
            standings.Fill(members, profile.Now);
    }

    /// <summary>The points that count for the player: their own, or their cartel's if they take part.</summary>
    public long OwnPoints()
    {
        if (!info.GetIsCartelEvent())
            return info.PointsOf(info.ValuesOf(profile.Context));

        var members = OwnMembers(profile.Now);
        return info.Admits(members.Find(member => member.ProfileID == profile.PublicID))
            ? info.PointsOf(info.ValuesOf(members))
            : 0;
    }

    /// <summary>Those without points are not on it.</summary>
    public Board OfCaptains()
    {
        var own = Board.Of(profile, OwnPoints()) with { Value2 = info.KillsOf(profile.Context) };
        var others = profile.World.Captains.Select(captain =>
        {
            var (values, kills) = DeedsOf(captain, profile.Now);
            return Board.Of(captain, profile, info.PointsOf(values)) with { Value2 = kills };
        });
        return new(others.Prepend(own).Where(row => row.Value > 0), profile.PublicID);
    }

    /// <summary>In a war all that have points; in a match the player's cartel and its rival.</summary>
    public Board OfCartels()
    {
        var ownID = profile.OwnMembership()?.CartelID;
        var cartels = CartelsAt(profile.Now);
        if (!info.GetIsVsEvent())
            return new(cartels.Where(cartel => cartel.Value > 0), ownID);

        var rivalID = ownID == null ? null : RivalOf(ownID);
        return new(cartels.Where(cartel => cartel.ID == ownID || cartel.ID == rivalID), ownID);
    }

    /// <summary>
    /// The cartel that will end nearest to what the player's mates will, so that the player's part decides. It is
    /// drawn once.
    /// </summary>
    MetaID? RivalOf(MetaID ownID)
    {
        var match = profile.State<EventMatch>();
        if (match.EventTS == info.EventTS && match.Rival != ownID)
            return match.Rival;

        var mates = OwnMembers(info.End).Where(member => member.ProfileID != profile.PublicID);
        var points = info.PointsOf(info.ValuesOf(mates));
        match.EventTS = info.EventTS;
        return match.Rival = CartelsAt(info.End).Where(cartel => cartel.ID != ownID)
            .MinBy(cartel => Math.Abs(cartel.Value - points))?.ID;
    }

    IEnumerable<Standing> CartelsAt(DateTime moment)
    {
        var own = profile.OwnMembership();
        if (own != null)
            yield return StandingOf(own, OwnMembers(moment));

        var crews = profile.World.Captains
            .Select(captain => (Captain: captain, Cartel: profile.MembershipOf(captain)))
            .Where(one => one.Cartel != null && one.Cartel.CartelID != own?.CartelID)
            .GroupBy(one => one.Cartel!.CartelID);
        foreach (var crew in crews)
        {
            List<MetaCartelMember> members =
                [.. crew.Select(one => new MetaCartelMember { ProfileID = one.Captain.ID, Joined = info.StartDate })];
            Fill(members, moment);
            yield return StandingOf(crew.First().Cartel!, members);
        }
    }

    Standing StandingOf(Membership cartel, List<MetaCartelMember> members) => new(
        cartel.CartelID, cartel.CartelName, cartel, info.PointsOf(info.ValuesOf(members)), info.KillsOf(members),
        members.Count);

    List<MetaCartelMember> OwnMembers(DateTime moment)
    {
        var members = profile.CartelMembers();
        Fill(members, moment);
        return members;
    }

    void Fill(IEnumerable<MetaCartelMember> members, DateTime moment)
    {
        foreach (var member in members)
        {
            member.EventTS = info.EventTS;
            (member.EventValues, member.EventKills) =
                !info.Admits(member) ? ([], 0)
                : profile.World.Find(member.ProfileID) is { } captain ? DeedsOf(captain, moment)
                : (info.ValuesOf(profile.Context), info.KillsOf(profile.Context));
        }
    }

    /// <summary>Each captain has a mood for the event and favourite quests, and starts early or late.</summary>
    (long[] Values, long Kills) DeedsOf(Captain captain, DateTime moment)
    {
        var (start, chance) = (info.StartDate.Time, captain.ChanceFor("event", info.EventTS));
        var strength = (float)captain.TrophiesOn(start) / profile.Data.Population.TopTrophies;
        var level = TopLevel * MathF.Pow(strength, LevelByTrophies) * chance.RandomFloat(0.3f, 1);
        var done = Math.Pow(Math.Clamp((moment - start) / (info.End - start), 0, 1), chance.RandomFloat(0.7f, 1.4f));
        var share = info.GetIsCartelEvent() ? done / UsualMembers : done;
        long[] values =
        [
            .. info.Quests.Select(quest => (long)(share * TimedEvent.QuestInfo.CalculateCurve(
                level * chance.RandomFloat(0.8f, 1.2f), quest.BaseThreshold, quest.TargetThreshold, quest.ThresholdCurve))),
        ];
        return (values, (long)(done * level * KillsPerLevel * chance.RandomFloat(0.8f, 1.2f)));
    }

    sealed class EventMatch
    {
        public long EventTS;
        public MetaID? Rival;
    }
}
