/*
 * Wraps a cartel's board slot so that a shared list can order it, recognise the player's own
 * cartel and draw it. InServerOrder turns a fetched board into such slots, and Populate later
 * fills a row from one.
 */
using Content = Dravon.LeaderboardEntryItemBase.Content;

namespace Dravon;

/// <summary>A cartel on a leaderboard.</summary>
public sealed record CartelPanelSlotData(MetaCartelLBSlot CartelData, Content ContentToShow)
    : PanelSlotData(ContentToShow)
{
    public override bool IsOwn => CartelData.CartelID == ProfileManager.Instance.GetProfile().CartelUID;

    public override (long Value, long Value2) Values => (CartelData.Value, CartelData.Value2);

    public static IEnumerable<PanelSlotData> InServerOrder(MetaCartelLB? board, Content content) => InServerOrder(
        board?.TopN, board?.AroundUs, board?.OurPosition ?? 0, slot => new CartelPanelSlotData(slot, content));

    public override LeaderboardEntryItemBase? Populate(LeaderboardEntryItemBase? row, UIPanel list)
    {
        // A row passed in is reused and must be a cartel row, or the cast throws; null asks for a
        // new one.
        var item = (LeaderboardCartelEntryItem?)row
            ?? LeaderboardEntryItemBase.CreateAndBind<LeaderboardCartelEntryItem>(list);
        item?.Populate(CartelData, VisiblePosition, ContentToShow, Subtitle);
        return item;
    }
}
