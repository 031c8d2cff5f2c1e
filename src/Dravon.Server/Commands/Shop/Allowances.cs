namespace Dravon.Server;

/// <summary>What comes by post day after day: the gems of a guest level, and the instalments of the club's offer.</summary>
public sealed class Allowances
{
    public DateTime LastGuestDay;

    /// <summary>The guest points at which the player was last told of a new level.</summary>
    public int PointsTold;

    /// <summary>The day on which the player took the offer; null before.</summary>
    public DateTime? MemberSince;

    public int InstalmentsPosted;

    public static void PostDue(Inbox inbox, PlayerProfile profile)
    {
        var allowances = profile.State<Allowances>();
        allowances.TellOfGuestLevel(inbox, profile);
        allowances.PostGuestGems(inbox, profile);
        allowances.PostInstalments(inbox, profile);
    }

    /// <summary>Gifts and the gem shop bring points too, far from the club's own screen.</summary>
    void TellOfGuestLevel(Inbox inbox, PlayerProfile profile)
    {
        var points = profile.Context.VIP();
        if (profile.Data.Privileges.Where(row => row.Points > PointsTold && row.Points <= points)
            .MaxBy(row => row.Points) is { } reached)
            inbox.Post(Inbox.Letter.Notice("INBOX_GuestGift_Title", reached.Text), profile);
        PointsTold = points;
    }

    /// <summary>For each day on which the player comes, by the best level that they have reached.</summary>
    void PostGuestGems(Inbox inbox, PlayerProfile profile)
    {
        var points = profile.Context.VIP();
        var best = profile.Data.Privileges
            .Where(row => row.Code == VIPInfo.DailyGems && row.Points <= points).MaxBy(row => row.Points);
        if (best == null || LastGuestDay >= profile.Now.Date)
            return;

        LastGuestDay = profile.Now.Date;
        string[] gems = [$"{Commodities.Gem}:{best.Value1:0}"];
        inbox.Post(Inbox.Letter.Gift("INBOX_GuestGift_Title", "INBOX_GuestGift_Body", gems), profile);
    }

    /// <summary>
    /// These were promised, so the days that the player was away count too, all in one letter, and none of the letters
    /// runs out. The card follows the last.
    /// </summary>
    void PostInstalments(Inbox inbox, PlayerProfile profile)
    {
        if (MemberSince is not { } since)
            return;

        var (tunables, chance) = (profile.Data.Tunables, profile.Record.Random);
        var rewards = tunables.OfferIAP_DailyRewards;
        var due = Math.Min(GameCalendar.DaysBetween(since, profile.Now), rewards.Length);
        if (due <= InstalmentsPosted)
            return;

        var shares = Array.ConvertAll(rewards[InstalmentsPosted..due], reward => reward.For(chance));
        var goods = CommodityLists.MergeCommoditiesMap(shares.Where(Commodities.IsCommodity));
        Post([.. goods.Select(sum => $"{sum.Key}:{sum.Value}"), .. shares.Where(share => !Commodities.IsCommodity(share))]);
        InstalmentsPosted = due;
        if (due == rewards.Length)
            Post([StillNew(tunables.OfferIAP_FinalReward.For(chance), profile)]);

        void Post(string[] contents)
        {
            var letter = Inbox.Letter.Gift("OFFER_Club_Title", "INBOX_ClubGift_Body", contents);
            inbox.Post(letter, profile).ExpireDate = null;
        }
    }

    /// <summary>
    /// A member was promised, not medals: whoever has that one by now gets another, at least as rare if there is one.
    /// </summary>
    static string StillNew(string promised, PlayerProfile profile)
    {
        var definitions = profile.Data.Definitions;
        if (definitions.CardDefinition<SquadCardDefinition>(promised) is not { } member || IsNew(member))
            return promised;

        return profile.Data.Rules.Members(definitions)
            .Where(IsNew)
            .MinBy(other => (other.RarityInt < member.RarityInt, Math.Abs(other.RarityInt - member.RarityInt)))
            ?.FriendlyID ?? promised;

        bool IsNew(SquadCardDefinition other) =>
            SquadCardDefinition.GetOwnedCard(other.FriendlyID, profile.Context) == null;
    }
}
