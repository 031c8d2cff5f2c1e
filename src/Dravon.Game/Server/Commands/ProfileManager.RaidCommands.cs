/*
 * Sends the commands for missions, raids on other players and resource bases. Most pass their
 * arguments by position and leave the outcome to the caller's delegate. Some also store the answer
 * for later reading: starting a mission fills ProceedPlayMission, ending a raid fills
 * ProceedEndMission, and those that find or enter an opponent's island fill ProfilePeek through
 * TakePeek. The two stored results are cleared before their command is sent. Two commands that the
 * server has dropped throw instead of sending.
 */
namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>
    /// Sends a body whose three lists are null, so no mission is singled out.
    /// </summary>
    public void RequestAllMissionData(ServerResponseDel? del = null) =>
        Send("AllMissionDataQ", new CardMessageMulti(), del);

    public void RequestMissionData(string[] hashes, ServerResponseDel? del = null) =>
        Send("MissionDataQ", new CardMessageMulti(hashes), del);

    public void RequestStartMission(string missionHash, string jsonData, ServerResponseDel? del = null)
    {
        // Cleared first, so that the data of the previous mission cannot be taken for this one
        // while the answer is outstanding.
        ProceedPlayMission = null;
        Send(
            "StartMission",
            new CardMessageMulti([missionHash, jsonData]),
            del,
            line => ProceedPlayMission = line.Record<MetaProceedPlayMission>());
    }

    /// <summary>
    /// The result is serialized here, while jsonData goes in unchanged as the second text. Unlike
    /// RequestPvPAttackEnd, this stores nothing from the answer.
    /// </summary>
    public void RequestEndMission(MetaEndMissionData data, string jsonData, ServerResponseDel? del = null) =>
        Send("EndMission3", new CardMessageMulti([Json.Write(data), jsonData]), del);

    /// <summary>Fetches how these members of the cartel have done in one mission.</summary>
    public void RequestCartelMissionData(
        string hashe, IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        Send(
            "CartelMDQ",
            new CardMessageMulti(hashe, internalIDs),
            del,
            line => CartelMissionStats = Whole(line.Record<MetaMissionStat[]>()));

    /// <summary>
    /// Throws at the call itself, so the delegate is never called.
    /// </summary>
    [Obsolete("The server no longer knows this command.")]
    public void Deprecated_RequestPvEShufflePath(ServerResponseDel? del = null) =>
        throw new NotSupportedException("Removed");

    /// <summary>Tells the server that the player is here, so that nobody raids the island.</summary>
    public void RequestPvPHeartBeat(ServerResponseDel? del = null)
    {
        // Both values are sent as text, the current time first and the best connection time
        // second.
        string[] beat = [ServerTime.Tenths(Clock.UtcNow).ToString(), Transport.MetaConnectivityBestTime.ToString()];
        Send("PvPHeartBeat", new CardMessageMulti(beat), del);
    }

    public void RequestPvPGetTroopData(ServerResponseDel? del = null) => Send("PvPGetTroopData", del);

    /// <summary>
    /// The captain found is in ProfilePeek once the answer has been read, with the cards unpacked.
    /// </summary>
    public void RequestPvPFindEnemy(ServerResponseDel? del = null) => Send("PvPFindEnemy", del, TakePeek);

    /// <summary>
    /// The battle is named by the raw text of its time stamp, not by an id. An entry without a
    /// stamp sends an empty text.
    /// </summary>
    public void RequestPvPRevengeEnemy(MetaBattleLog blEntry, ServerResponseDel? del = null) =>
        Send("PvPRevengeEnemy", new CardMessageMulti(blEntry.TimeStamp?.RawString ?? ""), del, TakePeek);

    /// <summary>
    /// Throws like the other dropped command, and the delegate is not used.
    /// </summary>
    [Obsolete("The server no longer knows this command.")]
    public void RequestPvPShufflePath(ServerResponseDel? del = null) =>
        throw new NotSupportedException("Removed");

    /// <summary>
    /// The JSON is passed on as given, and the pier is the only number.
    /// </summary>
    public void RequestPvPAttackStart(string jsonData, int pier, ServerResponseDel? del = null) =>
        Send("PvPAttackStart", new CardMessageMulti(jsonData, pier), del);

    /// <summary>The search is paid back, and the next one finds the same captain.</summary>
    public void RequestPvPAttackExit(ServerResponseDel? del = null) => Send("PvPAttackExit", del);

    public void RequestPvPAttackEnd(MetaEndMissionData data, string jsonData, ServerResponseDel? del = null)
    {
        // Until the answer is read this stays null, so a reader cannot mistake the result of an
        // earlier raid for this one.
        ProceedEndMission = null;
        Send(
            "PvPAttackEnd3",
            new CardMessageMulti([Json.Write(data), jsonData]),
            del,
            line => ProceedEndMission = line.Record<MetaProceedEndMission>());
    }

    public void RequestPurchaseShield(int index, ServerResponseDel? del = null) =>
        Send("PvPBuyShield", new CardMessageMulti(index), del);

    public void RequestDailyStar(ServerResponseDel? del = null) => Send("DailyStar", del);

    public void RequestRBaseAdd(string friendlyID, ServerResponseDel? del = null) =>
        Send("RBaseAdd", new CardMessageMulti(friendlyID), del);

    /// <summary>
    /// Like RequestRBaseAttack, overwrites ProfilePeek, so a peek that is still needed must be read
    /// before the call.
    /// </summary>
    public void RequestRBaseEnter(string friendlyID, ServerResponseDel? del = null) =>
        Send("RBaseEnter", new CardMessageMulti(friendlyID), del, TakePeek);

    public void RequestRBaseHeartBeat(ServerResponseDel? del = null) => Send("RBaseHeartBeat", del);

    public void RequestRBaseMoveLand(int[] gridXYHs, ServerResponseDel? del = null) =>
        Send("RBaseMoveLand", new CardMessageMulti(gridXYHs), del);

    public void RequestRBaseMoveItems(MetaMultiMove[] metaMultiMove, ServerResponseDel? del = null) =>
        Send("RBaseMoveItems", new CardMessageMulti(Json.Write(metaMultiMove)), del);

    /// <summary>
    /// Has the same layout as RequestMoveLandAndItems: the moves as one JSON text, the cells as
    /// plain numbers.
    /// </summary>
    public void RequestRBaseMoveLandAndItems(
        int[] gridXYHs, MetaMultiMove[] metaMultiMove, ServerResponseDel? del = null) =>
        Send("RBaseMoveLandNItems", new CardMessageMulti(Json.Write(metaMultiMove), gridXYHs), del);

    public void RequestRBaseMovePaths(int[] paths, ServerResponseDel? del = null) =>
        Send("RBaseMovePaths", new CardMessageMulti(paths), del);

    public void RequestRBaseExit(ServerResponseDel? del = null) => Send("RBaseExit", del);

    public void RequestRBaseAttack(string friendlyID, ServerResponseDel? del = null) =>
        Send("RBaseAttack", new CardMessageMulti(friendlyID), del, TakePeek);

    public void RequestRBaseAttackStart(ServerResponseDel? del = null) => Send("RBaseAttackStart", del);

    /// <summary>
    /// Sends the same two texts as RequestPvPAttackEnd but leaves ProceedEndMission alone, so the
    /// caller must take the outcome from its delegate.
    /// </summary>
    public void RequestRBaseAttackEnd(MetaEndMissionData data, string jsonData, ServerResponseDel? del = null) =>
        Send("RBaseAttackEnd", new CardMessageMulti([Json.Write(data), jsonData]), del);

    public void RequestRBaseAttackExit(ServerResponseDel? del = null) => Send("RBaseAttackExit", del);

    /// <summary>Asks for another occupant of a resource base.</summary>
    public void RequestRBaseSpin(string friendlyID, ServerResponseDel? del = null) =>
        Send("RBaseSpin", new CardMessageMulti(friendlyID), del);
}
