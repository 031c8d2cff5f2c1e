using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// Where the hand points on this screen, and the lesson on promotions.
public partial class MenuMode_SquadMember
{
    public override HandSpot? SpotFor(Lesson lesson)
    {
        if (lesson == Lesson.GeneralBuff)
            return new(rankStrip.GetGeneralRankButton(), RightEdge);
        if (lesson.Screen == MenuModes.NoMode)
            return null;

        return lesson.Screen == MenuModes.Squad && GetSquadCard(-1) is { } card && lesson.Pupil?.IID == card.IID
            ? new(card.UnderConstruction() ? ItemInfoStrip.GetButtonFinish() : ItemInfoStrip.GetButtonLevelUp(), Above)
            : new(ModalTopStripDialog.GetUIBackButton(), Below); // beside it stands the name
    }

    public override void OnHandMoved(HandSpot spot)
    {
        if (Lesson.UpgradeSquad.IsCurrent && spot.Element != null && spot.Element == ItemInfoStrip.GetButtonLevelUp())
            TutorialDialog.DoUpgradeSquad2();
    }

    static void NoticePromotion(MetaCard? card)
    {
        if (Lesson.PromoteSquad.IsLearnt || !(Lesson.PromoteSquad.IsDue || Lesson.PromoteSquad.Pupil?.IID == card?.IID))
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
