namespace Dravon;

/// <summary>Where one layout of the HUD puts an object, and how large.</summary>
public sealed class HUDPositionSettings
{
    public HUD_3DHUDPositioner.LCR PositioningLCR = HUD_3DHUDPositioner.LCR.Centre;
    public HUD_3DHUDPositioner.TMB PositioningTMB = HUD_3DHUDPositioner.TMB.Middle;
    public float NormalisedPositionX, NormalisedPositionY, NormalisedScale;
}
