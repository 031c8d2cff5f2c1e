using static Dravon.UITutorialArrow.Position;

namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>The lessons on levels and promotions: where their arrow points, and when they are done.</summary>
    sealed class MemberLessons(XUIItemInfoStrip itemInfoStrip)
    {
        const string OutOfMedals = "upgradeSquadOutOfMedals";

        bool tutorialPromotionInProgress;
        HandReason reason;

        static TutorialEventManager Lessons => TutorialEventManager.Instance;

        /// <summary>
        /// The member has got a level or a promotion, as a lesson asks, or would have asked later: it must not send the
        /// player back for what he has shown. The first insists on its pupil.
        /// </summary>
        public void ConsumeUpgradeLessons(MetaCard? card)
        {
            if (!Lessons.IsComplete(TutorialDialog.UpgradeSquad)
                && IsAbout(card, Lessons.GetData(TutorialDialog.UpgradeSquad)))
                Lessons.Consume(TutorialDialog.UpgradeSquad);
            if (!Lessons.IsComplete(TutorialDialog.UpgradeSquadB)
                && Lessons.GetData(TutorialDialog.UpgradeSquadB) is { } second && TutorialDialog.IsLearnt(second))
                Lessons.Consume(TutorialDialog.UpgradeSquadB);
        }

        public void OnPromotion(MetaCard? card)
        {
            ConsumeUpgradeLessons(card);
            tutorialPromotionInProgress |= IsAbout(card, Lessons.GetData(TutorialDialog.PromoteSquad))
                && !Lessons.IsComplete(TutorialDialog.PromoteSquad);

            if (card?.UnderConstruction() != true)
            {
                EndPromotionLesson(); // at once, so nothing is left to skip
                return;
            }

            // The step asks for the medals that have just been spent, so it may no longer be active.
            if (tutorialPromotionInProgress || Lessons.IsActiveEither("promoteSquad"))
                TutorialDialog.DoPromoteSquad2();
        }

        public void EndPromotionLesson()
        {
            if (tutorialPromotionInProgress)
                Lessons.Consume(TutorialDialog.PromoteSquad);

            tutorialPromotionInProgress = false;
        }

        public void End()
        {
            EndPromotionLesson();
            if (!Lessons.IsActive(TutorialDialog.UpgradeSquad) || !Lessons.CheckDone(OutOfMedals)
                || Lessons.GetActiveTutorialID() != TutorialDialog.UpgradeSquad)
                return;

            Lessons.SetActiveTutorialID("");
            Lessons.Consume(TutorialDialog.UpgradeSquad);
            ArchipelagoManager.Instance.FocusOnMissionUIDAtBegin = "";
        }

        public void UpdateTutorialArrow(MetaCard? card, bool checkConsumePromotion)
        {
            if (tutorialPromotionInProgress)
            {
                reason = TutorialDialog.PromoteSquad;
                PointAt(itemInfoStrip.GetButtonFinish(), Above);
                return;
            }

            var focus = UITutorialArrowHelpers.GetFocusOn_SquadMember();
            if (checkConsumePromotion && focus != null && focus.FriendlyID.HasPrefix("promote")
                && TutorialDialog.CheckPromotionComplete(focus))
                focus = UITutorialArrowHelpers.GetFocusOn_SquadMember();

            if (focus is not { Data: [var goalID, ..], FriendlyID: var lesson })
                return;

            reason = lesson;
            if (lesson.HasPrefix("play"))
                PointBack();
            else if (card != null && StepOf(card) is { } step)
                PointTowards(StepOf(goalID), lesson, card, step);
        }

        static bool IsAbout(MetaCard? card, TutorialEventManager.TutorialData? lesson) =>
            lesson is { Data: [var pupil, ..] } && StepOf(card)?.BaseID is { Length: > 0 } kind && pupil.HasPrefix(kind);

        void PointAt(UIElement? element, UITutorialArrow.Position position) =>
            UITutorialArrow.Track(element, position, reason);

        void PointBack() => PointAt(ModalTopStripDialog.GetUIBackButton(), Below); // beside it stands the name

        void LeaveForMedals()
        {
            PointBack();
            TutorialDialog.DoUpgradeSquad_1End();
            Lessons.CheckAndSetDone(OutOfMedals);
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

            var lacking =
                itemInfoStrip.GetLevelUpCost() is { } price && !ProfileManager.Instance.Rules.CanAfford([price]);
            var level = goal.Rank == step.Rank && goal.Level == step.Level;
            if (lacking && lesson == TutorialDialog.UpgradeSquad)
                LeaveForMedals();
            else if (lacking && lesson == TutorialDialog.UpgradeSquadB && !TutorialDialog.DoUpgradeSquadB_1())
                Lessons.Consume(lesson);
            else if (card.UnderConstruction())
                PointAt(itemInfoStrip.GetButtonFinish(), Above);
            else if (level && lesson.HasPrefix("promote"))
                Lessons.Consume(lesson);
            else if (level && !Lessons.CheckDone("doneUpgradeSquad3"))
                PointBack();
            else
                PointAt(itemInfoStrip.GetButtonLevelUp(), Above);
        }

        /// <summary>The member stands at the very step that the lesson names.</summary>
        void PointAtGoal(string lesson, SquadCardDefinition step)
        {
            if (lesson == TutorialDialog.UpgradeSquad && !ProfileManager.Instance.Rules.CanAfford(step.LevelUpCost))
            {
                LeaveForMedals();
                return;
            }

            if (lesson == TutorialDialog.UpgradeSquadB
                && ProfileManager.Instance.GetUpgradeCard(ProfileManager.SquadCardType) != null)
            {
                Lessons.Consume(lesson);
                Lessons.Consume(TutorialDialog.PromoteSquad);
                return;
            }

            if (lesson == TutorialDialog.UpgradeSquad)
                Lessons.CheckAndSetDone("upgradeSquadAffordable");

            TutorialDialog.DoUpgradeSquad2();
            PointAt(itemInfoStrip.GetButtonLevelUp(), Above);
        }
    }
}
