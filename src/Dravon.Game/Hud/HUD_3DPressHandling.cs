namespace Dravon;

// Later: finds the 3D buttons of the HUD under the fingers.
public sealed class HUD_3DPressHandling : Script
{
    public static bool MouseOverButton() => false;
}
