namespace Dravon;

/// <summary>What the shared records answer once "now" is known: the server's time as this client tracks it.</summary>
public static class ServerClockExtensions
{
    static DateTime Now => ProfileManager.Instance.GetServerTime();

    extension(ServerTime time)
    {
        /// <summary>Positive once the time has passed.</summary>
        public TimeSpan SpanFromServer() => Now - time.Time;

        /// <summary>Positive while the time lies ahead.</summary>
        public TimeSpan SpanToServer() => time.Time - Now;

        public TimeSpan AbsSpanFromServer() => time.SpanToServer().Duration();

        public bool IsInTheFuture() => time.Time > Now;

        /// <summary>The present moment counts as past.</summary>
        public bool IsInThePast() => !time.IsInTheFuture();
    }

    extension(MetaMessage message)
    {
        public bool HasExpired() => message.HasExpired(Now);
    }

    extension(MetaPlot plot)
    {
        public bool IsBuilding() => plot.IsBuilding(Now);

        public bool RewardAvailable() => plot.RewardAvailable(Now);
    }
}
