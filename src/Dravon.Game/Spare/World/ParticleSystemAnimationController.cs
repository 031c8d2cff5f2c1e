namespace Dravon;

/// <summary>Scales the rate of the effect on its object by a parameter of an animator.</summary>
public sealed class ParticleSystemAnimationController : Script
{
    public Animator? Anim;
    public string CurveName = "";

    int curveHash;
    ParticleEffect? pSys;
    float maxEmission;

    protected override void OnStarted()
    {
        pSys = Get<ParticleEffect>();
        (maxEmission, curveHash) = (pSys.Alive?.EmissionRate ?? 0, Animator.Hash(CurveName));
    }

    protected override void OnStep()
    {
        if (Anim != null && pSys != null)
            pSys.EmissionRate = (int)(Anim.GetFloat(curveHash) * maxEmission);
    }
}
