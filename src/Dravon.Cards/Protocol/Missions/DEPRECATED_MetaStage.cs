/*
 * Keeps the player's results for an older stage beside its description. ToString copes with a
 * missing description by leaving the type blank, and omits the entry costs when there are none.
 */
namespace Dravon.Cards;

/// <summary>The player's record of one older stage.</summary>
public sealed class DEPRECATED_MetaStage
{
    public DEPRECATED_StageSpreadSheet? StageSS;
    public int Score, Played, Won;
    public bool Completed;

    public override string ToString()
    {
        var costs = StageSS?.EntryConsume is { Length: > 0 } entry ? $"entryConsume\n{string.Join('\n', entry)}\n" : "";
        return $"Type : {StageSS?.Type}\nScore : {Score}\nPlayed : {Played}\nWon : {Won}\n" +
            $"Completed : {Completed}\n{costs}";
    }
}
