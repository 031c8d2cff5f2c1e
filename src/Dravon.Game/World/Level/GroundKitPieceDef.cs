namespace Dravon;

/// <summary>One kind of ground.</summary>
public sealed class GroundKitPieceDef
{
    public bool CanBuildOn;
}
