namespace Dravon.Server;

/// <summary>The messages that wait for a player.</summary>
public sealed class Inbox
{
    /// <summary>The client counts the cycles of its reminders from the same day.</summary>
    static readonly DateTime FirstCycle = new(2016, 1, 23, 0, 0, 0, DateTimeKind.Utc);

    public List<Letter> Letters = [];
    public long LastGiftCycle;

    /// <summary>The player's inbox as it is now: without what has expired, with the gift that is due.</summary>
    public static Inbox Of(PlayerProfile profile)
    {
        var inbox = profile.State<Inbox>();
        inbox.Letters.RemoveAll(letter => letter.Message.HasExpired(profile.Now));
        inbox.PostGift(profile);
        return inbox;
    }

    /// <summary>Gives the message its id and its dates.</summary>
    public void Post(Letter letter, PlayerProfile profile)
    {
        var days = profile.Data.Tunables.InboxUnreadMessageLifetime;
        letter.Message.InternalID = profile.NewID();
        letter.Message.TimeStamp = new ServerTime(profile.Now);
        letter.Message.ExpireDate = new ServerTime(profile.Now.AddDays(days));
        Letters.Add(letter);
    }

    /// <summary>Each letter once, however often it is named.</summary>
    public List<Letter> Named(MetaID[] ids) =>
        Letters.FindAll(letter => ids.Any(id => id == letter.Message.InternalID));

    public List<Letter> Take(MetaID[] ids)
    {
        var taken = Named(ids);
        Letters.RemoveAll(taken.Contains);
        return taken;
    }

    void PostGift(PlayerProfile profile)
    {
        var (tunables, gifts) = (profile.Data.Tunables, profile.Data.LoginGifts);
        var cycle = (long)(profile.Now - FirstCycle).TotalHours / Math.Max(tunables.PushLoginRewardRepeatHours, 1);
        if (cycle <= LastGiftCycle || gifts.Length == 0 || !tunables.EnablePushLoginRewards.For(profile.Record.Random))
            return;

        LastGiftCycle = cycle;
        var gift = gifts[cycle % gifts.Length];
        string[] texts = ["INBOX_LoginGift_Title", gift.PushMsg, gift.Reward.FirstOrDefault("")];
        var message = new MetaMessage
        {
            MsgType = MetaMessageType.MsgTypeNewCard,
            Flags = (int)MetaMessage.InBoxGroup.Rewards,
            Strs = Array.ConvertAll(texts, text => new MetaUTF8String(text)),
        };
        Post(new Letter(message, gift.Reward), profile);
    }

    /// <param name="Rewards">What collecting it gives; the message shows only the first.</param>
    public sealed record Letter(MetaMessage Message, string[] Rewards);
}
