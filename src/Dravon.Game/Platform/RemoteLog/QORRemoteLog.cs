using System.Net;
using System.Net.Sockets;

namespace Dravon;

/// <summary>
/// Sends the log of the players whom the server selects to a collector. Nobody is selected by default.
/// </summary>
public sealed partial class QORRemoteLog : MonoSingletonAuto<QORRemoteLog>
{
    /// <summary>The group of the lines that come from the game's own log.</summary>
    public const string ConsoleGroup = "VessaConsole";

    readonly Lock locker = new();
    readonly Queue<RemoteMessage> msgQueue = [];
    readonly int mainThreadId = Environment.CurrentManagedThreadId;

    RlogStaticParams rlogStaticParams = new();
    RlogDynamicParams rlogDynamicParams = new("", 1);
    RlogServicePapertrail? service;
    string? externalAdr;
    bool isInitialised;
    bool isConsoleCaptured;
    bool sending;
    volatile bool msgQueueUsed;

    [Flags]
    public enum RemoteFlags
    {
        None = 0,
        LogConsole = 1,
        LogInit = 2,
        LogIntIp = 4,
        LogExtIp = 8,

        /// <summary>A full queue drops its oldest line rather than the new one.</summary>
        LogQModeDumpOldest = 16,
    }

    public bool IsEnabled { get; private set; }

    /// <summary>The address from which this machine would send.</summary>
    public IPEndPoint InternalAdr => field ??= FindInternalAdr();

    RlogServicePapertrail Service => service ??= new RlogServicePapertrail(
        rlogStaticParams.RlogIp ?? "",
        rlogStaticParams.RlogPort,
        $"{Hardware.BuildTarget}.{QORAnalyticsManager.BundleIdentifier}");

    /// <summary>Takes the settings that hold for all players. Only the first call counts.</summary>
    public Steps InitStatic(RlogStaticParams parameters)
    {
        if (isInitialised)
            yield break;

        rlogStaticParams = parameters;
        if (Has(RemoteFlags.LogExtIp))
            yield return Wait.For(ExternalAdr());
        isInitialised = true;
    }

    /// <summary>Decides whether this player is logged.</summary>
    public Steps InitDynamic(RlogDynamicParams parameters)
    {
        if (!isInitialised)
            yield return Wait.EndOfFrame;

        rlogDynamicParams = parameters;
        IsEnabled = rlogStaticParams.RlogIds?.Contains(parameters.RlogInviteId) == true
            || parameters.RlogRandom < rlogStaticParams.RlogThreshold;
        if (!IsEnabled)
        {
            UnhookConsole();
            yield break;
        }

        if (Has(RemoteFlags.LogConsole))
            HookConsole();
        if (Has(RemoteFlags.LogInit))
        {
            var local = Has(RemoteFlags.LogIntIp) ? InternalAdr : null;
            Log($"RemoteLog i:{local} e:{(Has(RemoteFlags.LogExtIp) ? externalAdr : null)}", LogKind.Info, "Init");
        }
    }

    /// <summary>Asks the test addresses in turn for this machine's public address.</summary>
    public Steps ExternalAdr()
    {
        foreach (var address in rlogStaticParams.RlogTestAdrs ?? [])
        {
            if (externalAdr != null)
                break;

            using var call = WebCall.Get(address);
            yield return call;
            if (call.Error == null && call.Text.Length > 0)
                externalAdr = call.Text;
        }

        externalAdr ??= "";
    }

    /// <summary>Filters a line and sends it now. Main thread only.</summary>
    public void Log(string msgData, LogKind msgType, string msgGroup)
    {
        // The report of a failed send comes back through the hook, and must not be sent in turn.
        if (!IsEnabled || sending || !PassesFilters(msgData))
            return;

        sending = true;
        try
        {
            Service.SvcLog(msgData, msgType, msgGroup, rlogDynamicParams.RlogInviteId);
        }
        catch (Exception e) when (e is SocketException or ArgumentException)
        {
            Util.Log.Error("A line did not reach the remote log", e);
        }
        finally
        {
            sending = false;
        }
    }

    public void LogThreadSafe(string msgData, LogKind msgType, string msgGroup)
    {
        if (Environment.CurrentManagedThreadId == mainThreadId)
            Log(msgData, msgType, msgGroup);
        else
            LogToQueue(msgData, msgType, msgGroup);
    }

