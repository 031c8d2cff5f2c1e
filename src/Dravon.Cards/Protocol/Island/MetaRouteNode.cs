namespace Dravon.Cards;

/// <summary>One step of a route over the map's plots.</summary>
public sealed class MetaRouteNode
{
    public enum Direction { None, North, East, South, West }

    public int ID, PlotID, Row, Column;
    public Direction IncomingDirection, OutgoingDirection;
}
