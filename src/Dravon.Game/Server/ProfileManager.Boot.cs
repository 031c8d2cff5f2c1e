namespace Dravon;

public sealed partial class ProfileManager
{
    public enum LogInStatus { Stopped, InProgress, Complete, Ended, Failed, ForceUpdate, UserCancel, ReportFailed }

    readonly Dictionary<string, ServerFileGroup> serverFileGroupMap = [];
    readonly List<string> serverFileGroupIDs = [];
    IReadOnlyList<string> bootFileGroups = [];
    bool bootFlowResponse, bootFlowError;
    int bootPasses;

    /// <summary>The shell waits until it is <c>Ended</c>, which means logged in, or <c>Failed</c>.</summary>
    public LogInStatus CurrentLogInStatus { get; private set; }

    bool BootFailed => bootFlowError || CurrentLogInStatus == LogInStatus.ReportFailed;

    /// <summary>For the start of a boot pass.</summary>
    public void ForceRestart() => CurrentLogInStatus = LogInStatus.Stopped;

    /// <summary>A group of that name is replaced.</summary>
    public void AddServerFileGroup(string id, IEnumerable<BootAction> bootActions)
    {
        serverFileGroupMap[id] = new ServerFileGroup(bootActions);
        serverFileGroupIDs.AddUnique(id);
    }

    /// <param name="grp">"Boot1", "Boot2" or "PostBoot".</param>
    public ServerFileGroup GetServerFileGroup(string grp) => serverFileGroupMap[grp];

    public List<string> AllServerFileGroups() => serverFileGroupIDs;

    public int BootFileCount() => GetServerFileGroup("Boot1").FileCount + GetServerFileGroup("Boot2").FileCount;

    /// <summary>The groups that <see cref="WaitForInit"/> fetches.</summary>
    public void SetBootFileGroups(IReadOnlyList<string> groups) => bootFileGroups = groups;

    /// <summary>All groups are fetched again at their next use, also those outside the boot.</summary>
    public void ResetBootFileGroups()
    {
        foreach (var group in serverFileGroupMap.Values)
            group.Reset();
    }

    /// <summary>
    /// The whole first conversation with the server. How it went shows in <see cref="CurrentLogInStatus"/>.
    /// </summary>
    public Steps WaitForInit()
    {
        // What an abandoned boot left waiting would wake up with this one's answers.
        var pass = ++bootPasses;
        StopAll();
        ClearCards();
        CurrentLogInStatus = LogInStatus.InProgress;

        Action[] steps =
        [
            () => RequestServerStatus(HandleServerBoot),
            () => Transport.RequestDataFileHashes(HandleServerBoot),
            .. bootFileGroups.Select(group => (Action)(() => FetchForBoot(group))),
            () => LoginAsync(HandleServerBoot),
            () => RequestProfile(HandleServerBoot),
        ];
        var answer = Wait.While(() => !bootFlowResponse && !BootFailed);
        foreach (var step in steps)
        {
            bootFlowResponse = bootFlowError = false;
            step();
            yield return answer;
            if (BootFailed || pass != bootPasses)
                yield break;
        }

        CurrentLogInStatus = LogInStatus.Complete;
    }

