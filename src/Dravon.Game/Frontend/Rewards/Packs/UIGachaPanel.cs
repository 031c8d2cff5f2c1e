using EventDetails = Dravon.CardEventManager.EventDetails;
using RewardType = Dravon.ModalCardRewardDialog.RewardType;

namespace Dravon;

/// <summary>The packs on sale in one slot. When their time is up it goes on to the slot's next sale.</summary>
public sealed class UIGachaPanel : UIGachaPanelBase
{
    readonly ShownTime shownTime = new();
    EventDetails details;
    bool isEndless, tapped;

    /// <summary>What the player has chosen, also while the panel is held open.</summary>
    bool userExpanded;

    UIGachaPanel(EventDetails eventDetails, UIPanel uiParent, SceneObject panel, bool showAsExpanded)
        : base(uiParent, panel)
    {
        userExpanded = showAsExpanded;
        Populate(details = eventDetails);
        ShowExpanded();
    }

    /// <summary>The player cannot close it.</summary>
    public bool StaysOpen
    {
        get;
        set
        {
            (field, tapped) = (value, false);
            ShowExpanded();
        }
    }

    public static UIGachaPanel? CreateAndBind(EventDetails eventDetails, UIPanel uiParent, bool showAsExpanded) =>
        Template.Alive is { } template ? new(eventDetails, uiParent, template.Copy(), showAsExpanded) : null;

    public override bool GetIsUserExpanded() => userExpanded;

    protected override bool IsOpening => tapped && Purchase.IsOpening;

    protected override void Update()
    {
        base.Update();
        if (isEndless)
            return;

        var remaining = details.EndTime - ProfileManager.Instance.GetServerTime();
        if (remaining < TimeSpan.Zero)
        {
            Head.HideTimer();
            if (CardEventManager.Instance.ScheduledEventItem(details.GroupName) is { } next)
                Populate(next);
        }
        else if (shownTime.Changes(remaining))
        {
            Head.ShowTimer(MenuMode_Helpers.FormatTimeShort(remaining));
        }
    }

    void Populate(EventDetails eventDetails)
    {
        (details, isEndless) = (eventDetails, CardEventManager.Instance.GetIsInfiniteEvent(eventDetails.GroupName));
        var sale = details.EventItem;
        shownTime.Forget();
        Head.Populate(sale.HeadingText, sale.HeadingSubText, sale.FriendlyID, OnClickHeader);
        Purchase.Show(sale, index => OnClickPurchase(sale, index));
    }

    void OnClickHeader()
    {
        (tapped, userExpanded) = (true, !userExpanded);
        ShowExpanded();
    }

    void ShowExpanded()
    {
        Purchase.SetExpanded(userExpanded || StaysOpen);
        if (StaysOpen)
            Head.HideToggle();
        else
            Head.ShowToggle(userExpanded);
    }

    static void OnClickPurchase(CardEventItem sale, int subIndex) => Pull(
        done => ProfileManager.Instance.RequestPurchaseItem(sale.PurchaseUID(subIndex), done), sale.HeadingTextRaw,
        subIndex switch
        {
            1 => RewardType.GachaPremium_Premium,
            2 => RewardType.GachaPremium_Legendary,
            _ => RewardType.GachaPremium_Big,
        });
}
