/*
 * Sends the commands that build on, collect from and reshape the island. Flat number lists
 * describe the land: raising cell (3, 5) to 2 and lowering cell (4, 5) to 0 gives 3, 5, 2, 4, 5,
 * 0. Item moves are written as one JSON text, so they can share a body with such a list. Where the
 * numbers already hold a layout index, the land goes as JSON text too. No answer is stored here;
 * callers learn the outcome through their delegate.
 */
namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>
    /// The order in the numbers is column, row, angle: building at column 4, row 7 with angle 90
    /// sends 4, 7, 90.
    /// </summary>
    public void RequestStartBuilding(
        string friendlyID, int gridX, int gridY, int angle, ServerResponseDel? del = null) =>
        Send("StartBuilding", new CardMessageMulti(friendlyID, [gridX, gridY, angle]), del);

    public void RequestCollectCommodity(IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        Send("CollectCommodity", new CardMessageMulti(internalIDs), del);

    /// <summary>Loads attributes into a building, by slot.</summary>
    public void RequestAttachConsumable(MetaID internalID, string[] friendlyIDs, ServerResponseDel? del = null) =>
        Send("AssignConsumable2", new CardMessageMulti(internalID, friendlyIDs), del);

    public void RequestSpinBuildBuff(MetaID internalID, ServerResponseDel? del = null) =>
        Send("SpinBuildBuff", new CardMessageMulti(internalID), del);

    public void RequestOverload(MetaID internalID, ServerResponseDel? del = null) =>
        Send("Overload", new CardMessageMulti(internalID), del);

    /// <summary>
    /// A body has only one list of texts, so each array is packed into a JSON text of its own:
    /// themes at 0, weathers at 1. Sent loose, the two could not be told apart.
    /// </summary>
    public void RequestSetIslandData(
        int currentLayout, string[] themes, string[] weathers, ServerResponseDel? del = null) =>
        Send("SetIslandData", new CardMessageMulti([Json.Write(themes), Json.Write(weathers)], currentLayout), del);

    /// <summary>
    /// All moves travel in one text, so they arrive as a single command.
    /// </summary>
    public void RequestMoveItems(MetaMultiMove[] metaMultiMove, ServerResponseDel? del = null) =>
        Send("MoveItems", new CardMessageMulti(Json.Write(metaMultiMove)), del);

    /// <param name="gridXYHs">Column, row and new height of each changed cell.</param>
    public void RequestMoveLand(int[] gridXYHs, ServerResponseDel? del = null) =>
        Send("MoveLand", new CardMessageMulti(gridXYHs), del);

    /// <param name="gridXYHs">Column, row and new height of each changed cell.</param>
    public void RequestMoveLandAndItems(int[] gridXYHs, MetaMultiMove[] metaMultiMove, ServerResponseDel? del = null) =>
        Send("MoveLandNItems", new CardMessageMulti(Json.Write(metaMultiMove), gridXYHs), del);

    /// <param name="gridXYHs">Column, row and new height of each changed cell.</param>
    public void RequestMoveLandAndItems2(
        int layoutIndex, int[] gridXYHs, MetaMultiMove2[] metaMultiMove, ServerResponseDel? del = null) =>
        Send(
            "MoveLandNItems2",
            new CardMessageMulti([Json.Write(metaMultiMove), Json.Write(gridXYHs)], layoutIndex),
            del);

    /// <summary>
    /// The order matters: the source layout is first and the target second. Swapped, the copy would
    /// run the other way.
    /// </summary>
    public void RequestCopyLandNItems(int fromLayout, int toLayout, ServerResponseDel? del = null) =>
        Send("CopyLandNItems", new CardMessageMulti([fromLayout, toLayout]), del);

    /// <param name="paths">The whole stream of the pier paths.</param>
    public void RequestMovePaths(int[] paths, ServerResponseDel? del = null) =>
        Send("MovePaths", new CardMessageMulti(paths), del);

    /// <param name="gridXYs">Column and row of a cell of the archipelago.</param>
    public void RequestUncoverArch(int[] gridXYs, ServerResponseDel? del = null) =>
        Send("UncoverArch", new CardMessageMulti(gridXYs), del);
}
