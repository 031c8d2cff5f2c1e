namespace Dravon.Server;

/// <summary>Gives the temple's next gift, from its day on.</summary>
sealed class RetentionReward : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var today = GameCalendar.DaysBetween(profile.Record.FirstLogin?.Time ?? profile.Now, profile.Now);
        var claimed = profile.FindByFID(MiscCards.TempleGift);
        if (RetentionGift.Next(profile.Data.RetentionGifts, claimed?.Value ?? -1) is not { } due || due.DayToPull > today)
        {
            reply.Refuse("no gift yet");
            return;
        }

        (claimed ?? profile.Add(MiscCards.TempleGift)).Value = due.DayToPull;
        profile.Grant(due.Reward);
    }
}
