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

    /// <summary>A chest that was filled on an earlier day, and not opened then, comes by post.</summary>
    public static void PostForgotten(PlayerProfile profile)
    {
        if (profile.FindByFID(Commodities.Stars)?.EventTS?.Time is not { } day
            || day >= profile.Now.Date || !Waits(day, profile))
            return;

        profile.Card(MiscCards.StarChest).TimeStamps = [new ServerTime(day)];
        var chest = Inbox.Letter.Gift("INBOX_StarChest_Title", "INBOX_StarChest_Body", ChestOf(profile));
        Inbox.Of(profile).Post(chest, profile);
    }

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (!Waits(profile.Now.Date, profile))
        {
            reply.Refuse("no chest to open");
            reply.Reveal([]);
            return;
        }

        profile.Card(MiscCards.StarChest).TimeStamps = [new ServerTime(profile.Now.Date)];
        reply.Reveal(profile, ChestOf(profile));
    }

    static string[] ChestOf(PlayerProfile profile) =>
        Array.ConvertAll(profile.Data.Rules.DailyStarRewards, profile.SizedGift);

    /// <summary>Whether the stars of that day have filled the chest, and it has not been opened since.</summary>
    static bool Waits(DateTime day, PlayerProfile profile) =>
        profile.Context.StarsOn(day) >= profile.Data.Tunables.DailyStarsNeeded
        && !(profile.Card(MiscCards.StarChest).TimeStamps is [{ } last, ..] && last.Time >= day);
}
