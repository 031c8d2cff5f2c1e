namespace Dravon;

/// <summary>Shows the version of an effect that suits the definition of the interface.</summary>
public sealed class RetinaParticleDisable : Script
{
    public SceneObject? RetinaParticles, NonRetinaParticles;

    protected override void OnEnabled() => Choose();

    protected override void OnStarted() => Choose();

    void Choose()
    {
        var isHD = UIManager.Definition == UIDefinition.HD;
        RetinaParticles.Alive?.Active = isHD;
        NonRetinaParticles.Alive?.Active = !isHD;
    }
}
