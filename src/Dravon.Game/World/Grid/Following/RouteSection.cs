namespace Dravon;

/// <summary>A stop on the route: the landing, or a cell from which buildings are attacked.</summary>
public sealed class RouteSection
{
    public GridLocation Location = RouteGenerator.NullLocation;
    public bool AttackRequired;
    public RouteSectionPositioner Positioner;
    public readonly List<RouteSectionAttack> AttackInfo = [];
}
