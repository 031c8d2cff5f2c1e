using EventDetails = Dravon.CardEventManager.EventDetails;
using RewardType = Dravon.ModalCardRewardDialog.RewardType;

namespace Dravon;

/// <summary>The packs on sale in one slot. When their time is up it goes on to the slot's next sale.</summary>
public sealed class UIGachaPanel : UIGachaPanelBase
{
    readonly ShownTime shownTime = new();
    readonly bool staysOpen;
    EventDetails details;
    bool endless, tapped;

    UIGachaPanel(
        EventDetails eventDetails, UIPanel uiParent, SceneObject panel, bool showAsExpanded, bool staysOpen)
        : base(uiParent, panel)
    {
        this.staysOpen = staysOpen;
        Populate(details = eventDetails);
        SetExpanded(showAsExpanded || staysOpen);
        if (staysOpen)
            Head.HideToggle();
    }

    /// <param name="staysOpen">The player cannot close it.</param>
    public static UIGachaPanel? CreateAndBind(
        EventDetails eventDetails, UIPanel uiParent, bool showAsExpanded, bool staysOpen = false) =>
        Template.Alive is { } template
            ? new(eventDetails, uiParent, template.Copy(), showAsExpanded, staysOpen)
            : null;

    public override bool GetIsUserExpanded() => Purchase.GetIsExpanded();

    public override bool IsOpening => tapped && Purchase.IsOpening;

    public override void Update()
    {
        base.Update();
        if (endless)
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
        (details, endless) = (eventDetails, CardEventManager.Instance.GetIsInfiniteEvent(eventDetails.GroupName));
        var sale = details.EventItem;
        shownTime.Forget();
        Head.Populate(sale.HeadingText, sale.HeadingSubText, sale.FriendlyID, staysOpen ? null : OnClickHeader);
        Purchase.Show(sale, index => OnClickPurchase(sale, index));
    }

    void OnClickHeader()
    {
        tapped = true;
        SetExpanded(!GetIsUserExpanded());
    }

    void SetExpanded(bool expand)
    {
        Purchase.SetExpanded(expand);
        Head.ShowToggle(expand);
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
