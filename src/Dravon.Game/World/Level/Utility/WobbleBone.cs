namespace Dravon;

/// <summary>A bone that shakes with its owner's spring.</summary>
public sealed class WobbleBone
{
    public Transform? WobbleTransform;
    public bool LockZaxis, LockXaxis;
    public float WobbleScale = 1;
    public bool LocalRotation = true;

    /// <summary>A clip poses it, so its rest must be read anew in each step.</summary>
    public bool IsAnimBone;

    Quaternion baseRot = Quaternion.Identity;

    public void SetInitialRot()
    {
        if (WobbleTransform != null)
            baseRot = LocalRotation ? WobbleTransform.LocalRotation : WobbleTransform.Rotation;
    }

    public void UpdateWobble(Vector2 forces)
    {
        var angles = forces * WobbleScale;
        var rotation = baseRot * Quaternion.Euler(LockXaxis ? 0 : angles.X, 0, LockZaxis ? 0 : angles.Y);
        if (LocalRotation)
            WobbleTransform.Alive?.LocalRotation = rotation;
        else
            WobbleTransform.Alive?.Rotation = rotation;
    }
}
