using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// Where the hand points on this screen.
public sealed partial class MenuMode_Squad
{
    public override HandSpot? SpotFor(Lesson lesson) => !barracksSetupFinished || lesson.Screen != Mode ? null
        : lesson == Lesson.EquipSquad ? SpotForSwap()
        : SpotForPupil(lesson);

    /// <returns>None while the better member has no tile yet.</returns>
    HandSpot? SpotForSwap()
    {
        var (grid, better) = (pageMySquad.Collection, TutorialEventManager.Instance.EquipSquadNew);
        if (!grid.GetCardLocation(better, out _)
            || pageMySquad.Squad.FindCardElement(TutorialEventManager.Instance.EquipSquadOld).Alive is not { } seat)
        {
            Lesson.EquipSquad.End(); // there is nothing left to swap, and other lessons wait for it
            return null;
        }

        grid.FocusOnCard(better, immediate: true);
        return grid.FindCardElement(better).Alive is { } tile ? new(tile, AboveMoving, DragTo: seat) : null;
    }

    HandSpot? SpotForPupil(Lesson lesson)
    {
        var (grid, pupil) = (pageMySquad.Collection, TutorialDialog.PupilOf(lesson)?.Card);
        if (pageMySquad.Squad.FindCardElement(pupil?.IID).Alive is { } seat)
            return new(seat, Below);

        if (pupil == null || !grid.GetCardLocation(pupil.IID, out _))
        {
            lesson.Learn(); // there is nobody to train, and other lessons wait for it
            return null;
        }

        // A tile is made only when it comes into view.
        if (grid.FindCardElement(pupil.IID) == null)
            grid.FocusOnCard(pupil.IID, immediate: true);
        return grid.FindCardElement(pupil.IID).Alive is { } tile ? new(tile, Below) : null;
    }
}
