using System.Diagnostics.CodeAnalysis;
using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// The lessons on levels and promotions: where their arrow points, and when they are done.
public partial class MenuMode_SquadMember
{
    const string UpgradeLesson = "upgradeSquad_1", SecondUpgradeLesson = "upgradeSquadB_1";
    const string PromoteLesson = "promoteSquad_1";
    const string OutOfMedals = "upgradeSquadOutOfMedals";

    bool tutorialPromotionInProgress;

    /// <summary>The arrow points at the rank's badge.</summary>
    public bool TrackingGeneralBuff { get; set; }

    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    static void PointAt(UIElement? element, UITutorialArrow.Position position) =>
        UITutorialArrow.Track(element, position, UITutorialArrow.ZTrack.Relative, zOffset: 20, "QORUI");

    static void PointBack() => PointAt(ModalTopStripDialog.GetUIBackButton(), Right);

    static void Drop(string lesson)
    {
        Lessons.Consume(lesson);
        UITutorialArrow.Remove();
    }

    static void LeaveForMedals()
    {
        PointBack();
        TutorialDialog.DoUpgradeSquad_1End();
        Lessons.CheckAndSetDone(OutOfMedals);
    }

    bool IsAboutShownMember([NotNullWhen(true)] TutorialEventManager.TutorialData? lesson) =>
        lesson is { Data: [var card, ..] } && StepOf(GetSquadCard(-1))?.BaseID is { Length: > 0 } kind
        && card.HasPrefix(kind);

    void ConsumeUpgradeLessons()
    {
        var active = new[] { Lessons.GetActiveEither("upgradeSquad"), Lessons.GetActive(SecondUpgradeLesson) };
        foreach (var lesson in active)
        {
            if (IsAboutShownMember(lesson))
                Drop(lesson.FriendlyID);
        }
    }

    void NotePromotionLesson() => tutorialPromotionInProgress |=
        IsAboutShownMember(Lessons.GetData(PromoteLesson)) && !Lessons.IsComplete(PromoteLesson);

    void EndPromotionLesson()
    {
        if (tutorialPromotionInProgress)
            Drop(PromoteLesson);

        tutorialPromotionInProgress = false;
    }

    void ForgetGeneralBuffArrow()
    {
        if (TrackingGeneralBuff)
            UITutorialArrow.Remove();

        TrackingGeneralBuff = false;
    }

    void EndTutorial()
    {
        ForgetGeneralBuffArrow();
        EndPromotionLesson();
        if (!Lessons.IsActive(UpgradeLesson) || !Lessons.CheckDone(OutOfMedals)
            || Lessons.GetActiveTutorialID() != UpgradeLesson)
            return;

        Lessons.SetActiveTutorialID("");
        Lessons.Consume(UpgradeLesson);
        ArchipelagoManager.Instance.FocusOnMissionUIDAtBegin = "";
    }

    void UpdateTutorialArrow(bool checkConsumePromotion)
    {
        if (tutorialPromotionInProgress)
        {
            PointAt(ItemInfoStrip.GetButtonFinish(), Above);
            return;
        }

        var focus = UITutorialArrowHelpers.GetFocusOn_SquadMember();
        if (checkConsumePromotion && focus != null && focus.FriendlyID.HasPrefix("promote")
            && TutorialDialog.CheckPromotionComplete(focus))
            focus = UITutorialArrowHelpers.GetFocusOn_SquadMember();

        if (focus is not { Data: [var goalID, ..], FriendlyID: var lesson })
            return;

        if (lesson.HasPrefix("play"))
            PointBack();
        else if (GetSquadCard(-1) is { } card && StepOf(card) is { } step)
            PointTowards(StepOf(goalID), lesson, card, step);
    }

    void PointTowards(SquadCardDefinition? goal, string lesson, MetaCard card, SquadCardDefinition step)
    {
        if (goal == null || goal.BaseID != step.BaseID)
        {
            PointBack();
            return;
        }

        if (goal == step)
        {
            PointAtGoal(lesson, step);
            return;
        }

        var lacking = ItemInfoStrip.GetLevelUpCost() is { } price && !ProfileManager.Instance.Rules.CanAfford([price]);
        var level = goal.Rank == step.Rank && goal.Level == step.Level;
        if (lacking && lesson == UpgradeLesson)
            LeaveForMedals();
        else if (lacking && lesson == SecondUpgradeLesson && !TutorialDialog.DoUpgradeSquadB_1())
            Drop(lesson);
        else if (card.UnderConstruction())
            PointAt(ItemInfoStrip.GetButtonFinish(), Above);
        else if (level && lesson.HasPrefix("promote"))
            Drop(lesson);
        else if (level && !Lessons.CheckDone("doneUpgradeSquad3"))
            PointBack();
        else
            PointAt(ItemInfoStrip.GetButtonLevelUp(), Above);
    }

    /// <summary>The member stands at the very step that the lesson names.</summary>
    void PointAtGoal(string lesson, SquadCardDefinition step)
    {
        if (lesson == UpgradeLesson && !ProfileManager.Instance.Rules.CanAfford(step.LevelUpCost))
        {
            LeaveForMedals();
            return;
        }

        if (lesson == SecondUpgradeLesson
            && ProfileManager.Instance.GetUpgradeCard(ProfileManager.SquadCardType) != null)
        {
            Lessons.Consume(lesson);
            Drop(PromoteLesson);
            return;
        }

        if (lesson == UpgradeLesson)
            Lessons.CheckAndSetDone("upgradeSquadAffordable");

        TutorialDialog.DoUpgradeSquad2();
        PointAt(ItemInfoStrip.GetButtonLevelUp(), Above);
    }
}
