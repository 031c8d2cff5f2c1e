namespace Dravon;

/// <summary>The resource base that the player has entered or is attacking.</summary>
public sealed class RBaseManager : ResourceControllerAuto<RBaseManager>
{
    /// <param name="error">The command failed.</param>
    /// <param name="fail">The server said no, or the base is no longer a target.</param>
    public delegate void RBaseResponseDel(bool error, bool fail);

    const double HeartbeatSeconds = 5 * 60;

    string currentEnteredRBase = "", currentAttackRBase = "";
    string currentRBaseTheme = "TRO";
    IslandCards? currentRBaseIslandCards;
    MissionDecks? currentRBaseMissionDecks;

    /// <summary>By <see cref="Clock.Real"/>, which setting the machine's clock does not move.</summary>
    double nextRBaseHeartbeat;

    public IslandCards? RBaseIslandCards => currentRBaseIslandCards;

    public bool EnteredRBase => currentEnteredRBase != "";

    public bool AttackingRBase => currentAttackRBase != "";

    /// <summary>As its owner or as an attacker.</summary>
    public bool AtRBase => EnteredRBase || AttackingRBase;

    public string CurrentRBaseFID => EnteredRBase ? currentEnteredRBase : currentAttackRBase;

    public MetaCard? EnteredRBaseCard => Profile.FindCard(currentEnteredRBase);

    public MetaCard? AttackingRBaseCard => Profile.FindCard(currentAttackRBase);

    static ProfileManager Profile => ProfileManager.Instance;

    public static double GetNextRBaseHeartbeat() => Clock.Real + HeartbeatSeconds;

    /// <returns>No mission if the player has no such base, or the data lacks its stage.</returns>
    public static (MetaMissionData? Mission, int Stage) RBaseMissionAndStage(string rBaseFID)
    {
        var definition = CardDefinitionManager.Instance.CardDefinition<RBaseCardDefinition>(rBaseFID);
        var mission = MetaMissionsGlobalManager.Find(definition?.BaseHash);
        var stage = Profile.CardByFriendlyID(CardTypes.RBase, rBaseFID)?.V ?? -1;
        return (mission?.GetStage(stage) == null ? null : mission, stage);
    }

    public static RBaseCardDefinition? GetDefinitionFromPlotID(int plotID) => CardDefinitionManager.Instance
        .CardDefinitions<RBaseCardDefinition>()
        .FirstOrDefault(definition => definition.ArchipelagoIsland == plotID);

    /// <param name="previousCard">What <see cref="AttackRBase"/> returned.</param>
    public static bool CapturedRBase(MetaCard? previousCard) =>
        previousCard != null && CapturedRBase(previousCard, previousCard.FID);

    public static bool CapturedRBase(MetaCard? previousCard, string compareCardFID) =>
        previousCard?.FID == compareCardFID && !previousCard.OwnRBase()
            && Profile.FindCard(compareCardFID)?.OwnRBase() == true;

    public void OnAppBoot()
    {
        currentAttackRBase = currentRBaseTheme = "";
        Leave();
    }

    /// <param name="theme">Empty keeps the last one.</param>
    public void EnterRBase(string fid, string theme, RBaseResponseDel del)
    {
        LandscapingManager.Instance.FlushHomeRequests();
        Profile.RequestRBaseEnter(fid, OnSuccess(del, () =>
        {
            currentEnteredRBase = fid;
            if (theme != "")
                currentRBaseTheme = theme;
            ReEnterRBase();
            nextRBaseHeartbeat = GetNextRBaseHeartbeat();
        }));
    }

    /// <summary>Makes the model again from what the server last showed, as after a test of its defences.</summary>
    public void ReEnterRBase() => BuildModel(CurrentRBaseFID, myRBase: true, assetLOD: 0);

    /// <summary>Tells the server now and then that the player is still here.</summary>
    public void UpdateEnteredRBase(bool force, ServerResponseDel? del)
    {
        if (!force && Clock.Real < nextRBaseHeartbeat)
        {
            del?.Invoke(false);
            return;
        }

        nextRBaseHeartbeat = GetNextRBaseHeartbeat();
        Profile.RequestRBaseHeartBeat(del);
    }