    /// <summary>Keeps a line for the main thread. Any thread may call it.</summary>
    public void LogToQueue(string msgData, LogKind msgType, string msgGroup)
    {
        if (!IsEnabled)
            return;

        lock (locker)
        {
            if (msgQueue.Count >= rlogStaticParams.RlogQSize
                && !(Has(RemoteFlags.LogQModeDumpOldest) && msgQueue.TryDequeue(out _)))
                return;

            msgQueue.Enqueue(new RemoteMessage(msgData, msgType, msgGroup));
            msgQueueUsed = true;
        }
    }

    public void HookConsole()
    {
        if (isConsoleCaptured)
            return;

        isConsoleCaptured = true;
        Util.Log.Line += HandleLogMainThread;
        Util.Log.OtherThreadLine += HandleLogAnyThread;
    }

    public void UnhookConsole()
    {
        isConsoleCaptured = false;
        Util.Log.Line -= HandleLogMainThread;
        Util.Log.OtherThreadLine -= HandleLogAnyThread;
    }

    protected override void OnStep()
    {
        for (var i = 0; msgQueueUsed && i < rlogStaticParams.RlogQDrain; i++)
        {
            RemoteMessage message;
            lock (locker)
            {
                message = msgQueue.Dequeue();
                msgQueueUsed = msgQueue.Count > 0;
            }

            Log(message.MsgData, message.MsgType, message.MsgGroup);
        }
    }

    protected override void OnDisabled()
    {
        UnhookConsole();
        service?.Close();
        service = null;
    }

    static IPEndPoint FindInternalAdr()
    {
        try
        {
            // Connecting a datagram socket sends nothing: it only makes the system choose a way out.
            using var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
            socket.Connect(IPAddress.Parse("10.0.2.4"), 65530);
            return (IPEndPoint)socket.LocalEndPoint!;
        }
        catch (SocketException)
        {
            return new IPEndPoint(IPAddress.Any, 0);
        }
    }

    bool Has(RemoteFlags flag) => (rlogStaticParams.RlogFlags & (int)flag) != 0;

    bool PassesFilters(string line)
    {
        var (include, exclude) = (rlogStaticParams.RlogInclude ?? [], rlogStaticParams.RlogExclude ?? []);
        return (include.Count == 0 || include.Any(IsInLine)) && !exclude.Any(IsInLine);

        bool IsInLine(string? word) => word != null && line.Contains(word);
    }

    void HandleLogMainThread(string logString, string stackTrace, LogKind type) => Log(logString, type, ConsoleGroup);

    void HandleLogAnyThread(string logString, string stackTrace, LogKind type) =>
        LogThreadSafe(logString, type, ConsoleGroup);

    /// <summary>The tunables of the remote log.</summary>
    public sealed record RlogStaticParams
    {
        public string? RlogIp { get; init; }

        public int RlogPort { get; init; }

        /// <summary>Invite ids of the players who are always logged.</summary>
        public IReadOnlyList<string>? RlogIds { get; init; }

        /// <summary>The share of the other players who are.</summary>
        public float RlogThreshold { get; init; }

        public IReadOnlyList<string>? RlogInclude { get; init; }

        public IReadOnlyList<string>? RlogExclude { get; init; }

        public int RlogFlags { get; init; }

        /// <summary>How many lines of other threads may wait, and how many of them are sent in a step.</summary>
        public int RlogQSize { get; init; }

        public int RlogQDrain { get; init; }

        public IReadOnlyList<string>? RlogTestAdrs { get; init; }

        public static RlogStaticParams From(MetaConsts tunables) => new()
        {
            RlogIp = tunables.RlogIp,
            RlogPort = tunables.RlogPort,
            RlogIds = tunables.RlogIds,
            RlogThreshold = tunables.RlogThreshold,
            RlogInclude = tunables.RlogInclude,
            RlogExclude = tunables.RlogExclude,
            RlogFlags = tunables.RlogFlags,
            RlogQSize = tunables.RlogQSize,
            RlogQDrain = tunables.RlogQDrain,
            RlogTestAdrs = tunables.RlogTestAdrs,
        };
    }

    public sealed record RlogDynamicParams(string RlogInviteId, float RlogRandom);

    readonly record struct RemoteMessage(string MsgData, LogKind MsgType, string MsgGroup);
}
