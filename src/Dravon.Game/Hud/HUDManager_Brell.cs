namespace Dravon;

/// <summary>The registry of this game's HUD.</summary>
public sealed partial class HUDManager_Brell : HUDManager
{
    public void WarmUpHUDFonts()
    {
    }
}