    /// <summary>The order counts: a group's handlers have all run before the next group names its files.</summary>
    void RegisterGameBootFiles()
    {
        AddServerFileGroup("Boot1",
        [
            new(LanguageManager.Instance.EnumerateData1, LanguageManager.Instance.LoadData1),
            new(CardDefinitionManager.Instance.EnumerateData, CardDefinitionManager.Instance.LoadData),
            new(MetaConstsManager.EnumerateData, MetaConstsManager.LoadData),
            new(CharacterManager.Instance.EnumerateData, CharacterManager.Instance.LoadData),
            new(LevelBuilder.Instance.EnumerateData, LevelBuilder.Instance.LoadData),
            new(ThemeManager.Instance.EnumerateData, ThemeManager.Instance.LoadData),
            new(MetaMissionsGlobalManager.EnumerateData, MetaMissionsGlobalManager.LoadData),
            new(MetaGachaManager.EnumerateData, MetaGachaManager.LoadData),
            new(MetaPurchaseManager.Instance.EnumerateData, MetaPurchaseManager.Instance.LoadData),
            new(OfferManager.Instance.EnumerateData, OfferManager.Instance.LoadData),
            new(QuestEventManager.Instance.EnumerateData, QuestEventManager.Instance.LoadData),
        ]);
        AddServerFileGroup("Boot2",
        [
            new(LanguageManager.Instance.EnumerateData2, LanguageManager.Instance.LoadData2),
            new(ProjectileManager.Instance.EnumerateData, ProjectileManager.Instance.LoadData),
            new(EnemyManager.Instance.EnumerateData, EnemyManager.Instance.LoadData),
            new(AIBrainManager.Instance.EnumerateData, AIBrainManager.Instance.LoadData),
            new(TutorialEventManager.Instance.EnumerateData, TutorialEventManager.Instance.LoadData),
            new(QuestManager.Instance.EnumerateData, QuestManager.Instance.LoadData),
            new(WeaponDatabase.Instance.EnumerateData, WeaponDatabase.Instance.LoadData),
            new(BuffManager.Instance.EnumerateData, BuffManager.Instance.LoadData),
            new(RewardManager.EnumerateData, RewardManager.LoadData),
            new(PushLoginRewardNotificationTask.EnumerateData, PushLoginRewardNotificationTask.LoadData),
            new(VIPManager.Instance.EnumerateData, VIPManager.Instance.LoadData),
            new(LeaderboardUIManager.Instance.EnumerateData, LeaderboardUIManager.Instance.LoadData),
            new(SquadSkillManager.Instance.EnumerateData, SquadSkillManager.Instance.LoadData),
            new(CardEventManager.Instance.EnumerateData, CardEventManager.Instance.LoadData),
        ]);
        AddServerFileGroup("PostBoot",
        [
            new(AttributeLayoutManager.Instance.EnumerateData, AttributeLayoutManager.Instance.LoadData),
            new(ArchipelagoManager.Instance.EnumerateData, ArchipelagoManager.Instance.LoadData),
            new(OfferContentManager.Instance.EnumerateData, OfferContentManager.Instance.LoadData),
            new(DailyLoginManager.Instance.EnumerateData, DailyLoginManager.Instance.LoadData),
            new(ConstantRewardManager.Instance.EnumerateData, ConstantRewardManager.Instance.LoadData),
        ]);
    }

    void FetchForBoot(string group) => Run(GetServerFileGroup(group).RequestFiles_Async(
        delA: _ => FailBootIf(Transport.GetErrorType() != ServerErrorType.None),
        delB: HandleServerBoot));

    /// <summary>It asks the transport rather than the flag, so a graceful refusal fails the boot too.</summary>
    void HandleServerBoot(bool error) => EndBootStep(failed: Transport.GetErrorType() != ServerErrorType.None);

    void HandleServerBoot(LoginHandler.LoginResult result) =>
        EndBootStep(failed: result != LoginHandler.LoginResult.Success);

    void EndBootStep(bool failed)
    {
        bootFlowResponse = !failed;
        FailBootIf(failed);
    }

    void FailBootIf(bool failed)
    {
        if (!failed)
            return;

        CurrentLogInStatus = LogInStatus.ReportFailed;
        bootFlowError = true;
    }

    /// <summary>One loading service's share of a file group.</summary>
    /// <param name="FuncEnum">Tells how many files the other one queues.</param>
    /// <param name="FuncLoad">Queues the files with the transport, each with its handler.</param>
    public readonly record struct BootAction(Func<int> FuncEnum, Action FuncLoad);

    /// <summary>Data files that are fetched together, one after the other.</summary>
    public sealed class ServerFileGroup(IEnumerable<BootAction> actions)
    {
        readonly BootAction[] fileActions = [.. actions];

        public bool Loaded { get; private set; }

        public int FileCount
        {
            get
            {
                var count = 0;
                foreach (var action in fileActions)
                    count += action.FuncEnum();
                return count;
            }
        }

        public void Reset() => Loaded = false;

        /// <summary>Lets every loader name its files to the transport.</summary>
        public void QueueFiles()
        {
            foreach (var action in fileActions)
                action.FuncLoad();
        }

        /// <summary>A group that is loaded, or wholly cached, ends in the first step.</summary>
        /// <param name="delA">Hears of each file.</param>
        /// <param name="delB">Hears of the end.</param>
        public Steps RequestFiles_Async(ServerResponseDel? delA, ServerResponseDel? delB)
        {
            var error = false;
            if (!Loaded)
            {
                QueueFiles();
                while (!error)
                {
                    var file = new ServerWait();
                    if (!Transport.DrainRequestedDataFiles(delA + file.Done))
                        break;

                    yield return file;
                    error = file.Failed;
                }
            }

            Loaded = !error;
            delB?.Invoke(error);
        }
    }
}
