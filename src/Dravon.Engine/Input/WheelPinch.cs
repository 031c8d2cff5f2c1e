namespace Dravon.Engine;

/// <summary>Two made-up fingers that part or close around the pointer as the wheel turns.</summary>
sealed class WheelPinch(Fingers fingers)
{
    const float StartShareOfWidth = 0.15f, GrowthPerNotch = 1.15f, ShareOfWayPerStep = 0.35f;
    const float LeastRadius = 4, MostWidths = 4;

    // They rest before they lift: so notches in a row are one gesture, and it does not end as a fling.
    const int RestSteps = 6;

    bool down;
    Vector2 centre;
    float radius, wantedRadius;
    int rested;

    /// <returns>False if that has to wait for the next step.</returns>
    public bool Turn(float notches, Vector2 pointer)
    {
        if (!down)
        {
            if (fingers.Touches.Length > 0)
                return !fingers.JustChanged(0); // a hand is on the picture: the wheel does nothing

            (down, centre) = (true, pointer);
            radius = wantedRadius = Window.Width * StartShareOfWidth;
            Place(touching: true);
        }

        var grown = wantedRadius * MathF.Pow(GrowthPerNotch, notches);
        wantedRadius = Math.Clamp(grown, LeastRadius, Window.Width * MostWidths);
        rested = 0;
        return true;
    }

    public void Step()
    {
        if (!down || fingers.JustChanged(0))
            return;

        var way = wantedRadius - radius;
        radius = MathF.Abs(way) < 0.5f ? wantedRadius : radius + way * ShareOfWayPerStep;
        down = way != 0 || ++rested < RestSteps;
        Place(down);
    }

    /// <summary>Makes room for a real finger.</summary>
    /// <returns>True if there is room already; else there will be in the next step.</returns>
    public bool Lift()
    {
        if (!down)
            return true;

        down = false;
        Place(touching: false);
        return false;
    }

    public void Forget() => down = false;

    void Place(bool touching)
    {
        fingers.Set(0, centre - new Vector2(radius, 0), touching, 0);
        fingers.Set(1, centre + new Vector2(radius, 0), touching, 0);
    }
}
