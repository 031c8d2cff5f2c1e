using static Dravon.UITutorialArrow.Position;

namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>The lessons on levels and promotions: where their arrow points, and when they are done.</summary>
    sealed class MemberLessons(XUIItemInfoStrip itemInfoStrip)
    {
        const string OutOfMedals = "upgradeSquadOutOfMedals";

        bool tutorialPromotionInProgress;
        Lesson? reason;

        static TutorialEventManager Lessons => TutorialEventManager.Instance;

        /// <summary>
        /// The member has got a level or a promotion, as a lesson asks, or would have asked later: it must not send the
        /// player back for what he has shown. The first insists on its pupil.
        /// </summary>
        public void ConsumeUpgradeLessons(MetaCard? card)
        {
            if (IsAbout(card, Lesson.UpgradeSquad))
                Lesson.UpgradeSquad.Learn();
            if (TutorialDialog.IsMastered(Lesson.UpgradeSquadB))
                Lesson.UpgradeSquadB.Learn();
        }

        public void OnPromotion(MetaCard? card)
        {
            ConsumeUpgradeLessons(card);
            tutorialPromotionInProgress |= IsAbout(card, Lesson.PromoteSquad) && !Lesson.PromoteSquad.IsLearnt;

            if (card?.UnderConstruction() != true)
            {
                EndPromotionLesson(); // at once, so nothing is left to skip
                return;
            }

            // The step asks for the medals that have just been spent, so it may no longer be active.
            if (tutorialPromotionInProgress || Lesson.PromoteSquad.IsDue)
                TutorialDialog.DoPromoteSquad2();
        }

        public void EndPromotionLesson()
        {
            if (tutorialPromotionInProgress)
                Lesson.PromoteSquad.Learn();

            tutorialPromotionInProgress = false;
        }

        public void End()
        {
            EndPromotionLesson();
            if (!Lesson.UpgradeSquad.IsCurrent || !Lessons.CheckDone(OutOfMedals))
                return;

            Lesson.UpgradeSquad.Learn();
            ArchipelagoManager.Instance.FocusOnMissionUIDAtBegin = "";
        }

        public void UpdateTutorialArrow(MetaCard? card, bool checkConsumePromotion)
        {
            if (tutorialPromotionInProgress)
            {
                reason = Lesson.PromoteSquad;
                PointAt(itemInfoStrip.GetButtonFinish(), Above);
                return;
            }

            if (checkConsumePromotion && Lesson.PromoteSquad.IsCurrent)
                TutorialDialog.CheckPromotionComplete();
            if ((reason = Lesson.Current) is not { } lesson)
                return;

            if (lesson.Screen != MenuModes.Squad)
                PointBack();
            else if (card != null && StepOf(card) is { } step)
                PointTowards(StepOf(lesson.Target), lesson, card, step);
        }

        static bool IsAbout(MetaCard? card, Lesson lesson) =>
            lesson.Target is { } pupil && StepOf(card)?.BaseID is { Length: > 0 } kind && pupil.HasPrefix(kind);

        void PointAt(UIElement? element, UITutorialArrow.Position position) =>
            UITutorialArrow.Track(element, position, reason);

        void PointBack() => PointAt(ModalTopStripDialog.GetUIBackButton(), Below); // beside it stands the name

        void LeaveForMedals()
        {
            PointBack();
            TutorialDialog.DoUpgradeSquad_1End();
            Lessons.CheckAndSetDone(OutOfMedals);
        }

        void PointTowards(SquadCardDefinition? goal, Lesson lesson, MetaCard card, SquadCardDefinition step)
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

            var lacking =
                itemInfoStrip.GetLevelUpCost() is { } price && !ProfileManager.Instance.Rules.CanAfford([price]);
            var level = goal.Rank == step.Rank && goal.Level == step.Level;
            if (lacking && lesson == Lesson.UpgradeSquad)
                LeaveForMedals();
            else if (lacking && lesson == Lesson.UpgradeSquadB && !TutorialDialog.DoUpgradeSquadB_1())
                lesson.Learn();
            else if (card.UnderConstruction())
                PointAt(itemInfoStrip.GetButtonFinish(), Above);
            else if (level && lesson == Lesson.PromoteSquad)
                lesson.Learn();
            else if (level && !Lessons.CheckDone("doneUpgradeSquad3"))
                PointBack();
            else
                PointAt(itemInfoStrip.GetButtonLevelUp(), Above);
        }

        /// <summary>The member stands at the very step that the lesson names.</summary>
        void PointAtGoal(Lesson lesson, SquadCardDefinition step)
        {
            if (lesson == Lesson.UpgradeSquad && !ProfileManager.Instance.Rules.CanAfford(step.LevelUpCost))
            {
                LeaveForMedals();
                return;
            }

            if (lesson == Lesson.UpgradeSquadB
                && ProfileManager.Instance.GetUpgradeCard(ProfileManager.SquadCardType) != null)
            {
                lesson.Learn();
                Lesson.PromoteSquad.Learn();
                return;
            }

            if (lesson == Lesson.UpgradeSquad)
                Lessons.CheckAndSetDone("upgradeSquadAffordable");

            TutorialDialog.DoUpgradeSquad2();
            PointAt(itemInfoStrip.GetButtonLevelUp(), Above);
        }
    }
}
