namespace Dravon.Server;

/// <summary>The locked barges that won raids on captains send to the player's harbour.</summary>
public static class Barges
{
    /// <summary>Beside its gold a barge carries so much oil and, for a player who can store it, elixir.</summary>
    const float OilShare = 0.55f, ElixirShare = 0.2f;

    /// <returns>Null while all are taken.</returns>
    public static int? FreeDock(PlayerProfile profile) => Enumerable.Range(0, profile.Data.Tunables.BargeMax)
        .Except(profile.Cards.Where(card => card.FID.HasPrefix(MiscCards.BargePrefix)).Select(card => card.Value))
        .Cast<int?>()
        .FirstOrDefault();

    /// <param name="strength">Of the beaten captain.</param>
    public static void Send(int dock, int strength, PlayerProfile profile)
    {
        var (data, chance) = (profile.Data, profile.NewChance());
        var rating = chance.Weighted(data.Rules.BargeOdds);
        var gold = data.Rules.BargeGold[strength][rating];
        List<string> cargo = [$"{Commodities.Gold}:{gold}", $"{Commodities.Oil}:{(int)(gold * OilShare)}"];
        if (profile.Context.StorageCapacity(Commodities.Elixir) > 0)
            cargo.Add($"{Commodities.Elixir}:{(int)(gold * ElixirShare)}");

        // Drawn now, because the harbour tells the rarity of who is aboard.
        if (data.Rules.FindPack(data.Rules.BargePack[rating])?.Draw(data.Definitions, chance) is { } member)
            cargo.Add(member.FriendlyID);

        profile.Add(new MetaCard { FID = $"{MiscCards.BargePrefix}{rating}_0", Value = dock, Rewards = [.. cargo] });
    }
}
