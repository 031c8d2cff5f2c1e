namespace Dravon;

/// <summary>Rides on a moving part of its building until an animation lets it go.</summary>
public sealed class AIAction_TrackSpawnNode : AIAction
{
    /// <summary>The child of the character that sits on the part.</summary>
    public string RootOffsetName = "rootPosition";

    /// <summary>The part; if the building has none of this name, the building itself.</summary>
    public string TrackName = "Platform_Motion";

    /// <summary>It is only put there.</summary>
    public bool Once;

    public bool DeleteMe;
    public float Scale = -1;

    /// <summary>It is switched off until "wakevehicle".</summary>
    public bool Disable;

    SceneObject? tracked, rootOffset;

    public override string ActionTokenName => "squadintro";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        if (OwnerBrain.SpawnNode != null)
        {
            OwnerBrain.SetOwnerBuilding(fallbackToActiveBuilding: false); // the brain has not had a step yet
            if (OwnerBrain.OwnerBuilding.Alive is { } building)
                tracked = building.Host.Below(TrackName).Alive ?? building.Host;
            rootOffset = OwnerBrain.Host.Below(RootOffsetName);
        }

        if (Scale > 0)
            OwnerBrain.SetScale(Scale);
        if (Disable && OwnerBrain.AliveState != DravonGameController.AliveState.FrontEnd)
            OwnerBrain.Host.Active = false;
    }

    public override bool RemoveActionOnDeactivate() => true;

    public override int EvaluateWeight() => DeleteMe ? ActionWeights.FORCE_REMOVE
        : tracked == null ? ActionWeights.NEVER
        : ActionWeights.FORCE_ACTIVE_NO_OTHERS;

    public override void BrainActiveUpdate()
    {
        if (tracked == null)
            return;

        OwnerBrain.Transform.Position =
            tracked.Transform.Position - (rootOffset.Alive?.Transform.LocalPosition ?? default);
        OwnerBrain.Transform.Rotation = tracked.Transform.Rotation;
        if (!Once)
            return;

        OwnerBrain.Get<BounceMe>().Alive?.SetupPositioning(OwnerBrain.Transform.Position);
        DeleteMe = true;
    }

    public override void OnAnimEvent_AIBrainHandler(string s)
    {
        if (s == "wakevehicle")
            OwnerBrain.Host.Active = true;
        if (s != "releasevehicle")
            return;

        DeleteMe = true;
        SceneManager.AddToPartition(OwnerBrain.Host, PartitionID.Enemy);
    }
}
