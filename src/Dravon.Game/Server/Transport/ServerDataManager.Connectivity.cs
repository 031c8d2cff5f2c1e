using System.Security.Cryptography;

namespace Dravon;

public sealed partial class ServerDataManager
{
    public enum MetaConnectivity
    {
        /// <summary>No probe has ended since the last reset.</summary>
        Undefined,
        Unreachable,

        /// <summary>Somebody answers, but not our server.</summary>
        Wrong,
        OK,
    }

    const double SlowestProbeSeconds = 60;

    static readonly TimeSpan ProbeInterval = TimeSpan.FromSeconds(30), LongestNap = TimeSpan.FromSeconds(1);

    DateTime testConnectivityTimer;

    /// <summary>When the steady clock began, by the calendar of the last probe.</summary>
    DateTime calendarStart;

    /// <summary>What the last probe found.</summary>
    public MetaConnectivity Connectivity { get; private set; }

    /// <summary>
    /// Seconds. Only a probe that is faster than this sets the server clock, since it is the more exact.
    /// </summary>
    public double MetaConnectivityBestTime { get; private set; } = SlowestProbeSeconds;

    /// <summary>The profile's invite id, which probes carry along.</summary>
    [Runtime]
    public string? TestConnectionID { get; set; }

    /// <summary>Forgets what is known of the connection; the next step probes it.</summary>
    public void RetryConnectivity()
    {
        Connectivity = MetaConnectivity.Undefined;
        testConnectivityTimer = Clock.UtcNow - ProbeInterval;
        MetaConnectivityBestTime = SlowestProbeSeconds;

        // One that was started again has moved, if its port was taken meanwhile.
        (serverURL, cipher) = Access is { Value: var access } ? (access.Url, new ClientCipher(access)) : ("", null);
    }

    public void RetryTimeSync(int diff) => MetaConnectivityBestTime = diff;

    static string Excerpt(string text) => text[..Math.Min(text.Length, 200)];

    void TestConnectivity()
    {
        // Either way round: a device clock that was put back must not hold up the probes.
        if ((Clock.UtcNow - testConnectivityTimer).Duration() < ProbeInterval)
            return;

        testConnectivityTimer = Clock.UtcNow;

        // The steady clock stands still while the machine sleeps, and the server may heed a calendar that somebody has set.
        var start = Clock.UtcNow.AddSeconds(-Clock.Real);
        if ((start - calendarStart).Duration() > LongestNap)
            (calendarStart, MetaConnectivityBestTime) = (start, SlowestProbeSeconds);

        Run(ITestConnectivity());
    }

    Steps ITestConnectivity()
    {
        // The number only defeats caches. It is not drawn from the game's chance, which tests want to repeat.
        var unique = RandomNumberGenerator.GetInt32(int.MaxValue);
        // Not by the calendar: one that is set back meanwhile would make this the fastest probe of all.
        var start = Clock.Real;
        using var call = WebCall.Get($"{serverURL}TC2/?P={unique}?W={TestConnectionID}");
        while (!call.Done && Clock.Real - start <= RequestTimeout.TotalSeconds)
            yield return Wait.Frame;

        if (!call.Done)
            Log.Warn($"iTestConnectivity timeout : start:{start} end:{Clock.Real}");

        if (!HasBody(call))
        {
            Log.Warn($"iTestConnectivity Unreachable : {Describe(call)}");
            Connectivity = MetaConnectivity.Unreachable;
        }
        else if (call.Text.Split('|') is [var marker, var tenths] && marker == Access?.Value.Marker)
        {
            Connectivity = MetaConnectivity.OK;
            SyncTime(tenths, TimeSpan.FromSeconds(Clock.Real - start));
        }
        else
        {
            Log.Warn($"iTestConnectivity Wrong {Excerpt(call.Text)}");
            Connectivity = MetaConnectivity.Wrong;
        }
    }

    void SyncTime(string tenths, TimeSpan duration)
    {
        if (duration.TotalSeconds >= MetaConnectivityBestTime)
            return;

        MetaConnectivityBestTime = duration.TotalSeconds;
        if (ServerTime.TryParse(tenths + "00000000", out var time))
            ProfileManager.Instance.SetServerTime(time.Time - duration / 2);
    }
}
