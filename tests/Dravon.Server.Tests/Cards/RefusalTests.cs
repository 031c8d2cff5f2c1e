namespace Dravon.Server.Tests;

/// <summary>What many commands refuse alike: a price that cannot be paid, a card that is busy, a clip too many.</summary>
public sealed class RefusalTests : IDisposable
{
    readonly TestPlayer player = new();

    public void Dispose() => player.Dispose();

    [Theory]
    [InlineData("BuffSpin", "squad0001_5_25")]
    [InlineData("FinishLevelUp", "buildingHQ_4")]
    [InlineData("GoldBarracks", "barrackSquadOtter_1")]
    [InlineData("LevelUp", "buildingGoldVault_1")]
    [InlineData("Overload", "buildingBoostGuard_3")]
    [InlineData("Prestige", "squad0001_5_25")]
    [InlineData("PvPBuyShield", "attributePVPUnlock_1", 0)]
    [InlineData("PvPFindEnemy", "attributePVPUnlock_1")]
    [InlineData("SellTree", "attributeSkAim_2", 1)]
    [InlineData("SpinBuildBuff", "buildingBoostGuard_3")]
    [InlineData("Transmute", "squad0001_3_15")]
    [InlineData("UncoverArch", "buildingSearchPlane_2", 7, 4)]
    public void Nothing_is_had_without_its_price(string command, string owned, params int[] ints)
    {
        var id = player.Owns(owned);
        player.Edit(profile =>
        {
            var card = profile.Find(id)!;
            card.Buffs = [0];
            card.LevelUpTime = command == "FinishLevelUp" ? new ServerTime(profile.Now.AddDays(1)) : null;
            foreach (var goods in profile.Context.Cards(CardTypes.Commodity))
                goods.Value = 0;
        });

        Assert.Equal(Refusals.CannotPay, player.Send(command, ints: ints, ids: [id]).Refusal);
    }

    [Theory]
    [InlineData("LevelUp", "attributeTroopRunner_2", 1)]
    [InlineData("Prestige", "squad0001_5_25")]
    [InlineData("Transmute", "squad0001_3_15")]
    public void A_card_that_is_being_upgraded_is_left_alone(string command, string owned, params int[] ints)
    {
        player.Holds("Gem:9999", "MedalBlue:9999", "Elixir:9999");
        player.Owns("buildingBootCamp_5");
        var id = player.Owns(owned);
        player.Edit(profile => profile.Find(id)!.LevelUpTime = new ServerTime(profile.Now.AddDays(1)));

        Assert.Equal(Refusals.Running, player.Send(command, ints: ints, ids: [id]).Refusal);
    }

    [Theory]
    [InlineData("FreeAttackBoost", "commodityAttackBstT")]
    [InlineData("FreePvPSpin", "commodityPvPSpinT")]
    [InlineData("FreeSpeedup", "commodityQuickBuildT")]
    public void The_clips_of_a_day_run_out_and_come_back(string command, string timer)
    {
        var hq = player.Card("buildingHQ_1").IID;
        player.Edit(profile =>
        {
            profile.Find(hq)!.LevelUpTime = new ServerTime(profile.Now.AddDays(9));
            while (profile.UseClip(timer))
            {
            }
        });

        Assert.Equal(Refusals.NoClips, player.Send(command, ids: [hq]).Refusal);
        player.Waits(TimeSpan.SecondsPerDay);
        Assert.Null(player.Send(command, ids: [hq]).Refusal);
    }
}
