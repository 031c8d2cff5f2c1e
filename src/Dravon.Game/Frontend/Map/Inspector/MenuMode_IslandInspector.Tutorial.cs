namespace Dravon;

// Where the tutorial's arrow points.
public sealed partial class MenuMode_IslandInspector
{
    /// <summary>The boot camp's third lesson is about its third pier.</summary>
    const int PierLessonStage = 2, PierLessonIndex = 2;

    /// <summary>The number of the pier that the lesson insists on; -1 for any.</summary>
    int highlightPier = -1;

    SceneObject? dummyTrackingGO;

    static void PointAt(UIElement? element) =>
        UITutorialArrow.Track(element, UITutorialArrow.Position.Above, UITutorialArrow.ZTrack.Relative, 20, "QORUI");

    void UpdateTutorialArrow()
    {
        var lessons = TutorialEventManager.Instance;
        var onTarget = UITutorialArrowHelpers.GetFocusOn_ArchipelagoMissions() == missionUID;
        if (lessons.IsActiveEither("playMission2")
            || (onTarget && (lessons.IsActiveEither("playMission3") || lessons.IsActiveEither("playMission4"))))
        {
            PointAt(buttonAttack.GetUIButton());
        }
        else if (onTarget && lessons.IsActive("playBootCamp_1")
            && MissionManager.ActiveMissionInstance?.MissionStat.Stage == PierLessonStage)
        {
            var next = bottomStripInfoPanelIsVisible
                ? bottomStripInfoPanel.PierButton(PierLessonIndex)
                : buttonPierInfo.GetUIButton();
            if (selectedPierIndex == PierLessonIndex)
                UITutorialArrow.Remove();
            else if (next != null)
                PointAt(next);
        }
    }

    void TutorialTrackPier()
    {
        EngineObject.Destroy(dummyTrackingGO);
        if (Array.Find(piers, pier => pier.PierNumberUI == highlightPier).Alive is not { } wanted)
            return;

        dummyTrackingGO = UITutorialArrow.TrackInWorld(
            "Onboarding Pier Tracking", wanted.Transform.Parent, wanted.Transform.LocalPosition, new(0, 1, -7));
    }
}
