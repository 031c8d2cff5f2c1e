namespace Dravon;

// What the latest replies delivered. Any of it may be missing, and a reply replaces a record rather than changing it.
public sealed partial class ProfileManager
{
    InboxStore messages = new();
    List<MetaCartel>? cartelOverviews = [];

    /// <summary>Posts that wait on the server; -1 until it has been asked.</summary>
    [Runtime]
    public int NumPostBox { get; set; }

    /// <summary>The player's cartel, or the one last looked at.</summary>
    [Runtime]
    public MetaCartel? CartelData { get; set; }

    [Runtime]
    public List<MetaCartelMember>? CartelMembers { get; set; }

    /// <summary>The player's own membership.</summary>
    [Runtime]
    public MetaCartelMember? CartelMember { get; set; }

    public List<MetaChatMessage>? ChatMessages { get; private set; }

    public MetaChatCache GlobalChat { get; private set; } = new(ignoreHistoric: false);

    public MetaChatCache CartelChat { get; private set; } = new(ignoreHistoric: false);

    public MetaPrivateChatCache PrivateChat { get; private set; } = new(ignoreHistoric: false);

    [Runtime]
    public MetaID? ChatRoomID { get; set; }

    /// <summary>At most one for each mission.</summary>
    public List<MetaMissionStat> MissionStats { get; private set; } = [];

    [Runtime]
    public List<MetaMissionStat> CartelMissionStats { get; set; } = [];

    [Runtime]
    public MetaProceedPlayMission? ProceedPlayMission { get; set; }

    [Runtime]
    public MetaProceedEndMission? ProceedEndMission { get; set; }

    [Runtime]
    public MetaTroops? Troops { get; set; }

    [Runtime]
    public List<MetaBattleLog>? BattleLog { get; set; }

    [Runtime]
    public MetaConnectData? ServerConnectData { get; set; }

    /// <summary>The texts that this player keeps on the server: the progress of the tutorial.</summary>
    [Runtime]
    public string[]? ClientData { get; set; }

    /// <summary>The other player or resource base last looked at.</summary>
    [Runtime]
    public MetaProfilePeek? ProfilePeek { get; set; }

    [Runtime]
    public MetaPersonalLB? LBPersonal { get; set; }

    [Runtime]
    public MetaCartelLB? LBCartel { get; set; }

    [Runtime]
    public MetaTransferCode? TransferCode { get; set; }

    [Runtime]
    public MetaRawRewards? RawRewards { get; set; }

    [Runtime]
    public MetaVeryRawRewards? VeryRawRewards { get; set; }

    public MetaHallOfFame? HallOfFame { get; private set; }

    // No reply of today's server fills the following records.
    public MetaPersonalLeague? LeaguePersonal { get; }

    public MetaCartelLeague? LeagueCartel { get; }

    public MetaPersonalLB? LBRank { get; }

    public string[]? AnalyticData { get; }

    public List<DEPRECATED_MetaNewMission>? DEPRECATED_Missions { get; }

    public List<DEPRECATED_MetaStageResults>? DEPRECATED_StageResults { get; }

    public int DEPRECATED_TotalDamage { get; }

    public List<DEPRECATED_MetaBoxStatus>? DEPRECATED_BoxStatuses { get; }

    public List<DEPRECATED_MetaStage>? DEPRECATED_Stages { get; }

    public string? DEPRECATED_BoxContent { get; }

    public List<MetaID>? DEPRECATED_RandomSquad { get; }

    void ClearRecords()
    {
        messages = new InboxStore();
        NumPostBox = -1;
        cartelOverviews = [];
        CartelData = null;
        CartelMembers = null;
        CartelMember = null;
        ChatMessages = null;
        GlobalChat = new MetaChatCache(ignoreHistoric: false);
        CartelChat = new MetaChatCache(ignoreHistoric: false);
        PrivateChat = new MetaPrivateChatCache(ignoreHistoric: false);
        ChatRoomID = null;
        MissionStats = [];
        CartelMissionStats = [];
        ProceedPlayMission = null;
        ProceedEndMission = null;
        Troops = null;
        BattleLog = null;
        ClientData = null;
        ProfilePeek = null;
        LBPersonal = null;
        LBCartel = null;
        TransferCode = null;
        RawRewards = null;
        VeryRawRewards = null;
    }
}
