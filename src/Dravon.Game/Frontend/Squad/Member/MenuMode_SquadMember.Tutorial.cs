using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// The lessons on levels and promotions: where the hand points, and when they are learnt.
public partial class MenuMode_SquadMember
{
    public override HandSpot? SpotFor(Lesson lesson)
    {
        if (lesson == Lesson.GeneralBuff)
            return new(rankStrip.GetGeneralRankButton(), RightEdge);
        if (lesson.Screen == MenuModes.NoMode)
            return null;

        return lesson.Screen == MenuModes.Squad && GetSquadCard(-1) is { } card && IsPupil(lesson, card)
            ? new(card.UnderConstruction() ? ItemInfoStrip.GetButtonFinish() : ItemInfoStrip.GetButtonLevelUp(), Above)
            : new(ModalTopStripDialog.GetUIBackButton(), Below); // beside it stands the name
    }

    static bool IsPupil(Lesson lesson, MetaCard? card) =>
        card != null && TutorialDialog.PupilOf(lesson)?.Card.IID == card.IID;

    /// <summary>
    /// The member has got a level or a promotion, as a lesson asks, or would have asked later: it must not send the player
    /// back for what he has shown.
    /// </summary>
    static void NoticeTraining(MetaCard? card)
    {
        if (IsPupil(Lesson.UpgradeSquad, card) || TutorialDialog.IsMastered(Lesson.UpgradeSquad))
            Lesson.UpgradeSquad.Learn();
        if (TutorialDialog.IsMastered(Lesson.UpgradeSquadB))
            Lesson.UpgradeSquadB.Learn();
    }

    static void NoticePromotion(MetaCard? card)
    {
        NoticeTraining(card);
        if (Lesson.PromoteSquad.IsLearnt || !(Lesson.PromoteSquad.IsDue || IsPupil(Lesson.PromoteSquad, card)))
            return;

        // It asks for the medals that have just been spent, so it may no longer be due.
        Lesson.PromoteSquad.Give();
        TutorialDialog.DoPromoteSquad2();
    }

    /// <summary>The promotion is over, or left to itself: the hand has no more to show.</summary>
    static void EndPromotionLesson()
    {
        if (Lesson.PromoteSquad.End())
            Lesson.PromoteSquad.Learn();
    }
}
