namespace Dravon;

/// <summary>
/// Stands in for a push service's client: it keeps the tags and hands out ids, and nothing leaves the machine.
/// </summary>
public sealed class PushClient : Script
{
    const string PlayerIdKey = "Push_PlayerID";

    readonly Dictionary<string, string> tags = [];
    Action<OpenedResult>? opened;

    /// <summary>Makes it behave as if the service could not be reached.</summary>
    public bool Fails { get; set; }

    public bool Started { get; private set; }

    public bool Registered { get; private set; }

    public string ProjectNumber { get; private set; } = "";

    public IReadOnlyDictionary<string, string> Tags => tags;

    public void Start(
        string appId, string projectNumber, IReadOnlyDictionary<string, bool> settings, Action<OpenedResult>? handler)
    {
        (Started, ProjectNumber, opened) = (appId.Length > 0, projectNumber, handler);
        if (settings.GetValueOrDefault("kOSSettingsAutoPrompt"))
            Register();
    }

    public void Register() => Registered = Started && !Fails;

    public void SendTag(string name, string value)
    {
        if (!Fails)
            tags[name] = value;
    }

    /// <summary>
    /// Answers in a later step, with the player's id and the push token; both are empty unless registered.
    /// </summary>
    public void IdsAvailable(Action<string, string> answer) => CallLater(
        () =>
        {
            if (Registered && !Prefs.Has(PlayerIdKey))
                Prefs.Set(PlayerIdKey, Guid.NewGuid().ToString());
            var id = Registered && !Fails ? Prefs.GetString(PlayerIdKey) : "";
            answer(id, id.Replace("-", ""));
        },
        0);

    /// <summary>As if the player had opened a notification.</summary>
    public void Open(OpenedResult notification) => opened?.Invoke(notification);

    /// <param name="Payload">Null for a notification that carried nothing.</param>
    public sealed record OpenedResult(Payload? Payload);

    public sealed record Payload(string Body, IReadOnlyDictionary<string, string>? AdditionalData = null);
}
