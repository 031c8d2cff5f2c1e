using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>The steps of the tutorial, and how far the player is in them.</summary>
/// <remarks>A step is active while its criteria hold, until it is consumed. An id that names no step is neither.</remarks>
public sealed partial class TutorialEventManager : MonoSingletonAuto<TutorialEventManager>
{
    const string LastLesson = "playMissionD_1", BootCamp = "playBootCamp_1";

    readonly HashSet<string> doneEvents = [];
    string activeTutorialID = "";

    /// <summary>Off, every step counts as complete and none as active, and nobody nags.</summary>
    public bool DebugNewTutorial { get; set; }

    /// <summary>The player wants to be shown hints.</summary>
    public bool Hints { get; set; } = true;

    /// <summary>The kind of introduction that this player gets.</summary>
    public int OnBoardingSet { get; private set; }

    /// <summary>The member whom the lesson on swapping wants in the boat.</summary>
    public MetaID? EquipSquadNew { get; set; }

    /// <summary>The member who is to make room.</summary>
    public MetaID? EquipSquadOld { get; set; }

    public LevelController.LevelExitReason PrevMissionExitReason { get; set; }

    static ProfileManager Profile => ProfileManager.Instance;

    static string[] MissionTutorials => MetaConstsManager.MetaConsts.MissionTutorials;

    public bool IsActive([NotNullWhen(true)] TutorialData? data) =>
        DebugNewTutorial && data != null && !IsDone(data) && data.OnBoardingSet.Contains(OnBoardingSet)
        && (data.Criteria.Length == 0 || Profile.EvaluateExpressionBool(data.Criteria));

    public bool IsActive(string id) => IsActive(GetData(id));

    /// <summary>Also asks the step's twin, whose id ends in "_1".</summary>
    public bool IsActiveEither(string id) => GetActiveEither(id) != null;

    /// <returns>Null unless the step is active.</returns>
    public TutorialData? GetActive(string id) => IfActive(GetData(id));

    public TutorialData? GetActiveEither(string id) => GetActive(id) ?? IfActive(twins.GetValueOrDefault(id));

    /// <summary>The last of the file comes first.</summary>
    public List<TutorialData> GetActive() => [.. TutorialSteps.Where(IsActive).Reverse()];

    public bool IsComplete(string friendlyID) => !DebugNewTutorial || IsDone(GetData(friendlyID));

    public bool IsCompleteEither(string friendlyID) =>
        IsComplete(friendlyID) || IsDone(twins.GetValueOrDefault(friendlyID));

    /// <summary>It waits for its criteria, or for another kind of introduction.</summary>
    public bool IsPending(string friendlyID) =>
        GetData(friendlyID) != null && !IsActive(friendlyID) && !IsComplete(friendlyID);

    /// <summary>The step that the arrow is following; empty if there is none.</summary>
    public string GetActiveTutorialID() => activeTutorialID;

    public void SetActiveTutorialID(string? tutID) => activeTutorialID = tutID ?? "";

    /// <summary>Whether that has happened since the program started.</summary>
    public bool CheckDone(string marker) => doneEvents.Contains(marker);

    /// <returns>False the first time since the program started.</returns>
    public bool CheckAndSetDone(string marker) => !doneEvents.Add(marker);

    /// <summary>The first of the lessons in a mission that is due.</summary>
    public TutorialData? GetActiveTutorialMission()
    {
        foreach (var id in MissionTutorials)
        {
            if (GetActive(id) is { Data.Length: > 0 } step)
                return step;
        }

        return null;
    }

    /// <summary>How much stronger the squad is in that stage of the active lesson's mission.</summary>
    public float GetActiveTutorialMissionScaling(string missionID, int stage)
    {
        if (GetActiveTutorialMission() is not { Data: [var mission, var usual, ..] data } || mission != missionID)
            return 1;

        return float.TryParse(data.ElementAtOrDefault(stage + 1), out var factor) || float.TryParse(usual, out factor)
            ? factor
            : 0;
    }

    /// <summary>Consumes the lessons whose missions are behind the player, whether the guides have spoken or not.</summary>
    public void CheckConsumeMissionTutorials()
    {
        var wins = Profile.Commodity(Commodities.Lessons);
        foreach (var id in MissionTutorials)
        {
            if (id == LastLesson && !IsComplete(id) && (MissionIsWon(BootCamp) || MissionIsWon(LastLesson)))
                Consume(id);

            if (GetActive(id) is { } step
                && Pairs.Numbers(step.Criteria).Any(needs => needs.Name == Commodities.Lessons && needs.Number < wins))
                Consume(id);
        }
    }

    protected override void OnCreate() => EventManager.AddListener("OnBeginBootFlow", (_, _) =>
    {
        PrevMissionExitReason = default;
        AbandonWrites();
    });

    TutorialData? IfActive(TutorialData? step) => IsActive(step) ? step : null;

    bool MissionIsWon(string id) =>
        GetData(id)?.Target is { } mission && Profile.GetMissionStat(mission) is { TotalWon: > 0 };
}
