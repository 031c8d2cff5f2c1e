namespace Dravon;

/// <summary>The search for another player's base, from the first look at it until the attack ends.</summary>
public sealed partial class PVPManager : ResourceControllerAuto<PVPManager>
{
    /// <summary>By <see cref="Clock.Real"/>, which setting the machine's clock does not move.</summary>
    double pvpAttackTimeStart;

    /// <summary>Null while no session is open.</summary>
    public PVPSessionContext? PVPSessionContext { get; private set; }

    public bool PVPSessionOpen => PVPSessionContext != null;

    public bool PVPSessionValid =>
        PVPSessionContext is { IslandCards: not null, ProfilePeek: not null, MissionDecks: not null };

    /// <summary>The next search takes the profile that is loaded, as for a revenge.</summary>
    public bool AlreadyHaveEnemy { get; set; }

    public bool FailedToFindEnemy { get; private set; }

    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public void OnAppBoot()
    {
        ResetHeartbeat();
        ClosePVPSession();
    }

    public void OpenPVPSession(ServerResponseDel del)
    {
        MissionManager.Instance.ClearMissionInstance();
        (AlreadyHaveEnemy, PVPSessionContext) = (false, new());
        del(false);
    }

    public void ClosePVPSession() => PVPSessionContext = null;

    public void ClearErrors() => FailedToFindEnemy = false;

    /// <summary>Without a session there is no error and no enemy either: ask <see cref="PVPSessionValid"/>.</summary>
    public void NewPVPEnemy(ServerResponseDel del) => StartCoroutine(NewPVPEnemy_Async(del));

    public void StartPVPAttackTimer(int offsetSeconds) => pvpAttackTimeStart = Clock.Real + offsetSeconds;

    public float GetPVPRemainingAttackTime() =>
        (float)Math.Max(0, Tunables.PvpAttackTime - (Clock.Real - pvpAttackTimeStart));

    Steps NewPVPEnemy_Async(ServerResponseDel del)
    {
        if (PVPSessionContext is not { } session)
        {
            del(false);
            yield break;
        }

        session.Clear();
        if (!AlreadyHaveEnemy)
        {
            FailedToFindEnemy = false;
            var search = new ServerWait();
            Profile.RequestPvPFindEnemy(search.Done);
            yield return search;
            FailedToFindEnemy = search.Refused;
            if (search.Failed || search.Refused)
            {
                del(true);
                yield break;
            }
        }

        AlreadyHaveEnemy = false;
        if (Profile.ProfilePeek is { } enemy)
        {
            var island = new IslandCards(enemy, null, assetLOD: 0, clearConsumables: false);
            var decks = new MissionDecks();
            EnemyDeckManager.Instance.BuildEnemyDecks(decks, island, useLoMemAssets: false);
            (session.IslandCards, session.ProfilePeek, session.MissionDecks) = (island, enemy, decks);
        }

        del(session.ProfilePeek == null);
    }
}
