namespace Dravon.Server;

/// <summary>Shortens a running level-up as the reward for a clip.</summary>
sealed class FreeSpeedup : CardCommand
{
    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        if (card.LevelUpTime is not { } end)
            return null;
        if (!profile.UseClip(Commodities.SpeedUpClip))
            return Refusals.NoClips;

        profile.MoveUpgradeEnd(card, end.Time.AddSeconds(-profile.Data.Tunables.AdvertTimeReduction));
        return null;
    }
}