    /// <summary>Edits that have not been flushed are dropped.</summary>
    public void ExitRBase(ServerResponseDel? del)
    {
        Leave();
        Profile.RequestRBaseExit(del);
    }

    /// <summary>Gives the base up to a new occupant.</summary>
    public void SpinAndExitRBase(ServerResponseDel? del)
    {
        var fid = currentEnteredRBase;
        Leave();
        Profile.RequestRBaseSpin(fid, del);
    }

    /// <returns>The base's card as it is now, to ask <see cref="CapturedRBase(MetaCard)"/> with afterwards.</returns>
    public MetaCard? AttackRBase(string fid, string theme, RBaseResponseDel del)
    {
        var before = Profile.FindCard(fid) is { } card ? new MetaCard(card) : null;
        if (before == null)
            Log.Error("FAILED TO FIND RBASE CARD ON ATTACK!");

        Profile.RequestRBaseAttack(fid, OnSuccess(del, () =>
        {
            (currentAttackRBase, currentRBaseTheme) = (fid, theme);
            BuildModel(fid, myRBase: false, assetLOD: 0);
        }));
        return before;
    }

    /// <param name="won">The server reads the outcome from the data.</param>
    public void EndAttackRBase(bool won, MetaEndMissionData endMissionData, ServerResponseDel? del) =>
        Profile.RequestRBaseAttackEnd(endMissionData, "", error =>
        {
            ClearRBaseAttack();
            del?.Invoke(error);
        });

    public void ClearRBaseAttack() => currentAttackRBase = "";

    /// <summary>Asks for another occupant of the base that is under attack.</summary>
    public void SpinForRBaseEnemy(RBaseResponseDel del)
    {
        if (AttackingRBase)
            StartCoroutine(Spin(currentAttackRBase, del));
        else
            del(true, false);
    }

    public IslandCards? BuildRBaseMissionCards()
    {
        ThemeManager.Instance.SelectTheme(currentRBaseTheme);
        BuildModel(CurrentRBaseFID, EnteredRBase, assetLOD: 1);
        return RBaseIslandCards;
    }

    public void ForceBindRBaseTheme()
    {
        ThemeManager.Instance.SelectTheme(currentRBaseTheme);
        ThemeManager.Instance.BindThemePVE();
    }

    public EnemyCard? PullEnemyCard(string deckName) =>
        (currentRBaseMissionDecks ??= RBaseIslandCards?.BuildDecks())?.PullEnemyCard(deckName);

    static ServerResponseDel OnSuccess(RBaseResponseDel del, Action then) => error =>
    {
        var refused = !error && ServerDataManager.Instance.GetErrorType() == ServerErrorType.GracefulFail;
        if (!error && !refused)
            then();
        del(error, refused);
    };

    Steps Spin(string fid, RBaseResponseDel del)
    {
        var spin = new ServerWait();
        Profile.RequestRBaseSpin(fid, spin.Done);
        yield return spin;

        if (spin.Failed || spin.Refused || Profile.CardByFriendlyID(CardTypes.RBase, fid)?.OwnRBase() != false)
        {
            del(spin.Failed, !spin.Failed);
            yield break;
        }

        var attack = new ServerWait();
        Profile.RequestRBaseAttack(fid, attack.Done);
        yield return attack;

        if (!attack.Failed && !attack.Refused)
            BuildModel(fid, myRBase: false, assetLOD: 0);
        del(attack.Failed, attack.Refused);
    }

    void Leave()
    {
        currentEnteredRBase = "";
        currentRBaseIslandCards = null;
        LandscapingManager.Instance.ClearRBaseRequests();
        RouteCommitManager.Instance.ClearRBaseRequests();
    }

    void BuildModel(string fid, bool myRBase, int assetLOD)
    {
        (currentRBaseIslandCards, currentRBaseMissionDecks) = (null, null);
        if (Profile.ProfilePeek is { } peek && RBaseMissionAndStage(fid) is ({ } mission, var stage))
            currentRBaseIslandCards = new(
                peek, IslandCards.IslandUnlockSegments(), mission, stage, myRBase, assetLOD, clearConsumables: false);
        else
            Log.Error($"The resource base {fid} has no island");
    }
}
