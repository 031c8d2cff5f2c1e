/*
 * Sends the debug commands, packing arguments into a body by position and passing the caller's
 * delegate on to Send. A few also change the local profile before the command goes out, without
 * waiting for the answer: the login permutation and the mission records are reset at once. The
 * level-up first picks the cards to consume from the local card list and then hands over to the
 * ordinary RequestLevelUpSpecific. Fetching an enemy stores the answer in ProfilePeek through
 * TakePeek.
 */
namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>
    /// The title, body and address take positions 0 to 2, so the extras begin at 3. In the numbers,
    /// the card flag comes before the auto action flag.
    /// </summary>
    public void DebugRequestAddPost(
        bool card, string title, string body, string urlOrFriendly, string[] extras, bool autoAction,
        ServerResponseDel? del = null) =>
        Send(
            "DebugAddPost",
            new CardMessageMulti([title, body, urlOrFriendly, .. extras], [Flag(card), Flag(autoAction)]),
            del);

    public void DebugRequestAddReward(string rewardString, ServerResponseDel? del = null)
    {
        // The snapshot is taken before the command leaves; the overload with an array sends
        // without one.
        SnapshotCards();
        Send("DebugAddReward", new CardMessageMulti(rewardString), del);
    }

    public void DebugRequestAddReward(string[] rewardStrings, ServerResponseDel? del = null) =>
        Send("DebugAddReward", new CardMessageMulti(rewardStrings), del);

    public void DebugRequestTestFunction(string ip, ServerResponseDel? del = null) =>
        Send("DebugTestFunction", new CardMessageMulti(ip), del);

    public void DebugRequestTestFunction2(string ip, ServerResponseDel? del = null) =>
        Send("DebugTestFunction2", new CardMessageMulti(ip), del);

    public void DebugRequestDeleteCard(MetaID internalID, ServerResponseDel? del = null) =>
        Send("DebugRemoveCard", new CardMessageMulti(internalID), del);

    public void DebugRequestRemoveAllCards(ServerResponseDel? del = null) => Send("DebugRemoveAllCards", del);

    public void DebugRequestResetGameCentre(ServerResponseDel? del = null)
    {
        // Forgets what RequestQueryGameCentre2 stored. This happens before the sending, so the
        // value is Unknown whatever the answer is.
        ProfilePermutation = (int)ProfilePermutationEnum.Unknown;
        Send("DebugResetGameCentre", del);
    }

    /// <summary>Chooses the cards to use up itself. If one is missing, nothing is sent and nobody is called.</summary>
    public void DebugRequestLevelUpSpecific(MetaID internalID, bool immediate, ServerResponseDel? del = null)
    {
        // An id that is not among the player's own cards ends the call here.
        if (FindIntIDInList(cards, internalID) is not { } card)
            return;

        // The card to be levelled opens the list, so that the search below cannot pick it as
        // payment for itself.
        List<MetaCard> used = [card];
        // Without a definition or a cost list the loop does not run, and the command goes out with
        // the target alone.
        foreach (var cost in CardDefinitionManager.Instance.Catalog.CardDefinition(card.FID)?.LevelUpCost ?? [])
        {
            // Each cost entry takes one card. For costs A, A, B the list grows to target, first A,
            // second A, first B; with only one A the second search finds nothing and the call
            // ends.
            if (FindUpgradeCard(cost.Commodity, used) is not { } found)
                return;
            // Marks the card as taken before the next cost is searched.
            used.Add(found);
        }

        // Skips the target at index 0, because RequestLevelUpSpecific puts its id in front itself.
        RequestLevelUpSpecific(internalID, used.Skip(1).Select(consumed => consumed.IID), immediate, del);
    }

    public void DebugRequestResetAllMissions(ServerResponseDel? del = null)
    {
        // The local records are emptied at once and are not restored here if the command fails.
        MissionStats = [];
        Send("DebugResetAllMissions", del);
    }

    public void DebugRequestEmptyTroops(ServerResponseDel? del = null) => Send("DebugEmptyTroops", del);

    public void DebugRequestSetTroops(string[] troopFIDs, ServerResponseDel? del = null) =>
        Send("DebugSetTroops", new CardMessageMulti(troopFIDs), del);

    public void DebugRequestPutAllPLB(ServerResponseDel? del = null) => Send("DebugPutAllPLB", del);

    public void DebugRequestReportPvPState(ServerResponseDel? del = null) => Send("DebugReportPvPState", del);

    public void DebugRequestPvPGetEnemy(string adminID, ServerResponseDel? del = null) =>
        Send("DebugPvPGetEnemy", new CardMessageMulti(adminID), del, TakePeek);

    public void DebugRequestGetProfileCloneList(ServerResponseDel? del = null) =>
        Send("DebugGetProfileCloneList", new CardMessageMulti(Transport.UIDFileExt), del);

    /// <summary>
    /// The empty id list is there only to reach the overload with three lists.
    /// </summary>
    public void DebugRequestStoreProfileCloneData(int scope, string name, ServerResponseDel? del = null) =>
        Send("DebugStoreProfileCloneData", new CardMessageMulti([name], [scope], []), del);

    public void DebugRequestApplyProfileCloneData(
        string optionalName, int scope, MetaID id, ServerResponseDel? del = null) =>
        Send("DebugApplyProfileCloneData", new CardMessageMulti([optionalName], [scope], [id]), del);

    public void DebugRequestDeleteProfileCloneData(int scope, MetaID id, ServerResponseDel? del = null) =>
        Send("DebugDeleteProfileCloneData", new CardMessageMulti([], [scope], [id]), del);

    public void DebugRequestAddBarge(ServerResponseDel? del = null) => Send("DebugAddBarge", del);

    public void DebugRequestRBaseUpgrade(string friendlyID, bool reset, ServerResponseDel? del = null) =>
        Send("DebugRBaseUpgrade", new CardMessageMulti(friendlyID, Flag(reset)), del);

    public void DebugRequestZapLayouts(ServerResponseDel? del = null) => Send("DebugZapLayouts", del);

    /// <summary>
    /// The three counts go by position: global chat, cartel chat, donated troops. The room is the
    /// only id.
    /// </summary>
    public void DebugRequestSpamChatRoom(
        MetaID globalChatRoom, string[] messages, int numGlobalChatMessages, int numCartelChatMessages,
        int numTroopDonatedMessages, ServerResponseDel? del = null)
    {
        int[] counts = [numGlobalChatMessages, numCartelChatMessages, numTroopDonatedMessages];
        Send("DebugSpamChatRoom", new CardMessageMulti(WireTexts(messages), counts, [globalChatRoom]), del);
    }

    /// <summary>
    /// Takes the first match in the order of the card list, or null if each card of that kind is
    /// already used. The caller must add the result to the used list.
    /// </summary>
    MetaCard? FindUpgradeCard(string friendlyID, List<MetaCard> used) =>
        cards.Find(card => card.FID == friendlyID && !used.Contains(card));
}
