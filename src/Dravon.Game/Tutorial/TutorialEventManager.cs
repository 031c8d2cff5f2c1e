using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>The steps of the tutorial, and how far the player is in them.</summary>
/// <remarks>A step is active while its criteria hold, until it is consumed. An id that names no step is neither.</remarks>
public sealed partial class TutorialEventManager : MonoSingletonAuto<TutorialEventManager>
{
    readonly HashSet<string> doneEvents = [];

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
        && (data.Condition.Length == 0 || Profile.EvaluateExpressionBool(data.Condition));

    public bool IsActive(string id) => IsActive(GetData(id));

    /// <summary>That step, or the one with "_1" after its id; likewise below.</summary>
    public bool IsActiveEither(string id) => IsActive(id) || IsActive($"{id}_1");

    /// <returns>Null unless the step is active.</returns>
    public TutorialData? GetActive(string id) => GetData(id) is { } step && IsActive(step) ? step : null;

    public TutorialData? GetActiveEither(string id) => GetActive(id) ?? GetActive($"{id}_1");

    /// <summary>The last of the file comes first.</summary>
    public List<TutorialData> GetActive() => [.. TutorialSteps.Where(IsActive).Reverse()];

    public bool IsComplete(string friendlyID) => !DebugNewTutorial || IsDone(GetData(friendlyID));

    public bool IsCompleteEither(string friendlyID) => IsComplete(friendlyID) || IsComplete($"{friendlyID}_1");

    /// <summary>It waits for its criteria, or for another kind of introduction.</summary>
    public bool IsPending(string friendlyID) =>
        GetData(friendlyID) != null && !IsActive(friendlyID) && !IsComplete(friendlyID);

    /// <summary>What the hand leads to; empty if there is nothing.</summary>
    public static string GetActiveTutorialID() => Lesson.Current?.ID ?? "";

    /// <summary>Leads the hand to that lesson, as the guides do; with an empty id, to whichever is due.</summary>
    public static void SetActiveTutorialID(string tutID)
    {
        Lesson.EndGiven();
        Lesson.Find(tutID)?.Give();
    }

    /// <summary>Whether that has happened since the program started.</summary>
    public bool CheckDone(string marker) => doneEvents.Contains(marker);

    /// <returns>False the first time since the program started.</returns>
    public bool CheckAndSetDone(string marker) => !doneEvents.Add(marker);

    /// <summary>The first of the lessons in a mission that is due.</summary>
    public static TutorialData? GetActiveTutorialMission() => Lesson.DueMission?.Step;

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
            if (id == Lesson.PlayMissionD.ID && !IsComplete(id)
                && (MissionIsWon(Lesson.PlayBootCamp) || MissionIsWon(Lesson.PlayMissionD)))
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

    static bool MissionIsWon(Lesson lesson) =>
        lesson.Target is { } mission && Profile.GetMissionStat(mission) is { TotalWon: > 0 };
}
