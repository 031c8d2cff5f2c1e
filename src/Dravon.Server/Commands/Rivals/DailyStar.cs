namespace Dravon.Server;

/// <summary>Opens the chest that a day's stars have filled, once a day.</summary>
sealed class DailyStar : Command
{
    public static void Count(int halfStars, PlayerProfile profile)
    {
        var today = profile.Context.StarsOn(profile.Now.Date);
        profile.Give(Commodities.Stars, halfStars, PlayerProfile.Source.PvP);
        if (profile.FindByFID(Commodities.Stars) is { } stars)
            (stars.EventTS, stars.ValueEvent) = (new ServerTime(profile.Now.Date), today + halfStars);
    }

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var claim = profile.Card(MiscCards.StarChest);
        if (profile.Context.StarsOn(profile.Now.Date) < profile.Data.Tunables.DailyStarsNeeded
            || (claim.TimeStamps is [{ } last, ..] && last.Time >= profile.Now.Date))
        {
            reply.Refuse("no chest to open");
            reply.Reveal([]);
            return;
        }

        claim.TimeStamps = [new ServerTime(profile.Now.Date)];
        reply.Reveal(profile, profile.Data.Rules.DailyStarRewards);
    }
}
