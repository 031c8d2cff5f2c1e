namespace Dravon;

/// <summary>A part that can be shot off a building.</summary>
public sealed class BuildingDestructible : Script
{
    public SceneObject? DestroyedEffect;

    /// <summary>What is left in its place.</summary>
    public SceneObject? DestroyedObject;
    public string EffectPositionName = "FX_Position";

    /// <summary>It breaks after all the others.</summary>
    public bool FinalDestructible;

    /// <returns>False for a part without an effect, which does not break.</returns>
    public bool CreateDestroyedEffect(HitInfo hit)
    {
        if (DestroyedEffect == null)
            return false;

        Leave(DestroyedEffect, (Host.Below(EffectPositionName).Alive ?? Host).Transform);
        if (DestroyedObject != null)
            Leave(DestroyedObject, Transform);
        return true;
    }

    void Leave(SceneObject template, Transform at) =>
        template.Copy(at.Position, at.Rotation).Transform.SetParent(Transform.Parent);
}
