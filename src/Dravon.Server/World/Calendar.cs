namespace Dravon.Server;

/// <summary>The machine's clock, except that no player's world is thrown back by days.</summary>
/// <remarks>
/// A machine may show a wrong year for an evening. All that was begun then would stand still until that year has come.
/// So the server goes on from there, in whole days, which keeps its midnights. Corrections of hours pass through.
/// </remarks>
sealed class Calendar(TimeProvider clock, Calendar.Record kept)
{
    /// <summary>What rounding to whole days may add or leave out. A clock that lies further back is wrong.</summary>
    static readonly TimeSpan Rounding = TimeSpan.FromHours(12);

    static readonly TimeSpan Unwritten = TimeSpan.FromHours(1);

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
                var behind = kept.Latest - machine;

                // Near the latest moment, it has been set right. If it lacked a single day it must reach that moment:
                // the player may just have been away.
                if (behind <= (kept.DaysAhead > 1 ? Rounding : TimeSpan.Zero))
                    kept.DaysAhead = 0;
                else if (behind - TimeSpan.FromDays(kept.DaysAhead) > Rounding)
                    kept.DaysAhead = (int)Math.Round(behind.TotalDays);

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
