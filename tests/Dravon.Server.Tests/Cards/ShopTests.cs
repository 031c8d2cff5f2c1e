using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon.Server.Tests;

public sealed class ShopTests
{
    static string? Report(TestPlayer player, string product, string transaction, string offer = "") =>
        player.Send("PurchaseReport", ["", "0", "xxx", transaction, offer, product]).Refusal;

    static void WaitDays(TestPlayer player, double days) => player.Waits(days * TimeSpan.SecondsPerDay);

    static List<string> Gifts(TestPlayer player, string title) => player.Read(profile => Inbox.Of(profile).Letters
        .Where(letter => letter.Message.Strs![0].Text == title).SelectMany(letter => letter.Rewards).ToList());

    [Fact]
    public void A_crate_pays_once_for_each_transaction_and_all_crates_share_its_wait()
    {
        using var player = new TestPlayer();
        var gems = player.Amount(Commodities.Gem);
        WaitDays(player, 3.9);
        Assert.NotNull(Report(player, "vuxgems3", "early")); // it first opens after its own wait
        WaitDays(player, 0.2);

        Assert.Null(Report(player, "vuxgems3", "a"));
        player.Server.Restart();
        Assert.Null(Report(player, "vuxgems3", "a"));
        WaitDays(player, 3.9);
        Assert.NotNull(Report(player, "vuxgems1", "b"));
        Assert.Equal((gems + 100, 50), (player.Amount(Commodities.Gem), player.Amount(Commodities.VIP)));

        WaitDays(player, 0.2);
        Assert.Null(Report(player, "vuxgems3", "a"));
        Assert.NotNull(Report(player, "vuxgems1", "c", offer: "offerGems5")); // the product decides
        Assert.Null(Report(player, "vuxgems1", "c"));
        Assert.Equal(gems + 120, player.Amount(Commodities.Gem));
    }

    [Fact]
    public void An_offer_pays_its_items_in_place_of_its_gems_when_it_is_due_and_only_once()
    {
        using var player = new TestPlayer();
        Assert.NotNull(Report(player, "vuxstarter", "a"));
        player.Edit(PreparedPlayers.LessonsDone);

        Assert.Null(Report(player, "vuxstarter", "a"));
        Assert.NotNull(Report(player, "vuxstarter", "b"));
        Assert.Equal(50 + 150, player.Amount(Commodities.Gem));
        Assert.Single(player.Cards, card => card.FID == "squad0016_1_1");
    }

    [Fact]
    public void An_offer_names_the_member_whom_the_player_had_already()
    {
        using var player = new TestPlayer();
        player.Edit(PreparedPlayers.Veteran);

        var reply = player.Send("PurchaseReport", ["", "0", "xxx", "a", "", "vuxstarter"]);
        Assert.Equal("squad0016_1_1", reply.Records<MetaVeryRawRewards>(ResponseVeryRawRewards).Single().DoubleAt(1));
    }

    [Theory]
    [InlineData("squad0013_1_1", "squad0009", "squad0013")] // the rarer one
    [InlineData("squad0009_1_1", "squad0009")]
    public void The_season_ticket_posts_every_day_that_was_missed_and_then_a_new_member(string comes, params string[] lacks)
    {
        using var player = new TestPlayer();
        player.Edit(profile =>
        {
            PreparedPlayers.Captain(profile);
            profile.Grant(
                [.. profile.Data.Rules.Members(profile.Data.Definitions).Select(member => member.FriendlyID)]);
            foreach (var missing in lacks)
                profile.Remove(profile.Cards.First(card => card.FID.HasPrefix(missing)));
        });
        WaitDays(player, 3);
        Assert.Null(Report(player, "vuxclub", "a"));
        Assert.Empty(Gifts(player, "OFFER_Club_Title"));

        WaitDays(player, 2);
        Assert.Equal(["commodityGem:40"], Gifts(player, "OFFER_Club_Title"));
        WaitDays(player, 30); // and what was not collected has waited

        Assert.Equal(["commodityGem:40", "commodityGem:100", comes], Gifts(player, "OFFER_Club_Title"));
    }

    [Theory]
    [InlineData(49, 0)]
    [InlineData(50, 1)]
    [InlineData(1500, 2)] // the levels between grant other things
    [InlineData(4000, 5)]
    public void A_guest_hears_of_their_level_once_and_gets_its_gems_for_each_day_that_they_come(int points, int gems)
    {
        using var player = new TestPlayer();
        player.Holds($"VIP:{points}");
        Gifts(player, "");
        WaitDays(player, 3);
        Gifts(player, "");

        Assert.Equal(Enumerable.Repeat($"commodityGem:{gems}", gems > 0 ? 2 : 0), Gifts(player, "INBOX_GuestGift_Title"));
        Assert.Equal(gems > 0 ? 1 : 0, player.Read(profile => Inbox.Of(profile).Letters.Count(letter =>
            letter is { Rewards: [], Message.Strs: [{ Text: "INBOX_GuestGift_Title" }, ..] })));
    }

