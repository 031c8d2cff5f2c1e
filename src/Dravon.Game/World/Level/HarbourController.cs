namespace Dravon;

/// <summary>A quay at which barges dock.</summary>
public sealed partial class HarbourController : UISelectable
{
    public enum HarbourID { Pvp, Rbase, SeaMines, Unused }

    [AlsoNamed("id")]
    public HarbourID ID;

    public bool CanCameraTrack;

    public override bool CanShowRewards() => false;

    // Later: asks its docks.
    /// <returns>Its dock; -1 if no barge is on its way.</returns>
    public int GetBargeSailingIn() => -1;

    // Later: the barge that lies there.
    public UIRewardBarge? GetRewardBarge(int dock) => null;
}
