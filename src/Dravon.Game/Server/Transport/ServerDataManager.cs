using System.Text.Json;

namespace Dravon;

/// <summary>The one channel to the game server: it sends the queued commands strictly one at a time.</summary>
/// <remarks>
/// It does nothing before <see cref="Initialise"/>. Like everything in the client it belongs to the main thread, so its
/// queues need no locks.
/// </remarks>
public sealed partial class ServerDataManager : MonoSingletonAuto<ServerDataManager>
{
    /// <summary>
    /// Called once when all lines of a command's reply are handled. A graceful refusal is no error here.
    /// </summary>
    public delegate void ServerResponseDel(bool error);

    /// <summary>Gets the line with a command's own answer.</summary>
    public delegate void ProfileResponseDel(JsonElement line);

    public delegate void ServerResponseDataFile(string text);

    /// <summary>A command could not be brought to the server. It is back at the front of the queue.</summary>
    public delegate void ServerResponseNetworkError(ServerErrorType errorType);

    static readonly TimeSpan RequestTimeout = TimeSpan.FromSeconds(30), QuitTimeout = TimeSpan.FromSeconds(2);

    readonly List<MetaRequest> requestQueue = [];
    ClientCipher? cipher;
    string serverURL = "";

    /// <summary>The address of the command in flight; empty while there is none.</summary>
    string iRequestURL = "";

    byte[]? iRequestData;
    WebCall? lastCall;
    bool lastWasQuick;
    int sndMsgNonce, recMsgNonce;
    ServerResponseNetworkError? networkErrorDel;

    /// <summary>
    /// Address and keys of the server. The program sets it. It is read at each boot, when the server is up, and at each
    /// further attempt to reach it.
    /// </summary>
    public static Lazy<ServerAccess>? Access { get; set; }

    /// <summary>The start of the game's own server. Until it has ended, asking for <see cref="Access"/> blocks.</summary>
    public static Task? ServerStart { get; set; }

    /// <summary>On a set clock nothing is gained by stepping on meanwhile, and the count of steps would vary.</summary>
    public static bool ServerIsStarting() => ServerStart is { IsCompleted: false } && !Clock.IsSet;

    public MetaServers MetaServer { get; private set; }

    /// <summary>The commands that wait, and the one in flight.</summary>
    public int RequestsInQueue => requestQueue.Count + (LastRequestCleared ? 0 : 1);

    public int DebugQueueSize => requestQueue.Count;

    public bool LastRequestCleared => iRequestURL.Length == 0;

    bool FoundNobody => Connectivity is MetaConnectivity.Wrong or MetaConnectivity.Unreachable;

    public bool SafeToSend => LastRequestCleared && !ServerErrorFatal && Connectivity != MetaConnectivity.Undefined;

    /// <summary>
    /// Begins anew. Commands that are queued or in flight are dropped, and their callbacks never hear of it.
    /// </summary>
    public void Initialise()
    {
        StopAll(); // a late reply must not be taken for one of the new session
        requestQueue.Clear();
        responseQueue.Clear();
        iRequestURL = "";
        RetryConnectivity();
        ClearServerError();
    }

    public void SetServer(MetaServers s)
    {
        MetaServer = s;
        UIDFileExt = "ExternalProduction5";
        uIDPath = Path.Combine(Files.Data, $"VUX_{UIDFileExt}_UID.json");
    }

    public void RegisterNetworkErrorDel(ServerResponseNetworkError del) => networkErrorDel = del;

    public void AddMessage(
        string type, CardMessageRequest cm, ServerResponseDel? del, ProfileResponseDel? del2 = null) =>
        Enqueue(type, cm, quick: false, del, del2);

    public void AddMessageQuick(
        string type, CardMessageRequest cm, ServerResponseDel? del, ProfileResponseDel? del2 = null) =>
        Enqueue(type, cm, quick: true, del, del2);

    /// <summary>
    /// After a failed sending: the command goes out again, with its old nonce, once a probe has answered.
    /// </summary>
    public void RetryLastRequest()
    {
        RetryConnectivity();
        iRequestURL = "";
        RollBackNonce();
    }

    /// <summary>After a failed sending: gives the command up. Nothing more is sent until the next boot.</summary>
    /// <returns>False if no command was waiting.</returns>
    public bool FailLastRequest()
    {
        if (requestQueue is not [var request, ..])
            return false;

        requestQueue.RemoveAt(0);
        SetServerError(ServerErrorType.UserCancel, "");
        ClientDelegateResponse(request.Handler, error: true);
        return true;
    }

    public void SetMsgNonce(int value) => sndMsgNonce = recMsgNonce = value;

    /// <summary>Counts a reply, and tells whether the server counts the same.</summary>
    public bool CheckRecMsgNonce(int msgNonce) => ++recMsgNonce == msgNonce;

    public void RollBackNonce() => sndMsgNonce--;

    public void IgnoreNonce()
    {
        sndMsgNonce--;
        recMsgNonce--;
    }

    /// <summary>For debugging: a plain request beside the queue, without envelope. Its result is dropped.</summary>
    public Routine SendRawMessage(string message) => Run(SendRaw(message));

    protected override void OnStep()
    {
        if (cipher == null)
            return;

        TestConnectivity();
        if (SafeToSend)
            SendMessageQueue();
        HandleReceivedMessages();
        if (ServerErrorFatal && GameFlowController.ForceRestart)
            FailRequests();
    }

