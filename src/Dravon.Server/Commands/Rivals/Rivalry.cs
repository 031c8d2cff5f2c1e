namespace Dravon.Server;

/// <summary>Whom the player is about to raid, and whom they have been offered lately.</summary>
public sealed class Rivalry
{
    /// <summary>No captain is offered again within so many searches.</summary>
    const int Remembered = 10;

    /// <summary>Of attacks and of defences each.</summary>
    const int LogLength = 20;

    /// <summary>Null while the player has nobody in view.</summary>
    public MetaID? Enemy;

    /// <summary>As the player was shown them, also if the day turns meanwhile.</summary>
    public Stakes? Stakes;

    /// <summary>What the search for them has cost; null for a revenge.</summary>
    public Dictionary<string, int>? Paid;

    /// <summary>Whom the next search finds again, because the last one was paid back. A revenge may come between.</summary>
    public MetaID? PaidBack;

    public bool AttackStarted, LostLast;

    /// <summary>Of the last raid on the player, from 0 to 1; null before the first.</summary>
    public double? Luck;

    /// <summary>Where the squad has set out for; null if the game did not say.</summary>
    public int? Pier;

    /// <summary>When the raid was that this one answers; null if it is no revenge.</summary>
    public string? Avenged;

    public List<MetaID> Offered = [];

    public static bool IsUnlocked(PlayerProfile profile) => profile.FindByFID(AttributeCardDefinition.Carrier) != null;

    public static int LeagueOf(PlayerProfile profile) => Math.Clamp(
        profile.FindByFID(MiscCards.League)?.Value ?? 0, 0, profile.Data.Leagues.Length - 1);

    /// <summary>Members of one cartel leave each other in peace.</summary>
    public static bool AreComrades(Captain captain, PlayerProfile profile) =>
        profile.Context.InCartel && profile.MembershipOf(captain)?.CartelID == profile.Record.CartelUID;

    /// <summary>A captain whom the player has beaten has a shield like anybody else.</summary>
    /// <returns>When it ends; null without one.</returns>
    public static DateTime? ShieldOf(Captain captain, PlayerProfile profile)
    {
        var beaten = profile.BattleLog.FindLast(
            entry => entry is { Attack: true, Defeated: false } && entry.ProfileID == captain.ID);
        var end = beaten?.TimeStamp?.Time.AddHours(profile.Data.Rules.RaidsOnPlayer.ShieldHours);
        return end > profile.Now ? end : null;
    }

    /// <summary>
    /// The strength of captains who are a match for the player: for the headquarters, and later for the four members of
    /// the highest levels that the boat takes. They count ashore too: they may still come aboard in sight of the island.
    /// </summary>
    public static int MatchFor(PlayerProfile profile)
    {
        var (models, hqLevel) = (profile.Data.Opponents, profile.Context.GetHQLevel());
        if (Array.Find(models, model => model.Strength == hqLevel) is { SquadHealth: 0 })
            return hqLevel;

        var aboard = BarrackCardDefinition.Squad(profile.Context);
        var golden = BarrackCardDefinition.GoldSquares(BarrackCardDefinition.BuildBarrackList(profile.Context)[0].Card);
        var health = profile.Context.Cards(CardTypes.Squad)
            .Where(member => profile.Context.Definition<SquadCardDefinition>(member) is { } step
                && !BarrackCardDefinition.Outgrows(step.Rank, profile.Context))
            .OrderByDescending(member => SquadCardDefinition.GetLevel(member, profile.Context))
            .ThenByDescending(aboard.Contains)
            .Take(BarrackCardDefinition.CardsPerBank)
            .Select((member, seat) => SquadCardDefinition.GetHP(member, profile.Context)
                * profile.Data.Tunables.SeatBoosts(golden: seat < golden).Health)
            .Sum();
        return models.Last(model => model.SquadHealth <= health).Strength;
    }

    /// <summary>Someone from one strength below this one to one above.</summary>
    /// <param name="odds">The weights of those three.</param>
    public static Captain DrawNear(
        int match, PlayerProfile profile, int[] odds, Rand.RandClass chance, List<MetaID> except)
    {
        var strength = match - 1 + chance.Weighted(odds);
        return profile.World.Draw(
            strength, chance, other => !except.Contains(other.ID) && !AreComrades(other, profile));
    }

    /// <summary>
    /// Whoever goes home or closes the game while choosing gets the price of the search back. The next search finds the
    /// same captain, so nobody sees the whole sea for one price.
    /// </summary>
    public static void CallOff(PlayerProfile profile)
    {
        var rivalry = profile.State<Rivalry>();
        if (rivalry is not { Enemy: { } enemy, Paid: { } paid, AttackStarted: false })
            return;

        profile.PayBack(paid);
        (rivalry.Enemy, rivalry.Stakes, rivalry.Paid, rivalry.PaidBack) = (null, null, null, enemy);
    }

    /// <summary>Gives or takes trophies; nobody has fewer than none.</summary>
    /// <returns>The change.</returns>
    public static int MoveTrophies(int change, PlayerProfile profile)
    {
        profile.Give(Commodities.Trophy, change, PlayerProfile.Source.PvP);
        return change >= 0 ? change : -profile.Lose(Commodities.Trophy, -change);
    }

    /// <summary>A new entry of the battle log, with all that it says of the opponent.</summary>
    public static MetaBattleLog Log(Captain opponent, bool attack, DateTime when, PlayerProfile profile)
    {
        var entry = new MetaBattleLog
        {
            Version = 1,
            Attack = attack,
            TimeStamp = new ServerTime(when),
            Name = new MetaUTF8String(opponent.Name),
            ProfileID = opponent.ID,
            Trophies = opponent.Trophies,
            LeagueLevel = opponent.League,
            VIPPoints = opponent.VIPPoints,
        };
        if (profile.MembershipOf(opponent) is var (id, name, icon, _))
            (entry.CartelUID, entry.CartelName, entry.Icon) = (id, new MetaUTF8String(name), icon);

        var log = profile.BattleLog;
        log.Add(entry);
        if (log.Count(other => other.Attack == attack) > LogLength)
            log.RemoveAt(log.FindIndex(other => other.Attack == attack));
        return entry;
    }

    /// <summary>Goods as peeks and logs carry them: "G:n;O:n;E:n".</summary>
    public static string Compress(IReadOnlyDictionary<string, int> goods) =>
        $"G:{goods.GetValueOrDefault(Commodities.Gold)};O:{goods.GetValueOrDefault(Commodities.Oil)};" +
        $"E:{goods.GetValueOrDefault(Commodities.Elixir)}";

    /// <summary>Brings the captain into view.</summary>
    /// <returns>Their island, and what is at stake there.</returns>
    public MetaProfilePeek Offer(
        Captain enemy, PlayerProfile profile, Dictionary<string, int>? paid = null, string? avenged = null)
    {
        (Enemy, Paid, Avenged, AttackStarted) = (enemy.ID, paid, avenged, false);
        Offered = [.. Offered.Append(enemy.ID).TakeLast(Remembered)];
        Stakes = Stakes.Of(enemy, profile);

        var peek = RivalIsland.Peek(enemy, profile);
        peek.Winnable = Compress(Stakes.Loot);
        (peek.WinTrophy, peek.LoseTrophy, peek.LoseTrophy2) = (Stakes.Win, Stakes.Lose, Stakes.Lose);
        return peek;
    }
}
