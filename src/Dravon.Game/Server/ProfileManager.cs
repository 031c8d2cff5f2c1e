using System.Security.Cryptography;

namespace Dravon;

/// <summary>The device's copy of the profile that the server owns, and the commands that change it.</summary>
/// <remarks>
/// Replies fill it (Replies); a boot empties it and logs in (Boot, Login). Each command is one method, in a file named
/// after its family; it returns at once, and its callback runs when the reply has been applied.
/// </remarks>
public sealed partial class ProfileManager : MonoSingletonAuto<ProfileManager>
{
    public const string ClientVersion = "G_WW4301";

    static readonly MetaID EmptyID = new("");

    MetaID profileID = EmptyID, analID = EmptyID, sessionID = EmptyID, profileSecret = EmptyID;

    /// <summary>Tells the commands of this boot from those of an earlier one, also before there is a session.</summary>
    string? sessionRandom;

    Profile profile = new();
    List<MetaCard> cards = [];
    int cardsVersion;

    DateTime serverTime;

    /// <summary>When that was so, by <see cref="Clock.Real"/>.</summary>
    double localTime;

    /// <summary>
    /// Rises with every change of the cards. Who shows or caches something made from them compares it each step.
    /// </summary>
    public static int CardsVersion => ValidInstance ? Instance.cardsVersion : 0;

    /// <summary>Who changes owned cards on the device assigns anything to this.</summary>
    public bool CardsDirty
    {
        set => cardsVersion++;
    }

    static ServerDataManager Transport => ServerDataManager.Instance;

    public static MetaCard? FindIntIDInList(IReadOnlyList<MetaCard> cards, MetaID? internalID)
    {
        for (var i = 0; i < cards.Count; i++)
        {
            if (cards[i].IID == internalID)
                return cards[i];
        }

        return null;
    }

    public static string CreateTweakFileName() => $"Tweak{ClientVersion}.JSON";

    /// <summary>The list itself, in the server's order. Callers must not change it.</summary>
    public List<MetaCard> GetCards() => cards;

    public MetaID GetUID() => profileID;

    /// <summary>The id under which others see this player.</summary>
    public MetaID GetAnalID() => analID;

    /// <summary>In UTC. Before the first synchronisation it is the device's time.</summary>
    /// <remarks>
    /// It is counted on by the steady clock: whoever sets the device's calendar would end upgrades and sales that the
    /// server has not ended.
    /// </remarks>
    public DateTime GetServerTime() =>
        serverTime == default ? Clock.UtcNow : serverTime.AddSeconds(Clock.Real - localTime);

    public void SetServerTime(DateTime time) => (serverTime, localTime) = (time, Clock.Real);

    /// <summary>While this is false, commands that can wait are left out.</summary>
    public bool SafeToRequest() => CurrentLogInStatus == LogInStatus.Ended && !Transport.ServerErrorFatal;

    public void SetServer() => Transport.SetServer(MetaServers.GAEExternalProduction);

    /// <summary>Forgets session, profile and cards, and empties the transport. Every boot begins with it.</summary>
    public void ClearCards()
    {
        profileID = sessionID = profileSecret = EmptyID;
        profile = new Profile();
        cards = [];
        BeginChanges();
        ClearRecords();
        ProfilePermutation = (int)ProfilePermutationEnum.Unknown;
        sessionRandom = RandomNumberGenerator.GetInt32(10_001).ToString();
        Transport.Initialise();
        SetServer();
    }

    public void FillCardMessageRequest(CardMessageRequest request)
    {
        request.SessionID = sessionID.Valid ? sessionID.ID : profileID.Valid ? profileID.ID : "NewUser";
        request.SessionRandom = sessionRandom;
    }

    protected override void OnCreate()
    {
        SetLoginHandler();
        RegisterGameBootFiles();
    }

    protected override void OnStep()
    {
        switch (CurrentLogInStatus)
        {
            case LogInStatus.Stopped:
                CurrentLogInStatus = LogInStatus.InProgress;
                break;
            case LogInStatus.Complete:
                CurrentLogInStatus = LogInStatus.Ended;
                break;
            case LogInStatus.Ended:
                CheckUpgradeCards();
                break;
            case LogInStatus.ReportFailed:
                CurrentLogInStatus = LogInStatus.Failed;
                break;
        }
    }

    /// <summary>A command whose name ends in "Q" is quick: it leaves the nonces as they were.</summary>
    static void Send(
        string command, CardMessageRequest body, ServerResponseDel? del,
        ServerDataManager.ProfileResponseDel? answer = null)
    {
        if (command.EndsWith('Q'))
            Transport.AddMessageQuick(command, body, del, answer);
        else
            Transport.AddMessage(command, body, del, answer);
    }

    static void Send(string command, ServerResponseDel? del, ServerDataManager.ProfileResponseDel? answer = null) =>
        Send(command, new CardMessageEmpty(), del, answer);

    /// <summary>A callback that does something of ours after a success, before the caller hears of it.</summary>
    static ServerResponseDel OnSuccess(Action own, ServerResponseDel? del) => error =>
    {
        if (!error && Transport.GetErrorType() != ServerErrorType.GracefulFail)
            own();
        del?.Invoke(error);
    };

    static int Flag(bool value) => value ? 1 : 0;

    /// <summary>
    /// Ends the upgrades whose time has come. The server does the same by itself, so nothing is sent.
    /// </summary>
    void CheckUpgradeCards()
    {
        var now = GetServerTime();
        foreach (var card in cards)
        {
            if (!LevelUpRule.IsDue(card, now))
                continue;

            cardsVersion++;
            LevelUpRule.Complete(card, CardDefinitionManager.Instance.Catalog);
        }
    }
}
