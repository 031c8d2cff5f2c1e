namespace Dravon;

/// <summary>Passes the hits on its object to another.</summary>
public sealed partial class HitInfoRedirector : Script
{
    public SceneObject? Target;
}
