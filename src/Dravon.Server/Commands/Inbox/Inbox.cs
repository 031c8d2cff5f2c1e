namespace Dravon.Server;

/// <summary>The messages that wait for a player.</summary>
public sealed class Inbox
{
    /// <summary>The client counts the cycles of its reminders from the same day.</summary>
    static readonly DateTime FirstCycle = new(2016, 1, 23, 0, 0, 0, DateTimeKind.Utc);

    public List<Letter> Letters = [];
    public long LastGiftCycle;

    /// <summary>Drops what has expired, and posts the gift of the present cycle unless the player has had it.</summary>
    public void Renew(PlayerProfile profile)
    {
        Letters.RemoveAll(letter => letter.Message.HasExpired(profile.Now));

        var (tunables, gifts) = (profile.Data.Tunables, profile.Data.LoginGifts);
        var cycle = (long)(profile.Now - FirstCycle).TotalHours / Math.Max(tunables.PushLoginRewardRepeatHours, 1);
        if (cycle <= LastGiftCycle || gifts.Length == 0 || !tunables.EnablePushLoginRewards.For(profile.Record.Random))
            return;

        LastGiftCycle = cycle;
        var gift = gifts[cycle % gifts.Length];
        string[] texts = ["INBOX_LoginGift_Title", gift.PushMsg, gift.Reward.FirstOrDefault("")];
        var message = new MetaMessage
        {
            InternalID = profile.NewID(),
            MsgType = MetaMessageType.MsgTypeNewCard,
            Flags = (int)MetaMessage.InBoxGroup.Rewards,
            TimeStamp = new ServerTime(profile.Now),
            ExpireDate = new ServerTime(profile.Now.AddDays(tunables.InboxUnreadMessageLifetime)),
            Strs = Array.ConvertAll(texts, text => new MetaUTF8String(text)),
        };
        Letters.Add(new Letter(message, gift.Reward));
    }

    /// <param name="Rewards">What collecting it gives; the message shows only the first.</param>
    public sealed record Letter(MetaMessage Message, string[] Rewards);

    /// <summary>One of the gifts that come in turn, one for each cycle in which the player looks in.</summary>
    public sealed record LoginGift(string[] Reward, string PushMsg);
}
