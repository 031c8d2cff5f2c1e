namespace Dravon;

/// <summary>Ground that hinders the member who stands on it.</summary>
public sealed class AISurfaceBehaviour : Script
{
    public enum SurfaceBehaviourModifier
    {
        None,
        Glue,
        Smoke,
    }

    [AlsoNamed("surfaceBehaviourModifier")] public SurfaceBehaviourModifier Modifier;
}
