/*
 * Sends the commands that buy items, pull gachas and claim rewards. Each packs its arguments by
 * position, or sends none, and stores nothing from the answer, so the delegate is the only way to
 * learn the outcome here. The two commands around a store purchase therefore demand a delegate,
 * while the others accept none. A free reward usually has a command name of its own, but the daily
 * reward shares one name between two methods.
 */
namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>
    /// The item id is the only argument; no price or amount is sent with it.
    /// </summary>
    public void RequestPurchaseItem(string itemID, ServerResponseDel? del = null) =>
        Send("PurchaseItem", new CardMessageMulti(itemID), del);

    /// <param name="record">What analytics would say of the purchase, as JSON.</param>
    public void RequestPurchasePreValidate(string productID, string offerID, string record, ServerResponseDel del) =>
        Send("PurchasePreValidate", new CardMessageMulti([productID, offerID, record]), del);

    /// <summary>Only the transaction and the product must be known: the rest is lost in a restart.</summary>
    public void RequestPurchaseReport(
        string uid, float price, string currency, string transactionID, string offerID, string productID,
        ServerResponseDel del) =>
        Send("PurchaseReport", new CardMessageMulti([uid, $"{price}", currency, transactionID, offerID, productID]), del);

    public void RequestPullGacha(string friendlyID, ServerResponseDel? del = null) =>
        Send("PullGacha", new CardMessageMulti(friendlyID), del);

    /// <summary>
    /// Takes the same argument as RequestPullGacha; only the command name marks the pull as free.
    /// </summary>
    public void RequestPullFreeGacha(string friendlyID, ServerResponseDel? del = null) =>
        Send("PullFreeGacha", new CardMessageMulti(friendlyID), del);

    /// <summary>Hands in what the player caught in the bonus game of the daily login.</summary>
    public void RequestRainReward(int cashTotal, int specialTotal, ServerResponseDel? del = null) =>
        Send("DailyReward", new CardMessageMulti([cashTotal, specialTotal]), del);

    /// <summary>
    /// Uses the same command as RequestRainReward but without its two numbers, so the presence of
    /// the numbers is what sets the two claims apart. Caught cash of 50 and 2 specials would send
    /// 50, 2 there and nothing here.
    /// </summary>
    public void RequestDailyReward(ServerResponseDel? del = null) => Send("DailyReward", del);

    public void RequestConstantReward(int rewardTypeIndex, ServerResponseDel? del = null) =>
        Send("ConstantReward", new CardMessageMulti(rewardTypeIndex), del);

    public void RequestRetentionReward(ServerResponseDel? del = null) => Send("RetentionReward", del);

    public void RequestQuestFinish(string questUID, ServerResponseDel? del = null) =>
        Send("QuestFinish", new CardMessageMulti(questUID), del);

    public void RequestConsumeOffer(string offerUID, ServerResponseDel? del = null) =>
        Send("ConsumeOffer", new CardMessageMulti(offerUID), del);

    /// <summary>Like the following commands, the reward for a watched clip.</summary>
    public void RequestFreeGem(ServerResponseDel? del = null) => Send("FreeGem", del);

    /// <summary>
    /// Unlike the other rewards for clips, this one needs a target, whose id is sent.
    /// </summary>
    public void RequestFreeSpeedup(MetaID internalID, ServerResponseDel? del = null) =>
        Send("FreeSpeedup", new CardMessageMulti(internalID), del);

    public void RequestFreeCooldown(ServerResponseDel? del = null) => Send("FreeCooldown", del);

    public void RequestFreeXP(ServerResponseDel? del = null) => Send("FreeXP", del);

    public void RequestFreeAttackResourceBoost(ServerResponseDel? del = null) => Send("FreeAttackBoost", del);

    public void RequestFreePvPSpin(ServerResponseDel? del = null) => Send("FreePvPSpin", del);
}
