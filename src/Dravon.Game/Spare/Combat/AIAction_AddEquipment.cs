/*
 * Creates each listed piece of equipment once, when the action is initialised; after that it only
 * reports a constant background weight.
 */
namespace Dravon;

/// <summary>Hangs equipment on the character.</summary>
public sealed class AIAction_AddEquipment : AIAction
{
    public List<string> EquipmentList = [];

    public override string ActionTokenName => "addequipment";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        if (OwnerBrain.OwnerEnemyController == null)
            return;

        // Empty entries in the list are skipped.
        foreach (var id in EquipmentList.Where(id => id.Length > 0))
            EnemyManager.CreateEnemyEquipment(id, OwnerBrain.OwnerEnemyController);
    }

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;
}
