using System.Runtime.CompilerServices;

namespace Dravon;

/// <summary>One mission from the moment it is chosen until its results have been shown.</summary>
public sealed class MissionInstance
{
    /// <summary>What every tally by colour starts as. The empty name is for what has no colour.</summary>
    static readonly Dictionary<string, long> BaseColourMap =
        new() { ["RED"] = 0, ["GREEN"] = 0, ["BLUE"] = 0, ["YELLOW"] = 0, ["PURPLE"] = 0, [""] = 0 };

    // What is played
    public string MissionUID = "";
    public MetaMissionData? MissionData;
    public MetaStageData? StageData;
    public int MissionStageIndex;
    public MetaMissionStat MissionStat = new();
    public IslandCards? IslandCards;

    /// <summary>The emblem of the cartel that owns the island; -1 for none.</summary>
    public int ClanIndex = -1;

    /// <summary>The card of an attacked resource base as it was before the attack.</summary>
    public MetaCard? RBaseAttackCardClone;

    public string StageTypeName = "";
    public MetaMissionType StageType;
    public bool IsPVEMission, IsPVPMission, IsRBaseMission;
    public bool IsLocalBaseTestMission, IsRemoteBaseTestMission, IsRBaseTestMission;
    public Dictionary<MetaMissionTarget_CriteriaNames, int>? ActiveTargetCriteria;
    public DEPRECATED_MetaProceedPlayStage? ProceedPlayStage;

    // The opponent, if it is a player
    public MetaID? PvpOpponentID;
    public MetaUTF8String? PvpOpponentName;
    public string PvpOpponentBodyType = "";
    public List<int> PvpOpponentBodyParts = [];
    public ServerTime PvpHaloPersonal = new(0), PvpHaloCartel = new(0);

    // How things stood at the start
    public bool SessionOpen;
    public int MissionPlays;
    public DateTime StartTime;
    public float StartingHealth;

    public int PlayerStartingXP, PlayerStartingLevel, PlayerPersonalLeague;

    /// <summary>The stars won in PvP on the day of <see cref="PlayerPvpStarsDT"/>.</summary>
    public int PlayerPvPStars;

    public DateTime PlayerPvpStarsDT;

    /// <summary>A raid's boss: its full health, what was left of it, and what the cartel had taken.</summary>
    public int BossHealth, InitialBossHealth, CurrentRaidDamage;

    /// <summary>What the boss has left now.</summary>
    public float BossHealthLeft;

    // The tallies of the fight
    public Dictionary<MetaID, int> BuildingHitPercent = [];
    public Dictionary<MetaID, float> BuildingAmmoPercent = [];
    public Dictionary<string, long> BuildingKillsOfColour = new(BaseColourMap);
    public Dictionary<string, long> BuildingDamageByColour = new(BaseColourMap);
    public Dictionary<string, long> TroopKillsOfColour = new(BaseColourMap);
    public Dictionary<string, long> TroopDamageByColour = new(BaseColourMap);
    public Dictionary<string, long> MechDamageByColour = new(BaseColourMap);
    public Dictionary<string, long> MedalsOfColour = new(BaseColourMap);
    public int MechKillPoints = 1;

    /// <summary>The card of each hired troop that fell, in their order.</summary>
    public List<string> TroopKillsByAttribute = [];

    /// <summary>Every value that the score multiplier has had.</summary>
    public List<int> Sm = [1];

    public List<int> CashProgression = [];
    public CA TotalCash = new(0, 0);

    // How it ended
    public DateTime FinishTime;
    public bool ExitRequestGracefulFail;

    /// <summary>The cards that the end of the mission brought or changed.</summary>
    public List<MetaID> MissionRewards = [];

    /// <summary>What the prize cards came to: a member's id, or "medal:amount" for one whom the player has.</summary>
    public MetaVeryRawRewards DrawnPrizes = new();

    public Dictionary<string, long> MissionMedalCommodityMap = [];

    /// <summary>What the loot is multiplied by, and whether that is for the guest's rank or for a clip.</summary>
    public (float Factor, bool ByRank) LootBoost = (1, false);

    public bool RewardsDisplayed;

    float raidSyncTimer;
    int raidSyncRefCount;

    public MissionInstance() => HashCode = RuntimeHelpers.GetHashCode(this).ToString();

    /// <summary>Tells this attempt from others at the same mission.</summary>
    public string HashCode { get; set; }

    public MissionDecks MissionDecks { get; set; } = new();

    public int CashCap => ProceedPlayStage?.CashCap ?? 0;

    public int BoxCap => ProceedPlayStage?.BoxCap ?? 0;

    public bool IsRaidType => MissionManager.IsRaidType(StageType);

    public bool IsBossMission => IsRaidType;

    /// <summary>What this attempt has taken off the boss.</summary>
    public int BossDamage => Math.Max(0, InitialBossHealth - (int)MathF.Floor(BossHealthLeft));

    /// <summary>No single raid fells a cartel's boss. To wound him is what one comes for, and what pays.</summary>
    public bool BossIsHurt => IsBossMission && BossDamage > 0;

    public bool IsBaseTestMission => IsRemoteBaseTestMission || IsLocalBaseTestMission || IsRBaseTestMission;

    public bool IsTutorialMission => MissionUID == MetaConstsManager.MetaConsts.TutorialMissionUID;

    public float NormalisedRaidProgress => BossHealth > 0 ? (float)CurrentRaidDamage / BossHealth : 0;

    /// <summary>How many want the raid's progress kept in step with the cartel's.</summary>
    public int RaidSyncRefs => raidSyncRefCount;

    /// <summary>In seconds.</summary>
    public int GetPVEMissionTime() =>
        StageData is { MissionTime: not 0 } stage ? stage.MissionTime : MetaConstsManager.MetaConsts.PveAttackTime;

    public void AddRaidSyncRef() => raidSyncRefCount++;

    public void ReleaseRaidSyncRef() => raidSyncRefCount--;

    /// <summary>Call it once in each step.</summary>
    /// <returns>Whether it is time to ask the server; at the first call it is.</returns>
    public bool UpdateRaidSyncTimer()
    {
        raidSyncTimer -= Clock.Delta;
        if (raidSyncTimer > 0)
            return false;

        raidSyncTimer = MetaConstsManager.MetaConsts.RaidSyncFrequency;
        return true;
    }
}
