using static Dravon.UITutorialArrow;

namespace Dravon;

// Where the tutorial's arrow points on this screen.
public sealed partial class MenuMode_Squad
{
    const string OutOfMedals = "upgradeSquadOutOfMedals";

    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    /// <summary>False as soon as the player has chosen another screen.</summary>
    static bool StripShowsSquad =>
        ModalBottomStripDialog.GetDialog().Alive?.GetBottomStripMenuMode() == MenuModes.Squad;

    void UpdateTutorialArrow()
    {
        if (UITutorialArrowHelpers.CurrentType == UITutorialArrowHelpers.TutorialType.EquipSquad && StripShowsSquad
            && PointAtSwap())
            return;

        if (UITutorialArrowHelpers.GetFocusOn_Squad() is { } lesson)
            PointAtPupil(lesson);
    }

    /// <returns>False while the better member has no tile yet.</returns>
    bool PointAtSwap()
    {
        var (grid, better) = (pageMySquad.Collection, Lessons.EquipSquadNew);
        if (!grid.GetCardLocation(better, out _)
            || pageMySquad.Squad.FindCardElement(Lessons.EquipSquadOld).Alive is not { } seat)
        {
            UITutorialArrowHelpers.EndHint(); // there is nothing left to swap, and other lessons wait for it
            return true;
        }

        grid.FocusOnCard(better, immediate: true);
        if (grid.FindCardElement(better).Alive is not { } tile)
            return false;

        TrackBetween(tile, seat, UITutorialArrowHelpers.TutorialType.EquipSquad);
        return true;
    }

    void PointAtPupil(TutorialEventManager.TutorialData lesson)
    {
        var named = lesson.Data.FirstOrDefault();
        var pupil = named == null ? null : SquadCardDefinition.GetOwnedCard(named, ProfileManager.Instance.Rules);
        if (CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(pupil?.FID) is { Rank: > 1 })
        {
            GiveUp(TutorialDialog.UpgradeSquadB, TutorialDialog.PromoteSquad);
        }
        else if (lesson.FriendlyID == TutorialDialog.UpgradeSquad && Lessons.CheckDone(OutOfMedals))
        {
            Track(ModalTopStripDialog.GetUIBackButton(), Position.Left, lesson.FriendlyID);
        }
        else if (pupil == null)
        {
            if (named != null && lesson.FriendlyID == TutorialDialog.UpgradeSquad)
                GiveUp(TutorialDialog.UpgradeSquad);
        }
        else if (pageMySquad.Squad.FindCardElement(pupil.IID).Alive is { } seat)
        {
            if (StripShowsSquad)
                Track(seat, Position.Below, lesson.FriendlyID);
        }
        else
        {
            // A tile is made only when it comes into view.
            if (pageMySquad.Collection.FindCardElement(pupil.IID) == null)
                pageMySquad.Collection.FocusOnCard(pupil.IID, immediate: true);
            if (!pageMySquad.Collection.TutorialTrackCard(FriendlyIDs.Base(named!), cardID: null, lesson.FriendlyID))
                GiveUp(lesson.FriendlyID);
        }

        static void GiveUp(params string[] lessons) => Array.ForEach(lessons, Lessons.Consume);
    }
}
