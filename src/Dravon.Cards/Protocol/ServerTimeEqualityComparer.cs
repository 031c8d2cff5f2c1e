namespace Dravon.Cards;

/// <summary>Lets times serve as keys: two within the same second are equal.</summary>
public sealed class ServerTimeEqualityComparer : IEqualityComparer<ServerTime>
{
    public bool Equals(ServerTime? x, ServerTime? y) => Second(x) == Second(y);

    public int GetHashCode(ServerTime x) => Second(x).GetHashCode();

    static long? Second(ServerTime? time) => time?.Time.Ticks / TimeSpan.TicksPerSecond;
}
