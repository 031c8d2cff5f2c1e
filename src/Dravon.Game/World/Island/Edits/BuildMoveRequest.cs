namespace Dravon;

/// <summary>A building's new place, waiting to be sent.</summary>
/// <param name="Flags"><see cref="Removed"/> takes the building out of a layout.</param>
public sealed record BuildMoveRequest(string CardID, int Row, int Column, int GridA, int Flags, bool EditRBase)
{
    public const int Removed = 1;

    public BuildMoveRequest() : this("", 0, 0, 0, 0, false)
    {
    }

    public void GetChangeData(List<MetaMultiMove2> moves) =>
        moves.Add(new MetaMultiMove2 { InternalID = CardID, XYAFs = [Column, Row, GridA, Flags] });

    public void GetChangeData(List<MetaMultiMove> moves) =>
        moves.Add(new MetaMultiMove { InternalID = CardID, XYAs = [Column, Row, GridA] });
}
