namespace Dravon;

/// <summary>The mission that is being played.</summary>
public sealed partial class MissionInstance
{
    public MissionDecks MissionDecks { get; } = new();

    public IslandCards? IslandCards { get; set; }

    public bool IsLocalBaseTestMission => false;

    public string UID { get; set; } = "";

    /// <summary>The emblem of the island's owners.</summary>
    public int ClanIndex { get; set; }

    public bool IsRBaseTestMission => false;

    /// <summary>The resource base as it was before the attack.</summary>
    public MetaCard? RBaseAttackCard { get; set; }

    public bool IsPVPMission { get; set; }

    public bool IsRemoteBaseTestMission { get; set; }

    public bool IsBaseTestMission => IsLocalBaseTestMission || IsRemoteBaseTestMission || IsRBaseTestMission;

    public MetaStageData? StageData { get; set; }

    public MetaMissionStat? MissionStat { get; set; }
}
