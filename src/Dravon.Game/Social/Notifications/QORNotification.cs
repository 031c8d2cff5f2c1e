namespace Dravon;

/// <summary>A notification that has come back to the running game.</summary>
/// <param name="ReceivedAtLaunch">It started or resumed the game.</param>
public sealed record QORNotification(
    QORNotification.Type PushType, bool ReceivedAtLaunch, Dictionary<string, string>? UserInfo)
{
    public enum Type { Local, Remote }

    public string Id => this["ID"] ?? "Unknown";

    public string? this[string key] => UserInfo?.GetValueOrDefault(key);

    public bool CanBeDispatched() => UserInfo != null && this["NO_DISPATCH"] != "1";

    public override string ToString()
    {
        var info = UserInfo == null ? "<none>" : string.Concat(UserInfo.Select(pair => $"<{pair.Key}={pair.Value}> "));
        return $"[QORNotification] ID={Id}; Type={PushType}; Launched={ReceivedAtLaunch}; userInfo={info}";
    }
}
