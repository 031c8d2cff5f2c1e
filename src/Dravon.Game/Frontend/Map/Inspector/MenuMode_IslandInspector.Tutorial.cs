using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// Where the hand points.
public sealed partial class MenuMode_IslandInspector
{
    /// <summary>The boot camp's third lesson is about its third pier.</summary>
    const int PierLessonStage = 2, PierLessonIndex = 2;

    /// <summary>The number of the pier that the lesson insists on; -1 for any.</summary>
    int highlightPier = -1;

    public override HandSpot? SpotFor(Lesson lesson)
    {
        if (Lesson.DueMission?.Target != missionUID)
            return null;

        if (highlightPier >= 0 && SelectedPier.Alive?.PierNumberUI != highlightPier
            && Array.Find(piers, pier => pier.PierNumberUI == highlightPier).Alive is { } wanted)
        {
            // Over its jetty, which leads out to sea whichever way the pier faces.
            return HandSpot.Over(
                wanted.Transform.Parent!, wanted.Transform.LocalPosition, wanted.Transform.Rotation * new Vector3(0, 1, 7));
        }

        if (squadInfoPanel.GetRemedy().Alive is { } remedy)
            return new(remedy, Above);

        var wantsPier = Lesson.DueMission == Lesson.PlayBootCamp && piers.Length > PierLessonIndex
            && MissionManager.ActiveMissionInstance?.MissionStat.Stage == PierLessonStage;
        return new(
            !wantsPier || selectedPierIndex == PierLessonIndex ? buttonAttack.GetUIButton()
            : bottomStripInfoPanelIsVisible ? bottomStripInfoPanel.PierButton(PierLessonIndex)
            : buttonPierInfo.GetUIButton(), Above);
    }
}
