/*
 * Draws one cartel in a leaderboard row and opens that cartel on a tap. Populate stores the slot
 * that the tap later reads, and overwrites it when the row is reused.
 */
namespace Dravon;

/// <summary>A cartel's row. A tap on it opens the cartel.</summary>
public sealed class LeaderboardCartelEntryItem : LeaderboardEntryItemBase
{
    MetaCartelLBSlot? cartelData;

    public void Populate(MetaCartelLBSlot cartel, int position, Content content, string? subtitle)
    {
        cartelData = cartel;
        var membership = CartelHelpers.FormatMembers("CARTEL_Info_Membership", cartel.NumMembers);
        PopulateColours(own: cartel.CartelID == ProfileManager.Instance.GetProfile().CartelUID);
        PopulatePosition(position);
        PopulateNames(cartel.CartelIcon, cartel.CartelName, membership, infoIcon: null);
        PopulateAmount(content, cartel.Value, subtitle); // the sum of its members' experience is nobody's level
        ButtonPanel.InstallEventHandlers();
        ButtonMenu.SetVisibility(UIElement.VisibilityType.Collapsed);
        ButtonMenu.RemoveEventHandlers();
    }

    protected override void OnClickPanel(UIControl control)
    {
        // A tap does nothing before the first Populate, for an invalid cartel ID, or for a cartel
        // without members.
        if (cartelData is { CartelID: { Valid: true } id, NumMembers: > 0 })
            MenuMode_CartelView.ShowWithCartel(id);
    }
}
