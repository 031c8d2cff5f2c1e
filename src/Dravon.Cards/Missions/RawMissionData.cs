namespace Dravon.Cards;

/// <summary>One row of the mission file. A row with a hash begins a mission, a row with an island is a stage.</summary>
public sealed class RawMissionData
{
    public string Name = "", Hash = "", HashGroup = "", MissionDescription = "";
    public string MissionType = "", ModeType = "", RaidType = "";

    /// <summary>"year-month-day"</summary>
    public string StartDate = "", EndDate = "";

    /// <summary>Minutes. The rows of a mission give open and closed periods in turn.</summary>
    public int CycleTime, VisSched, PlaySched;

    public string IslandCardFID = "", ForcePierChat = "", LightingConditions = "";
    public int MissionTime, SkillLevel, IslandIndex, PlayLimit, WinLimit, BossHealth, BossLimit;
    public bool HideIfPlayed, HideIfWon, HideIfBoss;
    public string[] IslandChat = [], VisRequirement = [], SquadReq = [];
    public CommodityAmount[] PlayCost = [], ReplayCost = [], SkillResetCost = [];
    public string[] WinReward = [], WinResources = [], ReplayReward = [], DisplayReward = [];

    /// <summary>One text for each pier, its rewards joined by ";".</summary>
    public string[] PathRewards = [], HqRewards = [];

    public int[] NumPathBuildings = [];

    /// <summary>"id:x:y:a": changes against the stage before, if that is on the same island.</summary>
    public string[] PlacementCardXYAs = [], PlacementAttributeXYN = [];
}
