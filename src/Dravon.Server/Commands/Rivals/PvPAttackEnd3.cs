namespace Dravon.Server;

/// <summary>Settles a raid on a captain: loot, trophies, stars, a barge and the entry in the battle log.</summary>
sealed class PvPAttackEnd3 : Command
{
    const PlayerProfile.Source PvP = PlayerProfile.Source.PvP;

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Record<MetaEndMissionData>(0) is not { } end)
        {
            reply.Fail();
            return;
        }

        if (Settle(end, profile) is not var (spoils, entry))
        {
            Spoils.Refuse(reply);
            return;
        }

        spoils.Report(reply);
        reply.Answer(new MetaProceedEndMission { TrophiesWon = entry.WinTrophy2 });
    }

    /// <summary>
    /// Whoever closes the game during a raid has lost it, with what the pier has told. The dearest counts if the game did
    /// not say where it landed: leaving must not be cheaper than losing.
    /// </summary>
    public static void GiveUp(PlayerProfile profile)
    {
        if (Settle(new MetaEndMissionData { I = profile.State<Rivalry>().Pier ?? int.MaxValue }, profile) is var (_, entry))
            entry.PierAttacked = MetaBattleLog.NoPier;
    }

    /// <returns>Null if no raid is under way.</returns>
    static (Spoils Spoils, MetaBattleLog Entry)? Settle(MetaEndMissionData end, PlayerProfile profile)
    {
        var rivalry = profile.State<Rivalry>();
        if (rivalry is not { AttackStarted: true, Stakes: { } stakes } || profile.World.Find(rivalry.Enemy) is not { } enemy)
            return null;

        (rivalry.Enemy, rivalry.Stakes, rivalry.AttackStarted, rivalry.LostLast) = (null, null, false, !end.W);
        if (rivalry.Avenged == null)
            profile.SpendClip(Commodities.SearchClip); // a revenge needed no search
        var (spoils, pier) = (new Spoils(profile, PvP), stakes.From(end.I));
        var entry = Rivalry.Log(enemy, attack: true, profile.Now, profile);
        (entry.Defeated, entry.MaxPier, entry.PierAttacked) = (!end.W, stakes.Piers - 1, pier.Pier);
        (entry.PercentComplete2, entry.HQWin) = (Percent(end.Pw), end.W ? 100 : 0);
        entry.SquadCards = string.Join(';', BarrackCardDefinition.Squad(profile.Context).Select(member => member.FID));

        var trophies = -pier.Trophies(stakes.Lose);
        if (end.W)
        {
            // With all docks taken there is nothing to carry goods home in.
            if (Barges.FreeDock(profile) is { } dock)
            {
                Plunder(pier, stakes, spoils, profile);
                Barges.Send(dock, enemy.Strength, profile);
            }

            spoils.Tallies(end, GarrisonOf(enemy, profile));
            profile.Give(Leaderboards.WonRaids, 1, PvP);
            profile.Give(Leaderboards.WonRevenges, rivalry.Avenged != null ? 1 : 0, PvP);
            DailyStar.Count(pier.HalfStars, profile);
            trophies = pier.TrophiesWon(stakes.Win);
        }

        entry.WinTrophy2 = Rivalry.MoveTrophies(trophies, profile);
        entry.WinStore2 = Rivalry.Compress(spoils.Paid);
        return (spoils, entry);
    }

    static int Percent(int claimed) => Math.Clamp(claimed, 0, 100);

    /// <summary>All that the pier has offered, and the league's bonus.</summary>
    static void Plunder(PierShare pier, Stakes stakes, Spoils spoils, PlayerProfile profile)
    {
        spoils.Loot(stakes.Loot.Select(goods => new CommodityAmount(
            goods.Key, pier.Loot(goods.Value, includeHQ: true, includeOther: true, profile.Data.Tunables))));

        var league = profile.Data.Leagues[Rivalry.LeagueOf(profile)];
        spoils.Prizes(
        [
            $"{Commodities.Gold}:{league.WinGold}", $"{Commodities.Oil}:{league.WinOil}",
            $"{Commodities.Elixir}:{league.WinElixer}",
        ]);
    }

    static Garrison GarrisonOf(Captain enemy, PlayerProfile profile)
    {
        var garrison = new Garrison(profile.Context);
        foreach (var card in RivalIsland.Cards(enemy, profile))
        {
            var isHQ = profile.Context.Building(card)?.IsHeadquarters == true;
            garrison.Add(card, [.. card.AF ?? [], .. isHQ ? enemy.Island.Troops : []]);
        }

        return garrison;
    }
}
