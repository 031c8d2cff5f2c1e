using static Dravon.Cards.MetaMessageType;
using Group = Dravon.Cards.MetaMessage.InBoxGroup;

namespace Dravon.Server;

/// <summary>The messages that wait for a player.</summary>
public sealed class Inbox
{
    /// <summary>The client counts the cycles of its reminders from the same day.</summary>
    static readonly DateTime FirstCycle = new(2016, 1, 23, 0, 0, 0, DateTimeKind.Utc);

    public List<Letter> Letters = [];
    public long LastGiftCycle;
    public bool Welcomed;

    /// <summary>The player's inbox as it is now: without what has expired, with the gift that is due.</summary>
    public static Inbox Of(PlayerProfile profile)
    {
        var inbox = profile.State<Inbox>();
        foreach (var expired in inbox.Letters.FindAll(letter => letter.Message.HasExpired(profile.Now)))
        {
            // A prize that nobody has collected is not lost. What it brings may look into the inbox in turn.
            if (inbox.Letters.Remove(expired))
                profile.Grant(expired.Rewards);
        }

        // A day that is only caught up on, to post its prizes, brings nothing else.
        if (profile.Now == profile.Present)
        {
            inbox.PostGift(profile);
            Allowances.PostDue(inbox, profile);
        }

        return inbox;
    }

    /// <summary>Gives the message its id and its dates.</summary>
    /// <param name="sent">For what happened while the player was away.</param>
    public MetaMessage Post(Letter letter, PlayerProfile profile, DateTime? sent = null)
    {
        var days = profile.Data.Tunables.InboxUnreadMessageLifetime;
        letter.Message.InternalID = profile.NewID();
        letter.Message.TimeStamp = new ServerTime(sent ?? profile.Now);
        letter.Message.ExpireDate = new ServerTime(profile.Present.AddDays(days));
        Letters.Add(letter);
        return letter.Message;
    }

    /// <summary>The first letters of a player who has just got a name to send them to.</summary>
    public void Welcome(PlayerProfile profile)
    {
        if (Welcomed)
            return;

        Welcomed = true;
        Post(Letter.Notice("INBOX_Welcome_Title", "INBOX_Welcome_Body"), profile);
        var gift = profile.Data.Rules.Post.WelcomeGift;
        Post(Letter.Gift("INBOX_WelcomeGift_Title", "INBOX_WelcomeGift_Body", gift), profile);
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

        // The last gift of a round is the big one, and was announced: it waits for who has missed its day.
        var lastBig = cycle - cycle % gifts.Length - 1;
        if (LastGiftCycle > 0 && LastGiftCycle < lastBig)
            PostGiftOf(lastBig);
        PostGiftOf(cycle);
        LastGiftCycle = cycle;

        var rules = profile.Data.Rules.Post;
        if (Welcomed && cycle % rules.SlowParcelCycles == 0)
        {
            var parcel = Letter.Gift("INBOX_SlowParcel_Title", "INBOX_SlowParcel_Body", rules.SlowParcel);
            Post(parcel, profile).ClaimDate = new ServerTime(profile.Now.AddHours(rules.SlowParcelHours));
        }

        void PostGiftOf(long day)
        {
            var gift = gifts[day % gifts.Length];
            Post(Letter.Gift("INBOX_LoginGift_Title", gift.PushMsg, [.. gift.Reward.Select(profile.SizedGift)]), profile);
        }
    }

    /// <param name="Rewards">What collecting it gives; the message shows only the first.</param>
    public sealed record Letter(MetaMessage Message, string[] Rewards)
    {
        /// <summary>Something to collect on the tab of rewards.</summary>
        /// <param name="body">A text's key. Its tokens count the parameters from 0.</param>
        public static Letter Gift(string title, string body, string[] rewards, params string[] parameters) =>
            new(
                Write(MsgTypeNewCard, Group.Rewards, [title, body, rewards.FirstOrDefault(""), "", .. parameters]),
                rewards);

        /// <summary>Something to read; the texts are as those of a gift.</summary>
        public static Letter Notice(string title, string body, params string[] parameters) =>
            new(Write(MsgTypeNewText, Group.Default, [title, body, "INBOX_ButtonMsg_Read", "", .. parameters]), []);

        /// <param name="type">An invitation, or one of the two answers to a request to join.</param>
        public static Letter FromCartel(MetaMessageType type, MetaCartel cartel, MetaID sender) =>
            new(Write(type, Group.Default, [$"{cartel.Name}", $"{cartel.InternalID}", $"{sender}"]), []);

        /// <param name="cartel">The name of the new owner's cartel; empty without one.</param>
        public static Letter LostBase(string friendlyID, string newOwner, string cartel) =>
            new(Write(MsgTypeLostRBase, Group.News, [friendlyID, newOwner, cartel]), []);

        static MetaMessage Write(MetaMessageType type, Group group, string[] texts) => new()
        {
            MsgType = type,
            Flags = (int)group,
            Strs = Array.ConvertAll(texts, text => new MetaUTF8String(text)),
        };
    }
}
