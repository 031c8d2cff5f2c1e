/*
 * Adds the locked stage to a barge: a tap on level 0 opens the loot dialog, and on any other level
 * empties the barge. Selling runs inside the base class's claim routine, shows a wait dialog until
 * the server answers, and then presents the rewards in a chest that fits the rating. The base
 * class sends the barge off once the card is gone.
 */
using ChestType = Dravon.ModalCardRewardDialog.ChestType;

namespace Dravon;

/// <summary>The barge that a won raid on a captain brings. It must be unlocked before it can be emptied.</summary>
public sealed class UIRewardBargePvP : UIRewardBarge
{
    protected override string LoadedRange => "ShipAnimating";

    public static ChestType ChestOf(int rating) => rating switch
    {
        1 => ChestType.Big,
        2 => ChestType.Premium,
        3 or 4 => ChestType.Legendary,
        _ => ChestType.Standard,
    };

    /// <summary>Goods first, and only those that have grown.</summary>
    public static List<MetaCard> OrderAndFilterRewards(List<MetaCard> cards) =>
    [
        .. cards.Where(card => card is { IsCommodityCard: true, Value: > 0 }),
        .. cards.Where(card => !card.IsCommodityCard),
    ];

    public override bool CanShowRewards() => false;

    public override bool CanInvoke() => base.CanInvoke() && GetBargeInfo(out _, out _, out _);

    public override void Invoke()
    {
        if (!GetBargeInfo(out var card, out _, out var level))
            return;

        Audio.Post("Hud/Select");
        if (level != 0)
            ClaimReward();
        else
            ModalShipLootDialog.InvokeAsync(card!, null);
    }

    /// <summary>
    /// The loot dialog and a finished unlock come through here as well as the tap, so the lessons
    /// are learned on each of these ways.
    /// </summary>
    public override void ClaimReward()
    {
        Lesson.CollectLoot.Learn();
        if (Lesson.CollectBarge.IsCurrent)
            Lesson.CollectBarge.Learn();
        base.ClaimReward();
    }

    protected override bool ReadyToCollect() =>
        base.ReadyToCollect() && GetBargeInfo(out _, out _, out var level) && level > 0;

    protected override float GetSailInStartDistance() => SailDistanceNear;

    protected override Steps RequestSellChest_Async(MetaCard card)
    {
        // Leaving without a sale keeps the card, and so the barge stays.
        if (!GetBargeInfoFromCard(card, out var rating, out _))
            yield break;

        var (profile, reply) = (ProfileManager.Instance, new ServerWait());
        UIHelper.ShowServerWaitDialog();
        // Taken before the request, so that it holds the cards as they were before the loot is
        // added.
        profile.SnapshotCards();
        profile.RequestSellCards([card.IID], reply.Done);
        yield return reply;
        // Closed ahead of both outcomes, so that neither the error nor the rewards appear beneath
        // it.
        UIHelper.DismissServerWaitDialog();

        if (reply.Failed)
        {
            ServerErrorHandler.ProcessServerError();
        }
        else if (OrderAndFilterRewards(new RewardCardHelper().GatherRewards(null)) is [_, ..] rewards)
        {
            var tunables = MetaConstsManager.MetaConsts;
            var interstitial = tunables.EnableInterstitialSpotPVPBoat
                && OfferManager.Instance.CanShowInterstitials(tunables.InterstitialProxyAd);
            // Not waited for, so the barge can sail out while the rewards are being shown. With no
            // rewards left after filtering, no dialog opens and it still leaves.
            ModalCardRewardDialog.InvokeAsync_RewardShip(rewards, ChestOf(rating), interstitial, onComplete: null);
        }
    }
}
