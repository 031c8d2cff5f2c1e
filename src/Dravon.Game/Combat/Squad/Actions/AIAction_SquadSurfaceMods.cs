using Modifier = Dravon.AISurfaceBehaviour.SurfaceBehaviourModifier;

namespace Dravon;

/// <summary>Finds out what holds the active member up: glue, smoke, or that he fires at nobody.</summary>
public sealed class AIAction_SquadSurfaceMods : AIAction_SquadMember
{
    /// <summary>Who stands further aside than this share of the playfield's width is missed.</summary>
    const float Lane = 0.06f;

    /// <summary>A player who looks has found someone by then.</summary>
    const float SecondsBeforeWords = 5;

    readonly List<RayHit> hits = [];
    float secondsWithoutPrey;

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
        secondsWithoutPrey = fights && FiresAtNobody() ? secondsWithoutPrey + Clock.Delta : 0;
        var misses = MathF.Min(secondsWithoutPrey, TintChildMaterials.SecondsSinceHit) > SecondsBeforeWords;
        HUD_UI2D.ShowTrouble(glue: fights && EffectGlue, smoke: fights && EffectSmoke, misses);
    }

    bool FiresAtNobody() =>
        TargetMarkerManager.Instance.ListActiveTM.Exists(marker => marker.Matches(AIAction_SquadFire2.Prey))
        && AIAction_SquadFire2.GetBestTargetMarker(
            OwnerBrain.VNormalisedScreen, AIAction_SquadFire2.Prey, Lane) == null;
}
