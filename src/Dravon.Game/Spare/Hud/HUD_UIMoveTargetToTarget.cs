namespace Dravon;

/// <summary>Holds its object on the way between two others.</summary>
public sealed class HUD_UIMoveTargetToTarget : Script
{
    public SceneObject? SrcTarget, DstTarget;
    public float LerpPos;

    protected override void OnStep()
    {
        if (SrcTarget != null && DstTarget != null)
            Transform.Position = Vector3.LerpClamped(SrcTarget.Transform.Position, DstTarget.Transform.Position, LerpPos);
    }
}
