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
        if (Lesson.EquipSquad.IsCurrent && StripShowsSquad
            && PointAtSwap())
            return;

        if (Lesson.Current is { Screen: MenuModes.Squad } lesson && lesson != Lesson.EquipSquad)
            PointAtPupil(lesson);
    }

    /// <returns>False while the better member has no tile yet.</returns>
    bool PointAtSwap()
    {
        var (grid, better) = (pageMySquad.Collection, Lessons.EquipSquadNew);
        if (!grid.GetCardLocation(better, out _)
            || pageMySquad.Squad.FindCardElement(Lessons.EquipSquadOld).Alive is not { } seat)
        {
            Lesson.EndGiven(); // there is nothing left to swap, and other lessons wait for it
            return true;
        }

        grid.FocusOnCard(better, immediate: true);
        if (grid.FindCardElement(better).Alive is not { } tile)
            return false;

        TrackBetween(tile, seat, Lesson.EquipSquad);
        return true;
    }

    void PointAtPupil(Lesson lesson)
    {
        var pupil = lesson.Target is { } named ? SquadCardDefinition.GetOwnedCard(named, ProfileManager.Instance.Rules) : null;
        if (CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(pupil?.FID) is { Rank: > 1 })
        {
            Lesson.UpgradeSquadB.Learn();
            Lesson.PromoteSquad.Learn();
        }
        else if (lesson == Lesson.UpgradeSquad && Lessons.CheckDone(OutOfMedals))
        {
            Track(ModalTopStripDialog.GetUIBackButton(), Position.Left, lesson);
        }
        else if (pupil == null)
        {
            lesson.Learn();
        }
        else if (pageMySquad.Squad.FindCardElement(pupil.IID).Alive is { } seat)
        {
            if (StripShowsSquad)
                Track(seat, Position.Below, lesson);
        }
        else
        {
            // A tile is made only when it comes into view.
            if (pageMySquad.Collection.FindCardElement(pupil.IID) == null)
                pageMySquad.Collection.FocusOnCard(pupil.IID, immediate: true);
            if (!pageMySquad.Collection.TutorialTrackCard(FriendlyIDs.Base(lesson.Target!), cardID: null, lesson))
                lesson.Learn();
        }
    }
}
