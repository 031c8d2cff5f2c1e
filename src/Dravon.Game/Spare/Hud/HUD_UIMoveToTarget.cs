namespace Dravon;

/// <summary>Holds its object on the way from where it started to another.</summary>
public sealed class HUD_UIMoveToTarget : Script
{
    public SceneObject? Target;
    public float LerpPos;

    Vector3 originalPos;

    protected override void OnStarted() => originalPos = Transform.Position;

    protected override void OnStep()
    {
        if (Target != null)
            Transform.Position = Vector3.LerpClamped(originalPos, Target.Transform.Position, LerpPos);
    }
}
