namespace Dravon;

/// <summary>The attack on one building at a stop of the route.</summary>
public sealed class RouteSectionAttack
{
    /// <summary>The direction from the stop's cell to the building; -1 if they are not neighbours.</summary>
    public int AttackIndex;
    public GridLocation BuildingLocation;
    public RouteSectionPositioner Positioner;
}
