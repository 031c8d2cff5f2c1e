namespace Dravon.Server;

/// <summary>Gives the temple's gift, on its day only.</summary>
sealed class RetentionReward : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var today = GameCalendar.DaysBetween(profile.Record.FirstLogin?.Time ?? profile.Now, profile.Now);
        var claimed = profile.FindByFID(MiscCards.TempleGift);
        if (claimed?.Value == today
            || Array.Find(profile.Data.RetentionGifts, gift => gift.DayToPull == today) is not { } due)
        {
            reply.Refuse("no gift today");
            return;
        }

        (claimed ?? profile.Add(MiscCards.TempleGift)).Value = today;
        profile.Grant(due.Reward);
    }
}
