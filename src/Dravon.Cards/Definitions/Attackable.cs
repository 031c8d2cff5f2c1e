namespace Dravon.Cards;

/// <summary>From where on the route a squad can attack what stands on a cell.</summary>
public enum Attackable
{
    Undefined = -1,
    None,
    RouteOnly,
    RouteAndAdjacent,
}
