namespace Dravon;

/// <summary>A piece of a skin that hangs on one bone of the rig.</summary>
public sealed class MoveObjectToRig : Script
{
    public string TargetBoneName = "";
}
