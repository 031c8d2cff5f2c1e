using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// Where the hand points on this screen.
public sealed partial class MenuMode_Squad
{
    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    /// <returns>None while somebody slides between bench and boat.</returns>
    public override HandSpot? SpotFor(Lesson lesson)
    {
        if (!barracksSetupFinished || lesson.Screen != Mode)
            return null;

        var (bench, card, swaps) = (pageMySquad.Collection, CardFor(lesson), lesson == Lesson.EquipSquad);
        var seat = pageMySquad.Squad.FindCardElement(swaps ? Lessons.EquipSquadOld : card);
        if (seat != null && !swaps)
            return new(seat, Below);
        if ((seat == null && swaps) || !bench.GetCardLocation(card, out _))
            return null;

        return bench.FindCardElement(card).Alive is { } tile
            ? new(tile, swaps ? AboveMoving : Below, DragTo: seat)
            : new(bench.List, BottomEdge);
    }

    /// <summary>A card on the bench has a tile only when it is in view.</summary>
    public override void OnHandMoved(HandSpot spot)
    {
        if (spot.Element != null && Lesson.Current is { } lesson)
            pageMySquad.Collection.FocusOnCard(CardFor(lesson), immediate: true);
    }

    static MetaID? CardFor(Lesson lesson) =>
        lesson == Lesson.EquipSquad ? Lessons.EquipSquadNew : lesson.Pupil?.IID;
}
