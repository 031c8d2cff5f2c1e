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

    /// <summary>The mission that was played last, for the result screens.</summary>
    public MissionInstance? PreviousMissionInstance { get; private set; }

    /// <summary>The frame rate that is reported with the mission's end.</summary>
    public static float AnalyticsFps { get; set; }

    public static bool ShowDebugMenu { get; set; }

    public bool GameMusicOn => Prefs.GetInt("Audio_GameMusicOn", 1) == 1;

    /// <returns>The reason that counts.</returns>
    public static LevelController.LevelExitReason EndMission(LevelController.LevelExitReason reason) => reason;

    public void PreBoot() => ActiveMissionInstance = PreviousMissionInstance = null;

    public void OnBoot() => Audio.Group("Group_Music").VolumeProperty = GameMusicOn ? 1 : 0;

    public void OnBoot_Async(ServerResponseDel del) => del(false);

    public void RequestStartMission(string missionUID, ServerResponseDel del) => del(true);

    public void RequestProceedMission(string missionUID, ServerResponseDel del) => del(true);

    public void RequestEndMission(ServerResponseDel del) => del(false);

    public bool LeftHandOn => Prefs.GetInt("Option_LeftHandOn") == 1;

    /// <summary>The screen from which the last raid on a player was entered.</summary>
    public MenuModes PvPEntryMode { get; private set; } = MenuModes.NoMode;

    public void ReleasePvPEntryMode() => PvPEntryMode = MenuModes.NoMode;
}
