namespace Dravon.Server;

/// <summary>The machine's clock, except that no player's world is thrown back by days.</summary>
/// <remarks>
/// A machine may show a wrong year for an evening. All that was begun then would stand still until that year has come.
/// So the server goes on from there, in whole days, which keeps its midnights. Corrections of hours pass through.
/// </remarks>
sealed class Calendar(TimeProvider clock, Calendar.Record kept)
{
    static readonly TimeSpan LongestStandstill = TimeSpan.FromDays(1), Unwritten = TimeSpan.FromHours(1);

    /// <summary>What rounding to whole days may have added or left out.</summary>
    static readonly TimeSpan Rounding = LongestStandstill / 2;

    readonly Lock gate = new();
    (DateTime Latest, int DaysAhead) written = (kept.Latest, kept.DaysAhead);

    /// <summary>In UTC. Any thread may ask.</summary>
    public DateTime Now
    {
        get
        {
            lock (gate)
            {
                var machine = clock.GetUtcNow().UtcDateTime;
                if (kept.Latest - machine <= Rounding)
                    kept.DaysAhead = 0;
                else if (kept.Latest - machine.AddDays(kept.DaysAhead) > LongestStandstill)
                    kept.DaysAhead = (int)Math.Round((kept.Latest - machine).TotalDays);

                var now = machine.AddDays(kept.DaysAhead);
                kept.Latest = now > kept.Latest ? now : kept.Latest;
                return now;
            }
        }
    }

    /// <returns>What the next start must know; null if it knows enough.</returns>
    public Record? TakeNews()
    {
        if (kept.Latest - written.Latest < Unwritten && kept.DaysAhead == written.DaysAhead)
            return null;

        written = (kept.Latest, kept.DaysAhead);
        return kept;
    }

    /// <summary>Stored as JSON, so its members keep their names.</summary>
    public sealed class Record
    {
        public DateTime Latest;
        public int DaysAhead;
    }
}
