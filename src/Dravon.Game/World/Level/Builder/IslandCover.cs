/*
 * Shows or hides the cover of a segment together with its filler; each lookup wraps the segment
 * number, so a neighbour's number needs no check.
 */
namespace Dravon;

/// <summary>The wilderness over the land that the player has not opened yet.</summary>
public sealed class IslandCover : Script
{
    public List<IslandCoverSegment> CoverSegments = [];

    /// <summary>Played when a segment is opened.</summary>
    public TimelineController? CollapseTimeline;

    public void EnableSegment(int segment, bool state)
    {
        if (Entry(segment) is not { } entry)
            return;

        entry.Segment.Alive?.Active = state;
        foreach (var filler in entry.Filler)
            filler.Alive?.Active = state;
    }

    public void ShowAllBut(int[] unlockedSegments)
    {
        // Covering comes first: filler shared by two segments must end up open if either is
        // unlocked, and a later covering would hide it again.
        for (var segment = 0; segment < IslandCards.PierCount; segment++)
            EnableSegment(segment, true);
        foreach (var segment in unlockedSegments)
            EnableSegment(segment, false);
    }

    public SceneObject? GetSegment(int segment) => Entry(segment)?.Segment.Alive;

    public IslandCoverPivot? GetSegmentPivot(int segment) =>
        GetSegment(segment).Alive?.Below<IslandCoverPivot>(inactive: false);

    /// <summary>
    /// The second remainder lifts negatives: with n piers, -1 gives n - 1. Past the end of the
    /// list, the result is null.
    /// </summary>
    IslandCoverSegment? Entry(int segment) =>
        CoverSegments.ElementAtOrDefault(
            ((segment % IslandCards.PierCount) + IslandCards.PierCount) % IslandCards.PierCount);
}
