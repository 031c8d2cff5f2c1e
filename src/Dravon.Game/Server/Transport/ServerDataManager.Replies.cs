using System.Text.Json;

namespace Dravon;

public sealed partial class ServerDataManager
{
    public enum ServerErrorType
    {
        None,
        NetworkError,
        ServerRefused,
        TimeOut,
        UserCancel,
        MultipleActiveLogIns,
        ForcedUpdate,
        MalformedData,
        ServerMaintenance,
        KickedFromCartel,
        DataUpdate,
        ProfileError4,
        ProfileError5,
        ProfileError7,
        AppStoreError,
        ChatRoomDeleted,
        ProfileBlocked,
        DeviceUnsupported,
        NoConnection,
        Portal,
        GracefulFail,
        BeingAttacked,
    }

    static readonly Dictionary<string, ServerErrorType> ErrorStringToType = BuildErrorMaps();

    readonly Queue<MetaResponse> responseQueue = [];
    ServerErrorType serverErrorType;
    string serverErrorMessage = "";

    /// <summary>An error stops all sending until the next boot.</summary>
    public bool ServerErrorFatal => serverErrorType is not (ServerErrorType.None or ServerErrorType.GracefulFail);

    public static ServerErrorType MapErrorMessageToType(string text) =>
        ErrorStringToType.GetValueOrDefault(text, ServerErrorType.ServerRefused);

    /// <summary>A graceful refusal can be read here only while the command's callback runs.</summary>
    public ServerErrorType GetErrorType() => serverErrorType;

    public string GetErrorString() => serverErrorMessage;

    public void SetServerError(ServerErrorType type, string message) =>
        (serverErrorType, serverErrorMessage) = (type, message);

    public void ClearServerError() => SetServerError(ServerErrorType.None, "");

    /// <param name="text">"name" or "name:message".</param>
    /// <returns>False for a graceful refusal.</returns>
    public bool HandleResponseError(string text)
    {
        var parts = text.Split(':', 2);
        SetServerError(MapErrorMessageToType(parts[0]), parts[^1]);
        return ServerErrorFatal;
    }

    /// <returns>False if the body is no sound reply.</returns>
    internal bool AddResponse(
        byte[] body, bool quick, ServerResponseDel? handler, ProfileResponseDel? handler2, bool reveals = false)
    {
        if (cipher!.Open(body, out var problem) is not { } lines)
        {
            Log.Warn(problem);
            return false;
        }

        responseQueue.Enqueue(new MetaResponse(body, quick, handler, handler2, lines, reveals));
        return true;
    }

    internal void HandleReceivedMessages()
    {
        while (responseQueue.TryDequeue(out var response))
        {
            HandleAMessage(response);
            iRequestURL = "";
        }
    }

    static Dictionary<string, ServerErrorType> BuildErrorMaps() => new()
    {
        ["Network error"] = ServerErrorType.NetworkError,
        ["Server refused"] = ServerErrorType.ServerRefused,
        ["Retry timeout"] = ServerErrorType.TimeOut,
        ["User cancel"] = ServerErrorType.UserCancel,
        ["Already logged in"] = ServerErrorType.MultipleActiveLogIns,
        ["Forced update"] = ServerErrorType.ForcedUpdate,
        ["Malformed data"] = ServerErrorType.MalformedData,
        ["Server maintenance"] = ServerErrorType.ServerMaintenance,
        ["Kicked from cartel"] = ServerErrorType.KickedFromCartel,
        ["Data update"] = ServerErrorType.DataUpdate,
        ["ProfileError4"] = ServerErrorType.ProfileError4,
        ["ProfileError5"] = ServerErrorType.ProfileError5,
        ["ProfileError7"] = ServerErrorType.ProfileError7,
        ["AppStoreError"] = ServerErrorType.AppStoreError,
        ["Room deleted"] = ServerErrorType.ChatRoomDeleted,
        ["Profile blocked"] = ServerErrorType.ProfileBlocked,
        ["Device unsupported"] = ServerErrorType.DeviceUnsupported,
        ["No connection"] = ServerErrorType.NoConnection,
        ["Possible portal"] = ServerErrorType.Portal,
        ["GracefulFail"] = ServerErrorType.GracefulFail,
        ["BeingAttacked"] = ServerErrorType.BeingAttacked,
    };

    /// <summary>A callback that throws must not leave the queue blocked or the nonces out of step.</summary>
    static void ClientDelegateResponse(ServerResponseDel? del, bool error)
    {
        try
        {
            del?.Invoke(error);
        }
        catch (Exception e)
        {
            Log.Error("The callback of a server command", e);
        }
    }

    void HandleAMessage(MetaResponse response)
    {
        var error = false;
        if (response.Reveals)
            ProfileManager.Instance.BeginChanges();
        try
        {
            foreach (var line in response.Data.EnumerateArray())
                error |= HandleLine(line, response.Handler2);
        }
        catch (Exception e)
        {
            FailOnData("A reply of the server", e);
            error = true;
        }

        ClientDelegateResponse(response.Handler, error);
        if (error)
            return;

        if (serverErrorType == ServerErrorType.GracefulFail)
        {
            RollBackNonce();
            ClearServerError();
        }
        else if (response.Quick)
        {
            IgnoreNonce();
        }
    }

    /// <returns>Whether the line is an error.</returns>
    bool HandleLine(JsonElement line, ProfileResponseDel? ownAnswer)
    {
        switch (line.Kind)
        {
            case MetaMessageResponseID.ResponseFinished:
                return false;
            case MetaMessageResponseID.ResponseError:
                return HandleResponseError(WireJson.Read<MetaUTF8String>(line.GetProperty("Str")));
            case MetaMessageResponseID.ResponseGeneric:
                ownAnswer?.Invoke(line);
                return false;
            default:
                ProfileManager.Instance.HandleMessages(line);
                return false;
        }
    }

    void FailOnData(string what, Exception failure)
    {
        Log.Error(what, failure);
        if (StorageException.From(failure, Files.Data) is { } trouble)
            SafeKeeping.Note(trouble);
        SetServerError(ServerErrorType.MalformedData, failure.Message);
    }

    /// <summary>A sound reply that waits for the next step.</summary>
    sealed record MetaResponse(
        byte[] ResponseMessage, bool Quick, ServerResponseDel? Handler, ProfileResponseDel? Handler2, JsonElement Data,
        bool Reveals);
}
