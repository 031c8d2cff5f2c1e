namespace Dravon;

/// <summary>Swings the element on its object about its x and y axes.</summary>
public sealed class UIRotate3D : Script
{
    // Radians a second.
    public float SpeedX;
    public float SpeedY;

    // Degrees to either side.
    public float AmpX = 20;
    public float AmpY = 20;

    UIElement? element;
    double time;

    protected override void OnStarted() => element = Get<UIElement>();

    protected override void OnStep()
    {
        time += Clock.Delta;
        if (element != null)
            element.Rotation =
                new(AmpX * (float)Math.Sin(time * SpeedX), AmpY * (float)Math.Sin(time * SpeedY), element.Rotation.Z);
    }
}
