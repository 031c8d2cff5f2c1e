namespace Dravon;

/// <summary>Any figure that can be hit.</summary>
public partial class CharController : Script
{
    /// <summary>It gets a health bar at its first hit.</summary>
    public bool RequiresHealthHUD;
}
