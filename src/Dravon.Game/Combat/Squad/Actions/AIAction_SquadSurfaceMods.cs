using Modifier = Dravon.AISurfaceBehaviour.SurfaceBehaviourModifier;

namespace Dravon;

/// <summary>Finds out whether the active member stands in glue or in smoke.</summary>
public sealed class AIAction_SquadSurfaceMods : AIAction_SquadMember
{
    readonly List<RayHit> hits = [];

    public bool EffectGlue { get; private set; }

    /// <summary>He cannot fire.</summary>
    public bool EffectSmoke { get; private set; }

    public override string ActionTokenName => "squadsurfacemods";

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;

    public override void BrainAwakeUpdate()
    {
        if (IsActiveSquadMember())
            CheckForSurfaceBehaviour();
    }

    public override string ActionStatus() => $"{BasicStatus()}\nSmoke {EffectSmoke}\nGlue {EffectGlue}";

    void CheckForSurfaceBehaviour()
    {
        EffectGlue = EffectSmoke = false;
        hits.Clear();
        var down = new Ray(OwnerBrain.Transform.Position + Vector3.Up, Vector3.Down);
        Physics.RayAll(down, 2, 1 << (int)Layers.User_CarSurface, hits);
        foreach (var hit in hits)
        {
            var surface = hit.Collider.Get<AISurfaceBehaviour>().Alive?.Modifier;
            EffectGlue |= surface == Modifier.Glue;
            EffectSmoke |= surface == Modifier.Smoke;
        }

        var fights =
            Mode == DravonGameController.GameMode.SectionPlay && !OwnerBrain.IsDead && !IsBuildingBeingDestroyed();
        HUD_UI2D.ShowGround(glue: fights && EffectGlue, smoke: fights && EffectSmoke);
    }
}
