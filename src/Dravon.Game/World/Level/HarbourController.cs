namespace Dravon;

/// <summary>A quay at which barges dock.</summary>
public sealed partial class HarbourController : Script
{
    public enum HarbourID { Pvp, Rbase, SeaMines, Unused }

    [AlsoNamed("id")]
    public HarbourID ID;
}
