namespace Dravon;

/// <summary>The definitions of missions and the one that is being played.</summary>
public sealed class MissionManager : ResourceControllerAuto<MissionManager>
{
    /// <summary>The island in view; null while there is none.</summary>
    public static IslandCards? GetIslandCards() => MapEditorManager.Instance.EditorIslandCards(true);

    public MissionInstance? ActiveMissionInstance { get; private set; }

    public void RegisterBuildingHit(MetaID cardID, float maxHealth, float curHealth, string affinity)
    {
    }

    public float GetAbsBuildingAmmoPercent(MetaID cardID) => BuildingAmmo.Full;

    public void RegisterAbsBuildingAmmoPercent(MetaID cardID, float percent)
    {
    }
}