    [Fact]
    public void The_calendar_pays_a_day_at_a_time_and_ends_in_a_round_for_veterans()
    {
        using var player = new TestPlayer();
        Assert.NotNull(player.Send("DailyReward").Refusal);
        var gold = player.Amount(Commodities.Gold);

        for (var day = 0; day < 8; day++)
        {
            WaitDays(player, 1 + day % 2);
            Assert.Null(player.Send("DailyReward").Refusal);
            Assert.NotNull(player.Send("DailyReward").Refusal);
        }

        Assert.Equal((8, gold + 11_000), (player.Card(DailyGiftRule.Calendar).Value, player.Amount(Commodities.Gold)));

        player.Edit(profile =>
            profile.Card(DailyGiftRule.Calendar).Value = profile.Data.Tunables.DailyLoginRewards.Length);
        WaitDays(player, 1);
        Assert.Null(player.Send("DailyReward").Refusal);
        Assert.Equal(gold + 191_000, player.Amount(Commodities.Gold));
    }

    [Theory]
    [InlineData(120, 1, 120, 1)]
    [InlineData(int.MaxValue, int.MaxValue, 1250, 3)]
    [InlineData(-5, -5, 0, 0)]
    public void The_bonus_game_pays_within_the_days_caps_and_once(int cash, int tickets, int gold, int kept)
    {
        using var player = new TestPlayer();
        Assert.NotNull(player.Send("DailyReward", ints: [cash, tickets]).Refusal);
        WaitDays(player, 1);
        var before = player.Amount(Commodities.Gold);

        Assert.Null(player.Send("DailyReward", ints: [cash, tickets]).Refusal);
        Assert.NotNull(player.Send("DailyReward", ints: [cash, tickets]).Refusal);
        Assert.Equal((gold, kept), (player.Amount(Commodities.Gold) - before, player.Amount("commodityTicket")));
    }

    [Fact]
    public void The_notes_of_the_bonus_game_grow_with_the_Town_Hut()
    {
        using var player = new TestPlayer();
        player.Has("buildingHQ_8", instead: "buildingHQ_1");
        foreach (var most in (int[])[50_000, 50_000])
        {
            WaitDays(player, 1);
            var before = player.Amount(Commodities.Gold);
            player.Send("DailyReward", ints: [int.MaxValue, 0]);
            Assert.Equal(most, player.Amount(Commodities.Gold) - before);
        }
    }

    [Fact]
    public void Experience_is_sold_by_the_captains_level_and_a_level_never_costs_a_fortune()
    {
        using var player = new TestPlayer();
        player.Has("heroHero_1_30", instead: "heroHero_1_1");
        player.Holds("Gem:1000", "XP:0");

        Assert.Null(player.Send("PurchaseItem", ["xpPack3"]).Refusal);
        Assert.Equal((12_000, 1000 - 417), (player.Amount(Commodities.XP), player.Amount(Commodities.Gem)));

        player.Has("heroHero_1_60", instead: "heroHero_1_30");
        Assert.NotNull(player.Send("PurchaseItem", ["xpPack3"]).Refusal);
    }

    [Theory]
    [InlineData(2, 2)]
    [InlineData(15, 1)] // whoever missed a day has still one game today
    public void A_bonus_game_that_runs_across_midnight_leaves_the_new_days(int minutes, int games)
    {
        using var player = new TestPlayer();
        player.Clock.Now = player.Clock.Now.Date.AddDays(2).AddMinutes(minutes);

        for (var game = 0; game < games; game++)
            Assert.Null(player.Send("DailyReward", ints: [1, 0]).Refusal);
        Assert.NotNull(player.Send("DailyReward", ints: [1, 0]).Refusal);
    }

    [Theory]
    [InlineData("RetentionReward", 1, Commodities.Gold, 2000)]
    [InlineData("RetentionReward", 4, Commodities.Gem, 40)] // those of the days before have waited
    [InlineData("ConstantReward", 0.04, Commodities.Gold, 0)]
    [InlineData("ConstantReward", 3, Commodities.Gold, 500)]
    [InlineData("FreeGem", 0, Commodities.Gem, 5)]
    [InlineData("FreeXP", 0, Commodities.XP, 250)]
    public void Asking_again_and_again_brings_only_what_is_due(string command, double days, string goods, int amount)
    {
        using var player = new TestPlayer();
        WaitDays(player, days);
        var before = player.Amount(goods);

        for (var time = 0; time < 7; time++)
            player.Send(command, ints: [1]);

        Assert.Equal(amount, player.Amount(goods) - before);
    }

    [Fact]
    public void More_goods_wash_ashore_at_a_larger_town()
    {
        using var player = new TestPlayer();
        player.Has("buildingHQ_12", instead: "buildingHQ_1");
        WaitDays(player, 3);
        var gold = player.Amount(Commodities.Gold);

        Assert.Null(player.Send("ConstantReward", ints: [1]).Refusal);

        Assert.Equal(gold + 12500, player.Amount(Commodities.Gold)); // a two-hundredth of what it can store
    }
}
