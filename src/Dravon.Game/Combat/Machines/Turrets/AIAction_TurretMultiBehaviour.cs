using AliveState = Dravon.DravonGameController.AliveState;

namespace Dravon;

/// <summary>
/// Gives a gun one preset for each <see cref="AliveState"/> that it can have, in their order. Each must name this action
/// again.
/// </summary>
public sealed class AIAction_TurretMultiBehaviour : AIAction_Multibehaviour
{
    /// <summary>It rests while the squad is at the headquarters.</summary>
    public bool DisableAtHQ;

    AliveState aliveState = AliveState.Unset;

    public override string ActionTokenName => "turretmultibehaviour";

    static bool FightIsAtHeadquarters =>
        DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true).Alive?.BuildingSubType
        == BuildingCardDefinition.BuildingSubTypeHomeBase;

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        OwnerBrain.Host.Below<TintChildMaterials>().Alive?.IsActiveTarget = false;
        Fighter.Alive?.AutokillOnDisable = false;
    }

    public override void BrainAwakeUpdate()
    {
        var state = DisableAtHQ && FightIsAtHeadquarters ? AliveState.Inactive : OwnerBrain.AliveState;
        if (state == aliveState)
            return;

        aliveState = state;
        if (state is >= AliveState.Inactive and <= AliveState.FrontEnd)
        {
            OwnerBrain.SetMultiActionIndex((int)state, forceChange: false);
            OwnerBrain.OkToDamage = state == AliveState.Attack;
        }

        OwnerBrain.Get<TurretController>().Alive?.OnNewModeActivate();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()} Alive State {aliveState} Brain Alive State {OwnerBrain.AliveState}";
}
