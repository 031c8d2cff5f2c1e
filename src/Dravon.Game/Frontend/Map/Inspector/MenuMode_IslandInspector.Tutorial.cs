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
        UITutorialArrow.Track(element, UITutorialArrow.Position.Above, UITutorialArrowHelpers.MissionLesson);

    void UpdateTutorialArrow()
    {
        var lessons = TutorialEventManager.Instance;
        if (UITutorialArrowHelpers.GetFocusOn_ArchipelagoMissions() != missionUID && !Lesson.PlayMission2.IsDue)
            return;

        if (highlightPier >= 0 && SelectedPier.Alive is { } pier && pier.PierNumberUI != highlightPier)
            return; // it is over the pier that the stage insists on

        if (squadInfoPanel.GetRemedy().Alive is { } remedy)
        {
            PointAt(remedy);
            return;
        }

        var wantsPier = Lesson.PlayBootCamp.IsDue && piers.Length > PierLessonIndex
            && MissionManager.ActiveMissionInstance?.MissionStat.Stage == PierLessonStage;
        if (!wantsPier || selectedPierIndex == PierLessonIndex)
            PointAt(buttonAttack.GetUIButton());
        else
            PointAt(bottomStripInfoPanelIsVisible ? bottomStripInfoPanel.PierButton(PierLessonIndex) : buttonPierInfo.GetUIButton());
    }

    void TutorialTrackPier()
    {
        EngineObject.Destroy(dummyTrackingGO);
        if (Array.Find(piers, pier => pier.PierNumberUI == highlightPier).Alive is not { } wanted)
            return;

        // Over its jetty, which leads out to sea whichever way the pier faces.
        dummyTrackingGO = UITutorialArrow.TrackInWorld(
            "Onboarding Pier Tracking", wanted.Transform.Parent, wanted.Transform.LocalPosition,
            wanted.Transform.Rotation * new Vector3(0, 1, 7), reason: null);
    }
}
