namespace Dravon;

/// <summary>A mode in which an action does its work.</summary>
public abstract class AIActionLogicMode(AIAction ownerAction) : LogicMode
{
    protected AIBrain OwnerBrain => ownerAction.OwnerBrain;
}

/// <summary>The mode in which every action rests.</summary>
public sealed class ALM_Inactive : LogicMode;
