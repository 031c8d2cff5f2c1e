namespace Dravon;

public sealed partial class RouteGenerator
{
    /// <summary>The cells behind the head of the running light.</summary>
    const int TrailLength = 6;

    float cellMarkerHighlightStepTime;
    int cellMarkerHighlightStep;

    public static Colour GetPierRouteColour(int pierNumberUI) => pierNumberUI switch
    {
        2 => new Colour(1, 0.22f, 1),
        3 => new Colour(0.56f, 0, 1),
        4 => Colour.Black,
        5 => new Colour(1, 0.45f, 0),
        6 => Colour.Blue,
        _ => Colour.Cyan,
    };

    /// <summary>Lights the current route for this step, pulsing and with a light that runs along it.</summary>
    /// <returns>The place in the route that the light has just entered; -1 while it stays.</returns>
    public int DisplayRouteCellMarkers(double time) => DisplayRouteCellMarkersInternal(
        CurrentRoute?.Route, hasHighlight: true, hasPulse: true, time, Colour.White, Colour.Red,
        ref cellMarkerHighlightStepTime, ref cellMarkerHighlightStep);

    /// <summary>The same for a pier's route, without the pulse; only the selected one has the light.</summary>
    public int DisplayRouteCellMarkers(int pierID, bool selectedPier, double time) => GetPierInfoByID(pierID) is { } pier
        ? DisplayRouteCellMarkersInternal(
            pier.Route, selectedPier, hasPulse: false, time, Colour.White, Colour.Red,
            ref pier.CellMarkerHighlightStepTime, ref pier.CellMarkerHighlightStep)
        : -1;

    public void DisableRouteCellMarkers()
    {
        foreach (var cell in Grid.Alive?.AllCells ?? [])
            cell.DisablePathMarker(fade: false);
    }

    public void DisableRouteCellMarkers(int pierID)
    {
        if (GetPierInfoByID(pierID) is not { Route: { } route } pier)
            return;

        foreach (var location in route)
            CellAt(location).Alive?.DisablePathMarker(fade: false);
        (pier.CellMarkerHighlightStepTime, pier.CellMarkerHighlightStep) = (0, 0);
    }

    static int DisplayRouteCellMarkersInternal(
        List<GridLocation>? routeCells, bool hasHighlight, bool hasPulse, double time, Colour baseMarkerColour,
        Colour highlightMarkerColour, ref float markerStepTime, ref int markerStep)
    {
        if (Grid.Alive is not { } grid || routeCells is not { Count: > 0 and var count })
            return -1;

        var alpha = hasPulse && time >= 0 ? ((float)Math.Cos(5 * time) + 1) * 0.125f + 0.75f : 1;
        foreach (var location in routeCells)
            grid.Cell(location).Alive?.EnablePathMarker(baseMarkerColour.WithAlpha(alpha), fade: false);

        if (!hasHighlight)
        {
            (markerStepTime, markerStep) = (0, 0);
            return -1;
        }

        var moved = AdvanceTrail(count, ref markerStepTime, ref markerStep);
        for (var behind = TrailLength; behind >= 0; behind--)
        {
            var colour = Colour.Lerp(highlightMarkerColour, baseMarkerColour, (float)behind / TrailLength);
            var index = ((markerStep - behind) % count + count) % count;
            grid.Cell(routeCells[index]).Alive?.EnablePathMarker(colour.WithAlpha(alpha), fade: false);
        }

        return moved ? markerStep : -1;
    }

    static bool AdvanceTrail(int cells, ref float time, ref int step)
    {
        // A little faster on a long route.
        var secondsPerCell = Maths.Lerp(0.1f, 0.075f, (cells - 15) / 35f);
        time += Clock.Delta;
        if (time <= secondsPerCell)
            return false;

        var steps = (int)(time / secondsPerCell);
        time -= secondsPerCell * steps;
        step = (step + steps) % cells;
        return true;
    }
}
