namespace Dravon.Cards;

/// <summary>How the player has done in one mission: in its present cycle, and in total.</summary>
public sealed class MetaMissionStat
{
    public string? Hash;

    /// <summary>The start of the cycle that the following counters belong to.</summary>
    public ServerTime? Cycle;

    public int Stage, Played, Won, Lost, KilledBoss, BossDamage;
    public int TotalPlayed, TotalWon, TotalLost, TotalKilledBoss, TotalBossDamage;

    /// <summary>
    /// Cartel members who helped; <see cref="ContributedCounts"/> has their shares in the same order.
    /// </summary>
    public MetaID[]? ContributedIDs;

    public int[]? ContributedCounts;

    /// <summary>Moves on to a stage, where all counters but the totals begin at 0.</summary>
    public void BeginStage(int stage)
    {
        Stage = stage;
        Played = Won = Lost = KilledBoss = BossDamage = 0;
        (ContributedIDs, ContributedCounts) = ([], []);
    }

    public override string ToString() =>
        $"""
        Hash : {Hash}
        Cycle : {Cycle}
        Stage : {Stage}
        Played : {Played}
        Won : {Won}
        Lost : {Lost}
        KilledBoss : {KilledBoss}
        BossDamage : {BossDamage}
        TotalPlayed : {TotalPlayed}
        TotalWon : {TotalWon}
        TotalLost : {TotalLost}
        TotalKilledBoss : {TotalKilledBoss}
        TotalBossDamage : {TotalBossDamage}
        """;
}
