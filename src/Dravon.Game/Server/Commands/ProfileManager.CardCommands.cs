namespace Dravon;

public sealed partial class ProfileManager
{
    /// <param name="immediate">Pays in gems and ends at once, instead of starting a timer.</param>
    public void RequestLevelUp(MetaID internalID, int numLevels, bool immediate, ServerResponseDel? del = null) =>
        Send("LevelUp", new CardMessageMulti([], [Flag(immediate), numLevels], [internalID]), del);

    /// <summary>Ends the card's running upgrade now and pays for it in gems.</summary>
    public void RequestFinishLevelUp(MetaID internalID, ServerResponseDel? del = null) =>
        Send("FinishLevelUp", new CardMessageMulti(internalID), del);

    /// <summary>A level-up that uses up other cards.</summary>
    public void RequestLevelUpSpecific(
        MetaID internalID, IEnumerable<MetaID> consumeIDs, bool immediate, ServerResponseDel? del = null) =>
        Send("LevelUpSpecific", new CardMessageMulti([], [Flag(immediate)], [internalID, .. consumeIDs]), del);

    /// <summary>Takes back the points spent on a skill chart.</summary>
    public void RequestSellTree(int treeIndex, ServerResponseDel? del = null) =>
        Send("SellTree", new CardMessageMulti(treeIndex), del);

    public void RequestSellCards(IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        Send("SellCards", new CardMessageMulti(internalIDs), del);

    public void RequestCollectRewards(IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        Send("CollectRewards", new CardMessageMulti(internalIDs), del);

    public void RequestPrestige(MetaID internalID, ServerResponseDel? del = null) =>
        Send("Prestige", new CardMessageMulti(internalID), del);

    public void RequestTransmute(MetaID internalID, ServerResponseDel? del = null) =>
        Send("Transmute", new CardMessageMulti(internalID), del);

    public void RequestSpinBuff(MetaID internalID, ServerResponseDel? del = null) =>
        Send("BuffSpin", new CardMessageMulti(internalID), del);

    public void DeprecatedRequestUseBarracks(MetaID internalID, ServerResponseDel? del = null) =>
        Send("UseBarracks", new CardMessageMulti(internalID), del);

    public void RequestUseBarracks2(MetaID internalID, int bank, ServerResponseDel? del = null) =>
        Send("UseBarracks2", new CardMessageMulti(internalID, bank), del);

    public void RequestPickSquad(string friendlyID, ServerResponseDel? del = null) =>
        Send("PickSquad", new CardMessageMulti(friendlyID), del);

    public void RequestCoolBarracks(MetaID internalID, ServerResponseDel? del = null) =>
        Send("CoolBarracks", new CardMessageMulti(internalID), del);

    /// <summary>Buys the next gold square of a barrack.</summary>
    public void RequestGoldBarracks(MetaID internalID, ServerResponseDel? del = null) =>
        Send("GoldBarracks", new CardMessageMulti(internalID), del);

    /// <summary>Puts cards into the slots of a barrack or a building; an empty id keeps a slot free.</summary>
    public void RequestAttachIIDs(MetaID internalID, IEnumerable<MetaID> internalIDs, ServerResponseDel? del = null) =>
        Send("AssignIIDs", new CardMessageMulti(internalID, internalIDs), del);
}
