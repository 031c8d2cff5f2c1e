namespace Dravon;

/// <summary>Has all parts of a vehicle lit as from one point, without shadows.</summary>
public sealed class CarLightProbeAnchor : Script
{
    public Transform? Anchor;

    protected override void OnStarted()
    {
        if (Anchor == null)
            return;

        foreach (var renderer in Host.AllBelow<Renderer>())
            (renderer.ProbeAnchor, renderer.CastShadows, renderer.ReceiveShadows) = (Anchor, false, false);
    }
}