    /// <summary>
    /// What the player did in the last moment still reaches the server. No step follows, so no callback hears of it.
    /// </summary>
    protected override void OnAppQuit()
    {
        base.OnAppQuit();
        if (cipher == null || ServerErrorFatal || (!LastRequestCleared && !AwaitReply(lastCall)))
            return;

        foreach (var request in requestQueue)
        {
            Seal(request);
            using var call = StartCall();
            if (!AwaitReply(call))
                return;
        }
    }

    /// <summary>Reads of the reply only whether it has used up its nonce, which the next command must know.</summary>
    bool AwaitReply(WebCall? call)
    {
        if (call == null || !SpinWait.SpinUntil(() => call.Done, QuitTimeout) || !HasBody(call)
            || cipher!.Open(call.Bytes, out _) is not { } lines)
            return false;

        if (lastWasQuick || !lines.EnumerateArray().Any(line => line.Kind == MetaMessageResponseID.ResponseOpen))
            RollBackNonce();
        return true;
    }

    static bool HasBody(WebCall call) => call is { Done: true, Error: null, Bytes.Length: > 0 };

    static WebCall CallFor(string url, byte[]? data) =>
        data == null ? WebCall.Get(url) : WebCall.Post(url, new WebPart("HB", data, "HB.dat"));

    static string Describe(WebCall call) => $"isDone:{call.Done} wwwError:{call.Error} length:{call.Bytes.Length}";

    /// <summary>Nothing more is sent before the next boot, which must not be held up by those who wait for a reply.</summary>
    void FailRequests()
    {
        for (var waiting = requestQueue.Count; waiting > 0; waiting--)
            FailLastRequest();
    }

    void Enqueue(
        string type, CardMessageRequest cm, bool quick, ServerResponseDel? del, ProfileResponseDel? del2) =>
        requestQueue.Add(new(type, Json.Write(cm), quick, del, del2, ProfileManager.Instance.TakeRevealMark()));

    void SendMessageQueue()
    {
        if (requestQueue is not [var request, ..])
            return;

        requestQueue.RemoveAt(0);
        SendRequest(request);
    }

    void SendRequest(MetaRequest message)
    {
        Seal(message);
        Run(ISendRequest(message));
    }

    void Seal(MetaRequest message)
    {
        (var path, iRequestData) = cipher!.Seal(message.Type, PatchNonce(message.CardMessage, message));
        (iRequestURL, lastWasQuick) = (serverURL + path, message.Quick);
    }

    WebCall StartCall() => lastCall = CallFor(iRequestURL, iRequestData);

    string PatchNonce(string msg, MetaRequest message)
    {
        const string Unset = CardMessageRequest.UnsetText;
        var time = ServerTime.Tenths(ProfileManager.Instance.GetServerTime());
        return msg
            .Replace("\"nonce\":" + Unset, $"\"nonce\":{sndMsgNonce++}")
            .Replace("\"retry\":" + Unset, $"\"retry\":{message.Retry}")
            .Replace("\"time\":" + Unset, $"\"time\":{time}");
    }

    Steps ISendRequest(MetaRequest request)
    {
        // What the last probe found can be half a minute old, and the server back since.
        if (FoundNobody)
        {
            lastCall = null;
            yield return Run(ITestConnectivity());
        }

        if (FoundNobody)
        {
            var error = Connectivity == MetaConnectivity.Wrong ? ServerErrorType.Portal : ServerErrorType.NoConnection;
            Log.Error($"Network error: {error}");
            GiveBack(request, error);
            yield break;
        }

        // Not by the steady clock: on some systems it moves while the machine sleeps, and the server with it.
        using var call = StartCall();
        var start = Clock.UnscaledNow;
        while (!call.Done && Clock.UnscaledNow - start <= RequestTimeout.TotalSeconds)
            yield return Wait.Frame;

        if (!call.Done)
            Log.Error($"Network error timeout : start:{start} end:{Clock.UnscaledNow}");

        var answered = HasBody(call);
        if (answered && AddResponse(call.Bytes, request.Quick, request.Handler, request.Handler2, request.Reveals))
            yield break;

        while (!answered && Clock.UnscaledNow - start <= RequestTimeout.TotalSeconds)
            yield return Wait.Frame;

        // Without the query: it holds the sealed command, which is good for a login if somebody repeats it.
        Log.Error($"Network error sending : {serverURL}{request.Type}/");
        Log.Error(
            answered ? $"Network error response : {Excerpt(call.Text)}" : $"Network error sending : {Describe(call)}");
        GiveBack(request, ServerErrorType.NetworkError);
    }

    /// <summary>
    /// The command stays "in flight", which blocks the queue until the player has chosen to retry or restart.
    /// </summary>
    void GiveBack(MetaRequest request, ServerErrorType error)
    {
        lastCall = null;
        ReinsertRequest(request);
        networkErrorDel?.Invoke(error);
    }

    void ReinsertRequest(MetaRequest request)
    {
        request.Retry++;
        requestQueue.Insert(0, request);
    }

    Steps SendRaw(string message)
    {
        const int MostPolls = 51;
        using var call = WebCall.Get(serverURL + message);
        for (var polls = 0; polls < MostPolls && !call.Done; polls++)
            yield return Wait.RealSeconds(0.1f);
    }
}
