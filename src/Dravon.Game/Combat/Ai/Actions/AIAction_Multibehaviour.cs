namespace Dravon;

/// <summary>Gives the brain several presets to switch between, and starts it on the first.</summary>
public class AIAction_Multibehaviour : AIAction
{
    /// <summary>Parted by commas.</summary>
    public string AiActionsPresets = "";

    public override string ActionTokenName => "multibehaviour";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        foreach (var name in AiActionsPresets.Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            // A preset that lists itself would otherwise be applied from within itself without end.
            if (OwnerBrain.MultiActions.Any(held => held.MultiActionName == name))
                continue;

            OwnerBrain.AddMultiActionString(name, AIBrainManager.PresetPrefix + name);
            OwnerBrain.SetMultiActionIndex(0, forceChange: true);
            OwnerBrain.SpawnNode.Alive?.RespawnCount = 0;
        }
    }

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;
}
