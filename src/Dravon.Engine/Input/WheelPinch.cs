namespace Dravon.Engine;

/// <summary>Two made-up fingers that part or close as the wheel turns, and circle as the right button drags.</summary>
sealed class WheelPinch(Fingers fingers)
{
    const float StartShareOfWidth = 0.15f, GrowthPerNotch = 1.15f, ShareOfWayPerStep = 0.35f;
    const float LeastRadius = 4, MostWidths = 4;

    // They rest before they lift: so notches in a row are one gesture, and it does not end as a fling.
    const int RestSteps = 6;

    const float TwistRadiansPerWidth = MathF.PI;

    bool down;
    float angle;
    float? twistStartX;
    Vector2 centre;
    float radius, wantedRadius;
    int rested;

    public bool IsDown => down;

    /// <summary>What gestures are measured by.</summary>
    static int ShortSide => Math.Min(Window.Width, Window.Height);

    /// <returns>False if that has to wait for the next step.</returns>
    public bool Turn(float notches, Vector2 pointer)
    {
        if (!down)
        {
            if (fingers.Touches.Length > 0)
                return !fingers.JustChanged(0); // a hand is on the picture: the wheel does nothing

            Land(pointer);
        }

        var grown = wantedRadius * MathF.Pow(GrowthPerNotch, notches);
        wantedRadius = Math.Clamp(grown, LeastRadius, ShortSide * MostWidths);
        rested = 0;
        return true;
    }

    /// <summary>Lands them around the middle of the picture, until <see cref="Lift"/>.</summary>
    public void BeginTwist(Vector2 pointer)
    {
        Land(new Vector2(Window.Width, Window.Height) / 2);
        twistStartX = pointer.X;
    }

    public void Follow(Vector2 pointer)
    {
        if (twistStartX is { } start)
            angle = (pointer.X - start) / ShortSide * TwistRadiansPerWidth;
    }

    public void Step()
    {
        if (!down || fingers.JustChanged(0))
            return;

        var way = wantedRadius - radius;
        radius = MathF.Abs(way) < 0.5f ? wantedRadius : radius + way * ShareOfWayPerStep;
        down = way != 0 || twistStartX != null || ++rested < RestSteps;
        Place(down);
    }

    /// <summary>Makes room for a real finger.</summary>
    /// <returns>False if that has to wait for the next step.</returns>
    public bool Lift()
    {
        if (!down)
            return true;
        if (fingers.JustChanged(0))
            return false;

        Forget();
        Place(touching: false);
        return false;
    }

    public void Forget() => (down, twistStartX) = (false, null);

    void Land(Vector2 around)
    {
        // The first finger decides who gets the gesture, so it must not come down beyond the picture's edge.
        (down, centre) = (true, around);
        radius = wantedRadius = ShortSide * StartShareOfWidth;
        angle = around.X < radius ? MathF.PI : 0;
        Place(touching: true);
    }

    void Place(bool touching)
    {
        var arm = new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * radius;
        fingers.Set(0, centre - arm, touching, 0);
        fingers.Set(1, centre + arm, touching, 0);
    }
}
